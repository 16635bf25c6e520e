import { amountOf } from '../model/orders.ts'
import { stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { capital } from '../numerals.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny, names } from './orders.ts'
import { describe } from './settlement.ts'

type Refund = Model['refunds'][number]

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!

function list(params: Params, { refunds, customers }: Model) {
  const { startTime = '', endTime = '9', keyWord = '', statusStr, userId, warehouseId, goodsId } = params
  const found = refunds
    .filter(
      (refund) =>
        refund.time >= startTime &&
        refund.time <= endTime &&
        `${refund.refundOrderNo} ${find(customers, refund.customerId).businessName}`.includes(keyWord) &&
        names(statusStr, refund.status) &&
        isAny(refund.customerId, userId) &&
        isAny(refund.warehouseId, warehouseId) &&
        (!goodsId || refund.lines.some((line) => String(line.goodsId) === goodsId)),
    )
    .reverse()
  return pageOf(found, params)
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

function dock(refund: Refund, model: Model) {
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

function alone(refund: Refund, model: Model) {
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
    totalAmountStr: capital(amount),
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
  const found = refunds.find(({ refundOrderNo }) => refundOrderNo === number)
  if (!found) throw new Refuse(400, '退货单不存在')
  return found
}

/** Decides on an order once. What came back is in stock again. */
function decide(id: string, status: 2 | 3, { refunds, goods }: Model) {
  const refund = find(refunds, id)
  if (refund.status !== 1) throw new Refuse(400, '退货单状态已变更，请刷新后重试')
  Object.assign(refund, { status, gmtReview: stamp() })
  if (status === 3) return
  for (const { goodsId, packId, num } of refund.lines) {
    const { packs, isSpecification } = find(goods, goodsId)
    const pack = find(packs, packId)
    const holder = isSpecification ? pack : packs[0]
    holder.stock[refund.warehouseId] += num * pack.factor
  }
}

export const refunds: Answers = {
  getRefundOrderInfoListDock: (params, model) => ({ list: list(params, model).map((refund) => dock(refund, model)) }),
  getRefundOrderDetailInfoDock({ sheetNo }, model) {
    const refund = refundOf(model, sheetNo)
    return { ...dock(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderDock: ({ refundId }, model) => decide(refundId, 2, model),
  invaildRefundOrderDock: ({ refundId }, model) => decide(refundId, 3, model),

  getRefundOrderInfoListAlone: (params, model) => ({ list: list(params, model).map((refund) => alone(refund, model)) }),
  getRefundOrderDetailInfoAlone({ refundOrderNo }, model) {
    const refund = refundOf(model, refundOrderNo)
    return { ...alone(refund, model), goodsInfoList: linesOf(refund, model) }
  },
  reviewRefundOrderAlone: ({ refundOrderId }, model) => decide(refundOrderId, 2, model),
  invalidRefundOrderAlone: ({ refundOrderId }, model) => decide(refundOrderId, 3, model),
}
