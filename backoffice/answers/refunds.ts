import { amountOf } from '../model/orders.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { toCapitalNumerals } from '../numerals.ts'
import { type Answers, ErrorReply, type Params, pageOf } from '../reply.ts'
import { includesCode, matchesId } from './orders.ts'
import { describe } from './settlement.ts'

type Refund = Model['refunds'][number]

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!

function list(params: Params, { refunds, customers }: Model) {
  const { startTime = '', endTime = '9', keyWord = '', statusStr, userId, warehouseId, goodsId } = params
  const matches = refunds
    .filter(
      (refund) =>
        refund.time >= startTime &&
        refund.time <= endTime &&
        `${refund.refundOrderNo} ${find(customers, refund.customerId).businessName}`.includes(keyWord) &&
        includesCode(statusStr, refund.status) &&
        matchesId(refund.customerId, userId) &&
        matchesId(refund.warehouseId, warehouseId) &&
        (!goodsId || refund.lines.some((line) => String(line.goodsId) === goodsId)),
    )
    .reverse()
  return pageOf(matches, params)
}

function describeRefund(refund: Refund, model: Model) {
  const customer = find(model.customers, refund.customerId)
  const { id, refundOrderNo, time: gmtRefund, status, remark, gmtReview } = refund
  return {
    id,
    refundOrderNo,
    gmtRefund,
    gmtReview,
    status,
    remark,
    customer,
    salesman: find(model.staff, refund.salesmanId).name,
    warehouse: find(model.warehouses, refund.warehouseId).name,
    amount: amountOf(refund),
    kinds: new Set(refund.lines.map(({ goodsId }) => goodsId)).size,
    pieces: refund.lines.reduce((sum, { num }) => sum + num, 0),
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
    levelName: find(model.levels, customer.levelId).levelName,
    mobile: customer.mobile,
    detailAddr: customer.addresses[0]?.detailAddr,
    warehouseName: warehouse,
    reviewName: salesman,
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
    ...describe(model, goodsId, packId),
    realNum: num,
    refundPrice: price,
  }))

function refundOf({ refunds }: Model, number: string) {
  const match = refunds.find(({ refundOrderNo }) => refundOrderNo === number)
  if (!match) throw new ErrorReply(400, '退货单不存在')
  return match
}

/** Approves (2) or rejects (3) a return. Approved goods are added to the stock. */
function finishReview(id: string, status: 2 | 3, { refunds, goods }: Model) {
  const refund = find(refunds, id)
  if (refund.status !== 1) throw new ErrorReply(400, '退货单状态已变更，请刷新后重试')
  Object.assign(refund, { status, gmtReview: formatTime() })
  if (status === 3) return
  for (const { goodsId, packId, num } of refund.lines) {
    const { packs, isSpecification } = find(goods, goodsId)
    const pack = find(packs, packId)
    const holder = isSpecification ? pack : packs[0]
    holder.stock[refund.warehouseId] += num * pack.factor
  }
}

export const refunds: Answers = {
  getRefundOrderInfoListDock: (params, model) => ({
    list: list(params, model).map((refund) => dockRow(refund, model)),
  }),
  getRefundOrderDetailInfoDock({ sheetNo }, model) {
    const refund = refundOf(model, sheetNo)
    return { ...dockRow(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderDock: ({ refundId }, model) => finishReview(refundId, 2, model),
  invaildRefundOrderDock: ({ refundId }, model) => finishReview(refundId, 3, model),

  getRefundOrderInfoListAlone: (params, model) => ({
    list: list(params, model).map((refund) => aloneRow(refund, model)),
  }),
  getRefundOrderDetailInfoAlone({ refundOrderNo }, model) {
    const refund = refundOf(model, refundOrderNo)
    return { ...aloneRow(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderAlone: ({ refundOrderId }, model) => finishReview(refundOrderId, 2, model),
  invalidRefundOrderAlone: ({ refundOrderId }, model) => finishReview(refundOrderId, 3, model),
}
