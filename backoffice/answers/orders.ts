import { amountOf, countKinds, countPieces, dueOf, type Order, paidOf, payBack } from '../model/orders.ts'
import { pickingOrderFor } from '../model/pickingOrders.ts'
import { cents } from '../model/random.ts'
import { daysSince } from '../model/time.ts'
import type { Model } from '../model.ts'
import { toCapitalNumerals } from '../numerals.ts'
import {
  type Answer,
  type Answers,
  ErrorReply,
  findById,
  includesCode,
  matchesId,
  type Params,
  pageOf,
} from '../reply.ts'
import { describeInDocument } from './settlement.ts'

/** 1 unpaid, 2 partly paid, 3 paid, 0 closed. */
const payStatusOf = (order: Order) => (order.status === 8 ? 0 : dueOf(order) <= 0 ? 3 : paidOf(order) > 0 ? 2 : 1)

/** Filters orders, newest first. The search text can be an order number, a customer or goods. */
function filterOrders(
  { startTime = '', endTime = '9', keyWord = '', userId, goodsId, payWayStr }: Params,
  model: Model,
) {
  return model.orders
    .filter(({ sheetNo, time, customerId, lines, payWay }) => {
      const { businessName } = findById(model.customers, customerId)
      const goods = lines.map((line) => findById(model.goods, line.goodsId).goodsName)
      return (
        time >= startTime &&
        time <= endTime &&
        [sheetNo, businessName, ...goods].some((text) => text.includes(keyWord)) &&
        matchesId(customerId, userId) &&
        (!goodsId || lines.some((line) => String(line.goodsId) === goodsId)) &&
        includesCode(payWayStr, payWay)
      )
    })
    .reverse()
}

function row(order: Order, { customers, staff }: Model) {
  const { businessName, phone } = findById(customers, order.customerId)
  return {
    id: order.id,
    sheetNo: order.sheetNo,
    businessName,
    userPhone: order.address.phone || phone,
    saleMan: findById(staff, order.salesmanId).name,
    payAmount: amountOf(order),
    goodsCount: countKinds(order.lines),
    goodsNum: countPieces(order.lines),
  }
}

/** Status fields of connected companies. */
const dockSteps = ({ status }: Order) => ({
  orderType: 2,
  orderStatus: status === 8 ? 3 : 1,
  outStatus: status >= 4 ? 3 : 1,
  isTransferWholesale: status >= 2,
  isDeliver: status >= 5 ? 1 : 0,
  isConfirm: status === 7 ? 2 : 0,
})
/** Codes of their status filter: 1 to be converted, 2 to leave the warehouse, 3 to be shipped, 4 completed, 5 void. */
const dockStatusOf = ({ status }: Order) => ({ 1: 1, 2: 2, 4: 3, 7: 4, 8: 5 })[status] ?? 0
const dockPaidOf = (order: Order) => [null, 0, 2, 1][payStatusOf(order)]

const orderOf = ({ sheetNo, orderId, id = orderId }: Params, model: Model) => {
  const match = model.orders.find((order) => order.sheetNo === sheetNo || String(order.id) === id)
  if (!match) throw new ErrorReply(400, '订单不存在')
  return match
}

/** Order fields that both kinds of company have. */
function describeOrder(order: Order, { customers, staff }: Model) {
  const customer = findById(customers, order.customerId)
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
    saleMan: findById(staff, order.salesmanId).name,
    remark: order.remark,
    totalAmount: cents(payAmount + order.discount),
    totalAmountStr: toCapitalNumerals(payAmount),
    payAmount,
    payWay: order.payWay,
    goodsNum: countPieces(order.lines),
    isReceived: paid ? (dueOf(order) > 0 ? 2 : 1) : 0,
    receivedAmount: paid,
    arrearsAmount: dueOf(order),
  }
}

const linesOf = (order: Order, model: Model) =>
  order.lines.map(({ isGift, ...line }) => ({
    ...describeInDocument(model, line.goodsId, line.packId),
    ...line,
    goodsType: isGift ? 6 : 0,
  }))

