/** How sales orders leave the warehouse: converted to a wholesale order or taken out in parts, then shipped. */
import { addToStock, availableNum, stockOf } from '../model/goods.ts'
import type { Order, OrderLine } from '../model/orders.ts'
import { type Outbound, type OutboundLine, outboundFor } from '../model/outbounds.ts'
import { addContainer } from '../model/pickingOrders.ts'
import { roundQuantity } from '../model/random.ts'
import { formatTime } from '../model/time.ts'
import { waybillFor } from '../model/waybills.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params } from '../reply.ts'
import { aloneLines, aloneRow, outboundOf } from './outbounds.ts'
import { describeInDocument } from './settlement.ts'

const orderOf = ({ orderId, sheetNo, orderNo = sheetNo }: Params, { orders }: Model) =>
  orders.find((row) => row.sheetNo === orderNo || String(row.id) === orderId)

/** Derives the status of a sales order from its lines and outbound orders. */
export function updateOrderStatus(orderId: number | undefined, { orders, outbounds }: Model) {
  const order = orders.find(({ id }) => id === orderId)
  if (!order) return
  const statuses = outbounds
    .filter((outbound) => outbound.orderId === orderId && outbound.status !== 3)
    .map(({ status }) => status)
  if (!order.isStopped && order.lines.some(({ num, outNum }) => outNum < num)) order.status = 2
  else if (!statuses.length) order.status = 8
  else order.status = { 1: 2, 2: 4, 5: 5, 6: 7 }[Math.min(...statuses)]!
}

/** Takes goods of an order out of stock. `lines` have the ids of the order lines. */
export function sendOut(
  order: Order,
  lines: OutboundLine[],
  status: Outbound['status'],
  operatorId: number,
  model: Model,
) {
  for (const { id, goodsId, packId, num } of lines) {
    const line = findById(order.lines, id)
    line.outNum = roundQuantity(line.outNum + num)
    addToStock(findById(model.goods, goodsId), packId, -num, order.warehouseId)
  }
  if (lines.length) {
    const isFirst = model.outbounds.every(({ orderId, status }) => orderId !== order.id || status === 3)
    const outbound = outboundFor(order, model.outbounds.at(-1)!.id + 1, formatTime(), status, lines, operatorId)
    model.outbounds.push({ ...outbound, discount: isFirst ? order.discount : 0 })
  }
  updateOrderStatus(order.id, model)
}

function changeStatus(params: Params, model: Model, from: Outbound['status'], to: Outbound['status']) {
  const outbound = outboundOf(params, model)
  if (outbound.status !== from) throw new ErrorReply(400, '出库单状态已变更，请刷新后重试')
  outbound.status = to
  if (to === 3) restoreStock(outbound, model)
  updateOrderStatus(outbound.orderId, model)
}

/** Puts the goods of a void outbound order back into stock. */
function restoreStock({ orderId, lines, warehouseId }: Outbound, { orders, goods }: Model) {
  const order = orders.find(({ id }) => id === orderId)
  for (const { id, goodsId, packId, num } of lines) {
    addToStock(findById(goods, goodsId), packId, num, warehouseId)
    const line = order?.lines.find((row) => row.id === id)
    if (line) line.outNum = roundQuantity(line.outNum - num)
  }
  if (order) order.isStopped = false
}

/** The driver gets a waybill with all goods that have left the warehouse, and the customer signs for them. */
function assignShipment({ orderId }: Outbound, { driverId }: Params, model: Model) {
  const driver = model.drivers.find(({ sysUserId }) => String(sysUserId) === driverId)
  const pickingOrder = model.pickingOrders.find((row) => row.orderId === orderId)
  if (!driver || !pickingOrder) return
  if (pickingOrder.status !== 5) {
    const { lines } = findById(model.orders, orderId)
    pickingOrder.containers = [] // sent out without picking
    addContainer(pickingOrder).goods = pickingOrder.lines.flatMap(({ id: lineId, orderLineId }) => {
      const { outNum: num } = findById(lines, orderLineId)
      return num ? { lineId, num } : []
    })
  }
  const id = model.waybills.at(-1)!.id + 1
  model.waybills = model.waybills.filter(({ sortId }) => sortId !== pickingOrder.id)
  model.waybills.push(waybillFor(pickingOrder.id, id, driver.sysUserId, driver.carIdList[0]))
}

/** The outside platform has sent out and delivered all wholesale orders in the meantime. */
const syncWholesaleOrders: Answer = (_, model) => {
  for (const outbound of model.outbounds.filter(({ status }) => status === 1)) {
    outbound.status = 6
    updateOrderStatus(outbound.orderId, model)
  }
}

