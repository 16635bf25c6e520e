import { amountOf, dueOf, type Order, paidOf } from '../model/orders.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'

/** Whether a list of codes, as the app sends it, names the code or is empty. */
const names = (codes: string | undefined, code: number) => !codes || codes.split(',').includes(String(code))
const isAny = (id: unknown, wanted?: string) => !wanted || String(id) === wanted

/** 1 nothing is paid, 2 a part, 3 all. */
const payStatusOf = (order: Order) => (dueOf(order) <= 0 ? 3 : paidOf(order) > 0 ? 2 : 1)

/** The newest first, of a time, for a customer, with some goods; the search looks at numbers and names. */
function find({ startTime = '', endTime = '9', keyWord = '', userId, goodsId, payWayStr }: Params, model: Model) {
  return model.orders
    .filter(({ sheetNo, time, customerId, lines, payWay }) => {
      const { businessName } = model.customers.find(({ id }) => id === customerId)!
      const goods = lines.map((line) => model.goods.find(({ id }) => id === line.goodsId)!.goodsName)
      return (
        time >= startTime &&
        time <= endTime &&
        [sheetNo, businessName, ...goods].some((text) => text.includes(keyWord)) &&
        isAny(customerId, userId) &&
        (!goodsId || lines.some((line) => String(line.goodsId) === goodsId)) &&
        names(payWayStr, payWay)
      )
    })
    .reverse()
}

function row(order: Order, { customers, staff }: Model) {
  const { businessName, phone } = customers.find(({ id }) => id === order.customerId)!
  const pieces = order.lines.map(({ num, donateNum = 0 }) => num + donateNum)
  return {
    id: order.id,
    sheetNo: order.sheetNo,
    businessName,
    userPhone: order.address.phone || phone,
    saleMan: staff.find(({ id }) => id === order.salesmanId)!.name,
    payAmount: amountOf(order),
    goodsCount: new Set(order.lines.map(({ goodsId }) => goodsId)).size,
    goodsNum: pieces.reduce((sum, num) => sum + num, 0),
  }
}

/** What a connected company calls the steps that an order has taken. */
export const dockSteps = ({ status }: Order) => ({
  orderType: 2,
  orderStatus: status === 8 ? 3 : 1,
  outStatus: status >= 4 ? 3 : 1,
  isTransferWholesale: status >= 2,
  isDeliver: status >= 5 ? 1 : 0,
  isConfirm: status === 7 ? 2 : 0,
})
/** Its filter has codes of its own: to be converted, to leave the warehouse, to be shipped, done, void. */
const dockStatusOf = ({ status }: Order) => ({ 1: 1, 2: 2, 4: 3, 7: 4, 8: 5 })[status] ?? 0
const dockPaidOf = (order: Order) => ({ 1: 0, 2: 2, 3: 1 })[payStatusOf(order)]!

export const orders: Answers = {
  getOrderInfoListDock(params, model) {
    const { isStartDeliver, isConfirmReceipt } = model.settings
    const { statusList, isPaidStr, orderWayStr, branchNo, businessCode } = params
    const found = find(params, model).filter(
      (order) =>
        names(statusList, dockStatusOf(order)) &&
        names(isPaidStr, dockPaidOf(order)) &&
        names(orderWayStr, order.source) &&
        isAny(model.warehouses.find(({ id }) => id === order.warehouseId)!.no, branchNo) &&
        isAny(model.staff.find(({ id }) => id === order.salesmanId)!.businessCode, businessCode),
    )
    const list = pageOf(found, params).map((order) => ({
      ...row(order, model),
      ...dockSteps(order),
      gmtOrder: order.time,
      orderWay: order.source,
      isPaid: dockPaidOf(order),
    }))
    return { list, isStartDeliver, isConfirmReceipt }
  },

  getOrderInfoListAlone(params, model) {
    const { orderStatusStr, receiptStatusStr, orderTypeStr, warehouseId, searchSysUserId } = params
    const found = find(params, model).filter(
      (order) =>
        names(orderStatusStr, order.status) &&
        names(receiptStatusStr, payStatusOf(order)) &&
        names(orderTypeStr, order.source) &&
        isAny(order.warehouseId, warehouseId) &&
        isAny(order.salesmanId, searchSysUserId),
    )
    const list = pageOf(found, params).map((order) => ({
      ...row(order, model),
      gmtCreate: order.time,
      orderType: order.source,
      orderStatus: order.status,
      isDelete: false,
      isAccept: false,
      payStatus: payStatusOf(order),
    }))
    return { list }
  },
}
