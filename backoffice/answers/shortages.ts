import { amountOf, countKinds, countPieces, missingAmount, type Order, payBack } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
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

/** Goods are missing that the customer still has to pay. */
export const isOpenShortage = (order: Order) =>
  order.status >= 4 && order.status < 8 && missingAmount(order) > order.refunded

function filterOrders(params: Params, { orders, customers }: Model, sources?: string) {
  const { startTime = '', endTime = '9', keyWord = params.adminKeyWord ?? '', userId = params.searchUserId } = params
  return orders
    .filter((order) => {
      const { businessName } = findById(customers, order.customerId)
      return (
        order.status >= 4 &&
        order.status < 8 &&
        missingAmount(order) > 0 &&
        order.time >= startTime &&
        order.time <= endTime &&
        `${order.sheetNo} ${businessName}`.includes(keyWord) &&
        matchesId(order.customerId, userId) &&
        includesCode(sources, order.source)
      )
    })
    .reverse()
}

function row(order: Order, { customers, staff }: Model) {
  const customer = findById(customers, order.customerId)
  return {
    id: order.id,
    sheetNo: order.sheetNo,
    salesmanName: findById(staff, order.salesmanId).name,
    businessName: customer.businessName,
    totalAmount: amountOf(order),
    stockoutMoney: missingAmount(order),
    goodsCount: countKinds(order.lines),
    goodsNum: countPieces(order.lines),
    isRefund: Number(!isOpenShortage(order)),
  }
}

function detail({ id }: Params, model: Model) {
  const order = model.orders.find((row) => String(row.id) === id)!
  const customer = findById(model.customers, order.customerId)
  return {
    ...row(order, model),
    customer,
    warehouse: findById(model.warehouses, order.warehouseId).name,
    time: order.time,
    custName: customer.realName,
    userPhone: customer.mobile,
    userAddr: order.address.detailAddr,
    realAmt: cents(amountOf(order) - missingAmount(order)),
    lines: order.lines.map((line) => ({ ...line, ...describeInDocument(model, line.goodsId, line.packId) })),
  }
}

/** The customer needn't pay for missing goods of this value, or gets the money back. */
export function refundShortage(order: Order, missing: number, { interceptSysUserId }: Params, { customers }: Model) {
  if (order.refunded >= missing) throw new ErrorReply(400, '该订单已退款')
  order.refunded = missing
  payBack(order, Number(interceptSysUserId), customers)
}
const refund: Answer = (params, model) => {
  const order = model.orders.find(({ sheetNo }) => sheetNo === params.sheetNo)!
  refundShortage(order, missingAmount(order), params, model)
}

export const shortages: Answers = {
  listShortageGoodsRefund: (params, model) => ({
    list: pageOf(filterOrders(params, model, params.orderWayStr).filter(isOpenShortage), params).map((order) => ({
      ...row(order, model),
      gmtCreate: order.time,
      payWay: order.payWay,
    })),
  }),
  shortageGoodsRefundInfo(params, model) {
    const { customer, warehouse, time, lines, ...order } = detail(params, model)
    return {
      ...order,
      custLevel: customer.levelId,
      gmtOrder: time,
      branchName: warehouse,
      listGoods: lines.map(({ num, outNum, price, ...line }) => ({
        ...line,
        realNum: num,
        realQty: outNum,
        subAmt: price,
      })),
    }
  },
  shortageRefund: refund,

  shortageRefundList: (params, model) => ({
    list: pageOf(filterOrders(params, model, params.orderTypeStr), params).map((order) => ({
      ...row(order, model),
      gmtCreate: order.time,
    })),
  }),
  shortageRefundDetail(params, model) {
    const { customer, warehouse, time, lines, ...order } = detail(params, model)
    return {
      ...order,
      levelName: findById(model.levels, customer.levelId).levelName,
      gmtCreate: time,
      warehouseName: warehouse,
      listGoods: lines.map(({ num, outNum, price, ...line }) => ({
        ...line,
        orderNum: num,
        realNum: outNum || null,
        unitPrice: price,
      })),
    }
  },
  confirmRefund: refund,
}
