import { addToStock } from '../model/goods.ts'
import { amountOf, countKinds, countPieces, dueOf, pay } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { formatTime } from '../model/time.ts'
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

type Refund = Model['refunds'][number]

function list(params: Params, { refunds, customers }: Model) {
  const { startTime = '', endTime = '9', keyWord = '', statusStr, userId, warehouseId, goodsId } = params
  const matches = refunds
    .filter(
      (refund) =>
        refund.time >= startTime &&
        refund.time <= endTime &&
        `${refund.refundOrderNo} ${findById(customers, refund.customerId).businessName}`.includes(keyWord) &&
        includesCode(statusStr, refund.status) &&
        matchesId(refund.customerId, userId) &&
        matchesId(refund.warehouseId, warehouseId) &&
        (!goodsId || refund.lines.some((line) => String(line.goodsId) === goodsId)),
    )
    .reverse()
  return pageOf(matches, params)
}

function describeRefund(refund: Refund, model: Model) {
  const customer = findById(model.customers, refund.customerId)
  const { id, refundOrderNo, time: gmtRefund, status, remark, gmtReview } = refund
  return {
    id,
    refundOrderNo,
    gmtRefund,
    gmtReview,
    status,
    remark,
    customer,
    salesman: findById(model.staff, refund.salesmanId).name,
    warehouse: findById(model.warehouses, refund.warehouseId).name,
    amount: amountOf(refund),
    kinds: countKinds(refund.lines),
    pieces: countPieces(refund.lines),
  }
}

function dockRow(refund: Refund, model: Model) {
  const { customer, salesman, warehouse, amount, kinds, pieces, ...common } = describeRefund(refund, model)
  return {
    ...common,
    custName: customer.businessName,
    custLevel: customer.levelId,
    userPhone: customer.mobile,
    userAddr: customer.addresses[0]?.detailAddr,
    branchName: warehouse,
    sysUserName: salesman,
    refundTotalAmount: amount,
    goodsCount: kinds,
    goodsNum: pieces,
  }
}

function aloneRow(refund: Refund, model: Model) {
  const { customer, salesman, warehouse, amount, kinds, pieces, ...common } = describeRefund(refund, model)
  return {
    ...common,
    businessName: customer.businessName,
    levelName: findById(model.levels, customer.levelId).levelName,
    mobile: customer.mobile,
    detailAddr: customer.addresses[0]?.detailAddr,
    warehouseName: warehouse,
    reviewName: refund.reviewerId && findById(model.staff, refund.reviewerId).name,
    saleManName: salesman,
    refundAmount: amount,
    typeCount: kinds,
    refundNum: pieces,
    isEdit: refund.status === 1,
    totalAmountStr: toCapitalNumerals(amount),
    refundTotalNum: pieces,
  }
}

const linesOf = (refund: Refund, model: Model) =>
  refund.lines.map(({ goodsId, packId, num, price }) => ({
    ...describeInDocument(model, goodsId, packId),
    realNum: num,
    refundPrice: price,
  }))

function refundOf({ refunds }: Model, number: string) {
  const match = refunds.find(({ refundOrderNo }) => refundOrderNo === number)
  if (!match) throw new ErrorReply(400, '退货单不存在')
  return match
}

/** Deducts the value of a return from the customer's unpaid orders, oldest first. The rest becomes prepaid balance. */
function credit(refund: Refund, reviewerId: number, { orders, customers }: Model) {
  let rest = amountOf(refund)
  for (const order of orders.filter(({ customerId }) => customerId === refund.customerId)) {
    const deduction = Math.min(rest, dueOf(order))
    if (deduction <= 0) continue
    pay(order, { amount: 0, deduction, payWay: 3, accountId: 505, operatorId: reviewerId }, customers)
    rest = cents(rest - deduction)
  }
  const customer = findById(customers, refund.customerId)
  customer.balance = cents(customer.balance + rest)
}

/** Approves (2) or rejects (3) a return. */
const review =
  (idName: 'refundId' | 'refundOrderId', status: 2 | 3): Answer =>
  (params, model) => {
    const refund = findById(model.refunds, params[idName])
    if (refund.status !== 1) throw new ErrorReply(400, '退货单状态已变更，请刷新后重试')
    Object.assign(refund, { status, gmtReview: formatTime(), reviewerId: Number(params.interceptSysUserId) })
    if (status === 3) return
    for (const { goodsId, packId, num } of refund.lines)
      addToStock(findById(model.goods, goodsId), packId, num, refund.warehouseId)
    credit(refund, refund.reviewerId!, model)
  }

export const refunds: Answers = {
  getRefundOrderInfoListDock: (params, model) => ({
    list: list(params, model).map((refund) => dockRow(refund, model)),
  }),
  getRefundOrderDetailInfoDock({ sheetNo }, model) {
    const refund = refundOf(model, sheetNo)
    return { ...dockRow(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderDock: review('refundId', 2),
  invaildRefundOrderDock: review('refundId', 3),
  onlineSyncHbRefundOrder() {},

  getRefundOrderInfoListAlone: (params, model) => ({
    list: list(params, model).map((refund) => aloneRow(refund, model)),
  }),
  getRefundOrderDetailInfoAlone({ refundOrderNo }, model) {
    const refund = refundOf(model, refundOrderNo)
    return { ...aloneRow(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderAlone: review('refundOrderId', 2),
  invalidRefundOrderAlone: review('refundOrderId', 3),
}
