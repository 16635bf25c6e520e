import { amountOf, countKinds, countPieces, dueOf, paidOf } from '../model/orders.ts'
import type { Outbound } from '../model/outbounds.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { toCapitalNumerals } from '../numerals.ts'
import { type Answers, ErrorReply, findById, includesCode, matchesId, type Params, pageOf } from '../reply.ts'
import { describeInDocument } from './settlement.ts'

function filterOutbounds(params: Params, model: Model) {
  const { startTime = '', endTime = '9', keyWord = '', custNo, userId, goodsId, voucherNo, orderSheetNo } = params
  const order = model.orders.find(({ sheetNo }) => sheetNo === (voucherNo ?? orderSheetNo))
  return model.outbounds
    .filter(({ sheetNo, time, customerId, lines, orderId }) => {
      const customer = findById(model.customers, customerId)
      return (
        time >= startTime &&
        time <= endTime &&
        `${sheetNo} ${customer.businessName}`.includes(keyWord) &&
        matchesId(customer.custNo, custNo) &&
        matchesId(customerId, userId) &&
        (!goodsId || lines.some((line) => String(line.goodsId) === goodsId)) &&
        (!order || order.id === orderId)
      )
    })
    .reverse()
}

export const outboundOf = ({ sheetNo, outSheetNo = sheetNo }: Params, { outbounds }: Model) => {
  const match = outbounds.find((row) => row.sheetNo === outSheetNo)
  if (!match) throw new ErrorReply(400, '出库单不存在')
  return match
}

function describeOutbound(outbound: Outbound, { customers, staff, orders, warehouses }: Model) {
  const customer = findById(customers, outbound.customerId)
  return {
    id: outbound.id,
    sheetNo: outbound.sheetNo,
    memo: outbound.memo,
    userPhone: customer.mobile,
    goodsCount: countKinds(outbound.lines),
    goodsNum: countPieces(outbound.lines),
    customer,
    salesman: findById(staff, outbound.salesmanId).name,
    operator: findById(staff, outbound.operatorId).name,
    warehouse: findById(warehouses, outbound.warehouseId).name,
    order: orders.find(({ id }) => id === outbound.orderId),
  }
}

const dockStatus = { 1: '未审核', 2: '已审核', 3: '已作废', 5: '已审核', 6: '已审核' }

function dockRow(outbound: Outbound, model: Model) {
  const { customer, salesman, operator, order, warehouse, ...common } = describeOutbound(outbound, model)
  return {
    ...common,
    saleManName: salesman,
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

export function aloneRow(outbound: Outbound, model: Model) {
  const { customer, salesman, operator, order, warehouse, ...common } = describeOutbound(outbound, model)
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
    ...describeInDocument(model, goodsId, packId),
    outNum: num,
    outPrice: price,
    subOutAmount: cents(num * price),
  }))

export const outbounds: Answers = {
  getWholesaleOrderInfoListDock(params, model) {
    const matches = filterOutbounds(params, model).filter(({ status }) =>
      includesCode(params.statusStr, status === 1 ? 0 : 1),
    )
    return { list: pageOf(matches, params).map((outbound) => dockRow(outbound, model)) }
  },
  getWholesaleOrderDetailInfoDock(params, model) {
    const outbound = outboundOf(params, model)
    const order = model.orders.find(({ id }) => id === outbound.orderId)
    const customer = findById(model.customers, outbound.customerId)
    const paid = order ? paidOf(order) : 0
    return {
      ...dockRow(outbound, model),
      orderWay: 3,
      custLevel: customer.levelId,
      sendAddr: customer.addresses[0]?.detailAddr,
      realAmountStr: toCapitalNumerals(amountOf(outbound)),
      isReceived: paid ? (dueOf(order!) > 0 ? 2 : 1) : 0,
      receivedAmount: paid,
      arrearsAmount: order && dueOf(order),
      returnGoodsAmount: null,
      goodsInfoList: outbound.lines.map(({ goodsId, packId, num, price }) => ({
        ...describeInDocument(model, goodsId, packId),
        saleQnty: num,
        realPrice: price,
        saleMoney: cents(num * price),
      })),
    }
  },

  getOutOrderListInfoAlone(params, model) {
    const matches = filterOutbounds(params, model).filter(
      ({ status, warehouseId }) => includesCode(params.statusStr, status) && matchesId(warehouseId, params.warehouseId),
    )
    return { list: pageOf(matches, params).map((outbound) => aloneRow(outbound, model)) }
  },
  getOutOrderDetailInfoAlone(params, model) {
    const outbound = outboundOf(params, model)
    const customer = findById(model.customers, outbound.customerId)
    return {
      ...aloneRow(outbound, model),
      levelName: findById(model.levels, customer.levelId).levelName,
      userAddr: customer.addresses[0]?.detailAddr,
      goodsInfoList: aloneLines(outbound, model),
    }
  },
}