export const dispatch: Answers = {
  /** Data for converting a sales order to a wholesale order. */
  getOrderGoodsInfo(params, model) {
    const order = orderOf(params, model)
    if (!order) throw new ErrorReply(400, '订单不存在')
    const customer = findById(model.customers, order.customerId)
    const { no: branchNo, name: branchName } = findById(model.warehouses, order.warehouseId)
    return {
      isSupportVirtual: true,
      commodityUnit: 1,
      transOrderInfoResDTO: {
        sheetNo: order.sheetNo,
        userId: customer.id,
        custNo: customer.custNo,
        businessName: customer.businessName,
        branchNo,
        branchName,
        orderMan: findById(model.staff, order.salesmanId).businessCode,
        memo: order.remark || null,
        sendAddr: order.address.detailAddr,
      },
      list: order.lines.map(({ goodsId, packId, num, price, isGift }) => {
        const { id, packId: goodsPackId, ...line } = describeInDocument(model, goodsId, packId)
        return {
          ...line,
          goodsPackId,
          goodsType: isGift ? 6 : 0,
          itemNo: line.goodsCode,
          goodsStock: stockOf(findById(model.goods, goodsId), order.warehouseId) || null,
          realOrderNum: num,
          realNum: num,
          realPrice: price,
          sourcePrice: price,
          orderFreeqty: 0,
          itemOutTax: 0.13,
          voucherSheetSort: id,
          remark: null,
        }
      }),
    }
  },
  createTransWholeOrder(params, model) {
    const order = orderOf(params, model)
    if (order?.status !== 1) throw new ErrorReply(400, '订单状态已变更，请刷新后重试')
    const lines = params.goodsList.map(({ goodsPackId, goodsType, orderNum, goodsPrice }: Params) => {
      const isSame = (line: OrderLine) => String(line.packId) === goodsPackId && line.isGift === (goodsType === '6')
      const line = order.lines.find(isSame)!
      line.price = Number(goodsPrice)
      const { id, goodsId, packId, price } = line
      return { id, goodsId, packId, price, num: Number(orderNum) }
    })
    order.isStopped = true
    sendOut(order, lines, 1, Number(params.interceptSysUserId), model)
  },
  syncHbOrderInfoDock: syncWholesaleOrders,
  onlineSyncWholeSaleOrderInfo: syncWholesaleOrders,

  reviewOutOrderAlone: (params, model) => changeStatus(params, model, 1, 2),
  invaildOutOrderAlone: (params, model) => changeStatus(params, model, 1, 3),
  cancelDeliveryNew: (params, model) => changeStatus(params, model, 5, 2),
  deliveringNewAdmin(params, model) {
    changeStatus(params, model, 2, 5)
    assignShipment(outboundOf(params, model), params, model)
  },

  getOutGoodsInfoAlone(params, model) {
    const order = orderOf(params, model)
    if (order?.status !== 2) return { list: [] }
    const list = order.lines
      .filter(({ num, outNum }) => outNum < num)
      .map(({ id, goodsId, packId, num, outNum }) => ({
        ...describeInDocument(model, goodsId, packId),
        id,
        orderNum: num,
        outNum,
        notOutNum: roundQuantity(num - outNum),
        stockNum: availableNum(findById(model.goods, goodsId), packId, order.warehouseId) || null,
      }))
    return { list }
  },
  /** Takes some or all goods of an order out of stock. `outType` 2: the rest will not be delivered. */
  singleOrderOutNewAdmin(params, model) {
    const { goodsList = [], outType, operatorId } = params
    const order = orderOf(params, model)
    if (order?.status !== 2) throw new ErrorReply(400, '订单状态已变更，请刷新后重试')
    const lines = goodsList.map(({ orderChildId, outNum }: Params) => {
      const { id, goodsId, packId, price } = findById(order.lines, orderChildId)
      return { id, goodsId, packId, price, num: Number(outNum) }
    }) as OutboundLine[]
    if (!lines.length && outType !== '2') throw new ErrorReply(400, '请选择出库商品')
    const isTooMany = ({ id, num }: OutboundLine) => {
      const line = findById(order.lines, id)
      return num > roundQuantity(line.num - line.outNum)
    }
    if (lines.some(isTooMany)) throw new ErrorReply(400, '出库数量不能大于订单数量')
    order.isStopped = outType === '2'
    sendOut(order, lines, 2, Number(operatorId), model)
  },
  getOutOrderToDeliveryInfoAlone({ fromType, orderNo, sheetNo }, model) {
    const order = model.orders.find((row) => row.sheetNo === orderNo)
    return model.outbounds
      .filter(
        (outbound) =>
          outbound.status === 2 && (fromType === '1' ? outbound.orderId === order?.id : outbound.sheetNo === sheetNo),
      )
      .map((outbound) => ({ ...aloneRow(outbound, model), goodsInfoList: aloneLines(outbound, model) }))
  },
}
