import { amountOf, dueOf, type Order, paidOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { locationsOf, sortOrderFor } from '../model/sorting.ts'
import { daysSince } from '../model/time.ts'
import type { Model } from '../model.ts'
import { capital } from '../numerals.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { describe } from './settlement.ts'

/** Whether a list of codes, as the app sends it, names the code or is empty. */
export const names = (codes: string | undefined, code: number) => !codes || codes.split(',').includes(String(code))
export const isAny = (id: unknown, wanted?: string) => !wanted || String(id) === wanted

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
  return {
    id: order.id,
    sheetNo: order.sheetNo,
    businessName,
    userPhone: order.address.phone || phone,
    saleMan: staff.find(({ id }) => id === order.salesmanId)!.name,
    payAmount: amountOf(order),
    goodsCount: new Set(order.lines.map(({ goodsId }) => goodsId)).size,
    goodsNum: order.lines.reduce((sum, { num }) => sum + num, 0),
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

const orderOf = ({ sheetNo, orderId, id = orderId }: Params, model: Model) => {
  const found = model.orders.find((order) => order.sheetNo === sheetNo || String(order.id) === id)
  if (!found) throw new Refuse(400, '订单不存在')
  return found
}

/** What the detail of an order, its picture, its receipt and its payment need in both kinds of company. */
function describeOrder(order: Order, { customers, staff }: Model) {
  const customer = customers.find(({ id }) => id === order.customerId)!
  const { businessName, realName, phone } = customer
  const payAmount = amountOf(order)
  const paid = paidOf(order)
  return {
    customer,
    id: order.id,
    sheetNo: order.sheetNo,
    businessName,
    userName: realName,
    userPhone: order.address.phone || phone,
    userAddr: order.address.detailAddr,
    saleMan: staff.find(({ id }) => id === order.salesmanId)!.name,
    remark: order.remark,
    totalAmount: cents(payAmount + order.discount),
    totalAmountStr: capital(payAmount),
    payAmount,
    payWay: order.payWay,
    goodsNum: order.lines.reduce((sum, { num }) => sum + num, 0),
    isReceived: paid ? (dueOf(order) > 0 ? 2 : 1) : 0,
    receivedAmount: paid,
    arrearsAmount: dueOf(order),
  }
}

const linesOf = (order: Order, model: Model) =>
  order.lines.map(({ isGift, ...line }) => ({
    ...describe(model, line.goodsId, line.packId),
    ...line,
    goodsType: isGift ? 6 : 0,
  }))

/** An order takes one step after the other. */
function move(order: Order, from: number[], to: Order['status']) {
  if (!from.includes(order.status)) throw new Refuse(400, '订单状态已变更，请刷新后重试')
  order.status = to
}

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
    const { orderStatusStr, receiptStatusStr, orderTypeStr, warehouseId, searchSysUserId, sortSheetNo } = params
    const sortOrder = model.sortOrders.find(({ sheetNo }) => sheetNo === sortSheetNo)
    const found = find(params, model).filter(
      (order) =>
        names(orderStatusStr, order.status) &&
        names(receiptStatusStr, payStatusOf(order)) &&
        names(orderTypeStr, order.source) &&
        isAny(order.warehouseId, warehouseId) &&
        isAny(order.salesmanId, searchSysUserId) &&
        (!sortOrder || sortOrder.orderId === order.id),
    )
    const list = pageOf(found, params).map((order) => ({
      ...row(order, model),
      gmtCreate: order.time,
      orderType: order.source,
      orderStatus: order.status,
      isDelete: false,
      isAccept: order.isAccepted,
      payStatus: payStatusOf(order),
    }))
    return { list }
  },

  getOrderDetailInfoDock(params, model) {
    const order = orderOf(params, model)
    const { customer, ...common } = describeOrder(order, model)
    return {
      ...common,
      ...dockSteps(order),
      custNo: customer.custNo,
      custLevel: customer.levelId,
      branchName: model.warehouses.find(({ id }) => id === order.warehouseId)!.name,
      gmtOrder: order.time,
      orderWay: order.source,
      hbOrderStatus: order.status === 1 ? '1' : '3',
      isPaid: dockPaidOf(order),
      totalRefundAmount: 0,
      goodsInfoList: linesOf(order, model).map(({ num, price, outNum, ...line }) => ({
        ...line,
        realNum: num,
        realPrice: price,
        realAmt: cents(num * price),
      })),
    }
  },
  invaildOrderDock(params, model) {
    move(orderOf(params, model), [1], 8)
  },

  getOrderDetailInfoAlone(params, model) {
    const order = orderOf(params, model)
    const { customer, ...common } = describeOrder(order, model)
    const age = daysSince(order.time)
    const waybill = model.waybills.find(({ sortId }) =>
      model.sortOrders.some(({ id, orderId }) => id === sortId && orderId === order.id),
    )
    return {
      ...common,
      levelName: model.levels.find(({ id }) => id === customer.levelId)!.levelName,
      warehouseId: order.warehouseId,
      warehouseName: model.warehouses.find(({ id }) => id === order.warehouseId)!.name,
      gmtCreate: order.time,
      orderType: order.source,
      orderStatus: order.status,
      outStatus: order.status >= 4 ? 3 : order.lines.some(({ outNum }) => outNum) ? 2 : 1,
      payStatus: payStatusOf(order),
      isAccept: order.isAccepted,
      isSorting: false,
      isNotSort: false,
      isStop: order.isStopped,
      discountTotalAmount: order.discount,
      pickName: null,
      returnGoodsAmount: 0,
      orderDays: age,
      paymentDays: customer.paymentDays,
      slippageDays: dueOf(order) > 0 ? age - customer.paymentDays : -1,
      signForTime: waybill?.signed,
      waybillImageList: waybill?.photos,
      goodsInfoList: linesOf(order, model).map(({ num, price, outNum, imageUrl, ...line }) => ({
        ...line,
        goodsImageUrl: imageUrl,
        goodsNum: num,
        realNum: outNum,
        goodsPrice: price,
        goodsAmt: cents(num * price),
      })),
    }
  },
  updateOrderMainAloneAccept(params, model) {
    orderOf(params, model).isAccepted = true
  },
  reviewOrderAlone(params, model) {
    const order = orderOf(params, model)
    move(order, [1], 2)
    model.sortOrders.push(sortOrderFor(order, model.sortOrders.at(-1)!.id + 1, locationsOf(model)))
  },
  invalidOrderAlone: (params, model) => move(orderOf(params, model), [1, 2], 8),
}
