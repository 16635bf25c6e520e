import { amountOf, dueOf, paidOf } from '../model/orders.ts'
import type { Outbound } from '../model/outbounds.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { capital } from '../numerals.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny, names } from './orders.ts'
import { describe } from './settlement.ts'

function find(params: Params, model: Model) {
  const { startTime = '', endTime = '9', keyWord = '', custNo, userId, goodsId, voucherNo, orderSheetNo } = params
  const order = model.orders.find(({ sheetNo }) => sheetNo === (voucherNo ?? orderSheetNo))
  return model.outbounds
    .filter(({ sheetNo, time, customerId, lines, orderId }) => {
      const customer = model.customers.find(({ id }) => id === customerId)!
      return (
        time >= startTime &&
        time <= endTime &&
        `${sheetNo} ${customer.businessName}`.includes(keyWord) &&
        isAny(customer.custNo, custNo) &&
        isAny(customerId, userId) &&
        (!goodsId || lines.some((line) => String(line.goodsId) === goodsId)) &&
        (!order || order.id === orderId)
      )
    })
    .reverse()
}

export const outboundOf = ({ sheetNo, outSheetNo = sheetNo }: Params, { outbounds }: Model) => {
  const found = outbounds.find((one) => one.sheetNo === outSheetNo)
  if (!found) throw new Refuse(400, '出库单不存在')
  return found
}

function describeOutbound(outbound: Outbound, { customers, staff, orders, warehouses }: Model) {
  const customer = customers.find(({ id }) => id === outbound.customerId)!
  return {
    id: outbound.id,
    sheetNo: outbound.sheetNo,
    memo: outbound.memo,
    userPhone: customer.mobile,
    goodsCount: new Set(outbound.lines.map(({ goodsId }) => goodsId)).size,
    goodsNum: outbound.lines.reduce((sum, { num }) => sum + num, 0),
    customer,
    operator: staff.find(({ id }) => id === outbound.operatorId)!.name,
    warehouse: warehouses.find(({ id }) => id === outbound.warehouseId)!.name,
    order: orders.find(({ id }) => id === outbound.orderId),
  }
}

const dockStatus = { 1: '未审核', 2: '已审核', 3: '已作废', 5: '已审核', 6: '已审核' }

function dock(outbound: Outbound, model: Model) {
  const { customer, operator, order, warehouse, ...common } = describeOutbound(outbound, model)
  return {
    ...common,
    saleManName: operator,
    businessName: customer.businessName,
    custName: customer.realName,
    custNo: customer.custNo,
    branchName: warehouse,
    orderStatusStr: dockStatus[outbound.status],
    realAmount: cents(amountOf(outbound) + outbound.discount),
    discountAmount: outbound.discount || null,
    payStatus: order && paidOf(order) ? (dueOf(order) > 0 ? 2 : 3) : 1,
    gmtOper: outbound.time,
  }
}

export function alone(outbound: Outbound, model: Model) {
  const { customer, operator, order, warehouse, ...common } = describeOutbound(outbound, model)
  return {
    ...common,
    operName: operator,
    userName: customer.businessName,
    warehouseName: warehouse,
    sheetStatus: outbound.status,
    orderSheetNo: order?.sheetNo,
    orderStatus: order?.status,
    outTotalAmount: amountOf(outbound).toFixed(2),
    gmtOutWarehouse: outbound.time,
  }
}

export const aloneLines = ({ lines }: Outbound, model: Model) =>
  lines.map(({ goodsId, packId, num, price }) => ({
    ...describe(model, goodsId, packId),
    outNum: num,
    outPrice: price,
    subOutAmount: cents(num * price),
  }))

export const outbounds: Answers = {
  getWholesaleOrderInfoListDock(params, model) {
    const found = find(params, model).filter(({ status }) => names(params.statusStr, status === 1 ? 0 : 1))
    return { list: pageOf(found, params).map((outbound) => dock(outbound, model)) }
  },
  getWholesaleOrderDetailInfoDock(params, model) {
    const outbound = outboundOf(params, model)
    const order = model.orders.find(({ id }) => id === outbound.orderId)
    const customer = model.customers.find(({ id }) => id === outbound.customerId)!
    const paid = order ? paidOf(order) : 0
    return {
      ...dock(outbound, model),
      orderWay: 3,
      custLevel: customer.levelId,
      sendAddr: customer.addresses[0]?.detailAddr,
      realAmountStr: capital(amountOf(outbound)),
      isReceived: paid ? (dueOf(order!) > 0 ? 2 : 1) : 0,
      receivedAmount: paid,
      arrearsAmount: order && dueOf(order),
      returnGoodsAmount: null,
      goodsInfoList: outbound.lines.map(({ goodsId, packId, num, price }) => ({
        ...describe(model, goodsId, packId),
        saleQnty: num,
        realPrice: price,
        saleMoney: cents(num * price),
      })),
    }
  },

  getOutOrderListInfoAlone(params, model) {
    const found = find(params, model).filter(
      ({ status, warehouseId }) => names(params.statusStr, status) && isAny(warehouseId, params.warehouseId),
    )
    return { list: pageOf(found, params).map((outbound) => alone(outbound, model)) }
  },
  getOutOrderDetailInfoAlone(params, model) {
    const outbound = outboundOf(params, model)
    const customer = model.customers.find(({ id }) => id === outbound.customerId)!
    return {
      ...alone(outbound, model),
      levelName: model.levels.find(({ id }) => id === customer.levelId)!.levelName,
      userAddr: customer.addresses[0]?.detailAddr,
      goodsInfoList: aloneLines(outbound, model),
    }
  },
}