/** Throws if the order no longer has a status in `from`. */
function checkStatus(order: Order, ...from: Order['status'][]) {
  if (!from.includes(order.status)) throw new ErrorReply(400, '订单状态已变更，请刷新后重试')
}

const cancel =
  (...from: Order['status'][]): Answer =>
  (params, model) => {
    const order = orderOf(params, model)
    checkStatus(order, ...from)
    order.status = 8
    payBack(order, Number(params.interceptSysUserId), model.customers)
  }

export const orders: Answers = {
  getOrderInfoListDock(params, model) {
    const { isStartDeliver, isConfirmReceipt } = model.settings
    const { statusList, isPaidStr, orderWayStr, branchNo, businessCode } = params
    const matches = filterOrders(params, model).filter(
      (order) =>
        includesCode(statusList, dockStatusOf(order)) &&
        includesCode(isPaidStr, dockPaidOf(order)) &&
        includesCode(orderWayStr, order.source) &&
        matchesId(findById(model.warehouses, order.warehouseId).no, branchNo) &&
        matchesId(findById(model.staff, order.salesmanId).businessCode, businessCode),
    )
    const list = pageOf(matches, params).map((order) => ({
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
    const pickingOrder = model.pickingOrders.find(({ sheetNo }) => sheetNo === sortSheetNo)
    const matches = filterOrders(params, model).filter(
      (order) =>
        includesCode(orderStatusStr, order.status) &&
        includesCode(receiptStatusStr, payStatusOf(order)) &&
        includesCode(orderTypeStr, order.source) &&
        matchesId(order.warehouseId, warehouseId) &&
        matchesId(order.salesmanId, searchSysUserId) &&
        (!pickingOrder || pickingOrder.orderId === order.id),
    )
    const list = pageOf(matches, params).map((order) => ({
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
      branchName: findById(model.warehouses, order.warehouseId).name,
      gmtOrder: order.time,
      orderWay: order.source,
      hbOrderStatus: order.status === 1 ? '1' : '3',
      isPaid: dockPaidOf(order),
      totalRefundAmount: order.refunded,
      goodsInfoList: linesOf(order, model).map(({ num, price, outNum, ...line }) => ({
        ...line,
        realNum: num,
        realPrice: price,
        realAmt: cents(num * price),
      })),
    }
  },
  invaildOrderDock: cancel(1),

  getOrderDetailInfoAlone(params, model) {
    const order = orderOf(params, model)
    const { customer, ...common } = describeOrder(order, model)
    const age = daysSince(order.time)
    const { paymentDays } = customer // 0 for no limit
    const pickingOrder = model.pickingOrders.find(({ orderId }) => orderId === order.id)
    const waybill = model.waybills.find(({ sortId }) => sortId === pickingOrder?.id)
    return {
      ...common,
      levelName: findById(model.levels, customer.levelId).levelName,
      warehouseId: order.warehouseId,
      warehouseName: findById(model.warehouses, order.warehouseId).name,
      gmtCreate: order.time,
      orderType: order.source,
      orderStatus: order.status,
      outStatus: order.status >= 4 ? 3 : order.lines.some(({ outNum }) => outNum) ? 2 : 1,
      payStatus: payStatusOf(order),
      isAccept: order.isAccepted,
      isSorting: order.status === 2 && (pickingOrder?.status ?? 1) > 1,
      isNotSort: pickingOrder?.status === 1,
      isStop: order.isStopped,
      discountTotalAmount: order.discount,
      pickName: model.staff.find(({ id }) => id === pickingOrder?.pickerId)?.name,
      returnGoodsAmount: order.refunded,
      orderDays: age,
      paymentDays,
      slippageDays: dueOf(order) > 0 && paymentDays ? age - paymentDays : -1,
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
    checkStatus(order, 1)
    order.status = 2
    model.pickingOrders.push(pickingOrderFor(order, model.pickingOrders.at(-1)!.id + 1))
  },
  invalidOrderAlone: cancel(1, 2),
}
