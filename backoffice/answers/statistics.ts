import { cents } from '../model/random.ts'
import { daysAgo, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'
import { bought, choose, deliveries, type Entry, group, percent, returns, sentBack, totalsOf } from '../reports.ts'
import { find, flat, wanted } from './goods.ts'

/** This month (1), the last one (2), the last seven (3) or thirty days (4), or the time that the request names (5). */
function periodOf({ dateType = 1, startTime, endTime }: Params) {
  const month = stamp().slice(0, 7)
  const lastMonth = stamp(new Date(Date.parse(`${month}-01`) - 86400000)).slice(0, 7)
  return [
    { startTime: month },
    { startTime: lastMonth, endTime: month },
    { startTime: daysAgo(7) },
    { startTime: daysAgo(30) },
    { startTime, endTime },
  ][Number(dateType) - 1]
}

/** Lines whose goods the request looks for. Without such a wish, what was taken off whole documents counts, too. */
function suiting<E extends Entry>(entries: E[], params: Params, model: Model) {
  const { goodsId, goodsTypeId, goodsBrandId, goodsPromoId } = params
  if (!goodsId && !goodsTypeId && !goodsBrandId && !goodsPromoId) return entries
  const suits = wanted({ goodsTypeId, goodsBrandId, goodsPromoIds: goodsPromoId }, model)
  return entries.filter(({ goods }) => goods && suits(goods) && (!goodsId || goods.id === Number(goodsId)))
}

/** Groups of two kinds of line by what they have in common. */
function pairs<E extends Entry, F extends Entry>(ones: E[], others: F[], keyOf: (entry: E | F) => unknown) {
  const back = new Map(group(others, keyOf))
  return group(ones, keyOf).map(([key, entries]) => {
    const returned = totalsOf(back.get(key as never) ?? []).amount
    return { key, entries, totals: totalsOf(entries), returned }
  })
}

function deliveryLines(params: Params, model: Model) {
  const { userId, sysUserId: searchSysUserId, deptId, regionId, levelId } = params
  const isAny = (id: unknown, chosen: unknown) => !chosen || id === Number(chosen)
  const [out, back] = [deliveries(model), returns(model)].map((documents) =>
    suiting(
      choose<(typeof documents)[number]>(documents, { ...periodOf(params), userId, searchSysUserId }, model),
      params,
      model,
    ).filter(({ document }) => {
      const customer = find(model.customers, document.customerId)
      const person = find(model.staff, document.salesmanId)
      return isAny(person.deptId, deptId) && isAny(customer.regionId, regionId) && isAny(customer.levelId, levelId)
    }),
  )
  return { out, back }
}

function deliveryRows(params: Params, model: Model) {
  const { selectType = 1, sortType } = params
  const { out, back } = deliveryLines(params, model)
  const [title, keyOf] = (
    [
      ['sysUserName', ({ document }) => find(model.staff, document.salesmanId).name],
      ['userName', ({ document }) => find(model.customers, document.customerId).businessName],
      ['goodsName', ({ goods }) => goods?.goodsName],
      ['sheetNo', ({ document }) => ('sheetNo' in document ? document.sheetNo : undefined)],
    ] as [string, (entry: Entry) => unknown][]
  )[selectType - 1]
  const by = sortType === '2' ? 'profit' : 'amount'
  return pairs(out, back, keyOf)
    .sort((one, other) => other.totals[by] - one.totals[by])
    .map(({ key, totals: { amount, profit, documents }, returned }) => ({
      [title]: key,
      outTotalAmount: amount,
      refundAmount: returned,
      refundMargin: percent(returned, amount),
      grossProfit: profit,
      grossProfitMargin: percent(profit, amount),
      outTotalNum: documents,
      customerUnitPrice: cents(amount / documents),
    }))
}

function purchaseLines(params: Params, model: Model) {
  const linesOf = (documents: ReturnType<typeof bought>) =>
    suiting(
      choose(
        documents.filter(({ supplierId }) => !params.supplierId || supplierId === Number(params.supplierId)),
        periodOf(params),
        model,
      ),
      params,
      model,
    )
  return { bought: linesOf(bought(model)), back: linesOf(sentBack(model)) }
}

const unpaidOf = (entries: ReturnType<typeof purchaseLines>['bought']) =>
  totalsOf(entries.filter(({ document }) => document.status !== 4)).amount

function purchaseRows(params: Params, model: Model) {
  const { selectType = 1, sortType = 1 } = params
  const lines = purchaseLines(params, model)
  const [title, keyOf] = (
    [
      ['supplierName', ({ document }) => find(model.suppliers, document.supplierId).name],
      ['goodsName', ({ goods }) => goods?.goodsName],
      ['goodsTypeName', ({ goods }) => goods && find(flat(model.classes), goods.classId).name],
    ] as [string, (entry: (typeof lines.bought)[number]) => unknown][]
  )[selectType - 1]
  const by = ['purchaseAmount', 'unpaidAmount', 'purchaseRefundAmount'][sortType - 1] as 'unpaidAmount'
  return pairs(lines.bought, lines.back, keyOf)
    .map(({ key, entries, totals, returned }) => ({
      [title]: key,
      purchaseAmount: totals.amount,
      unpaidAmount: unpaidOf(entries),
      purchaseRefundAmount: returned,
      purchaseRefundMargin: percent(returned, totals.amount),
    }))
    .sort((one, other) => other[by] - one[by])
}

export const statistics: Answers = {
  getMobileAdminDistributionStatisticsSummaryAlone(params, model) {
    const { out, back } = deliveryLines(params, model)
    const { amount, documents } = totalsOf(out)
    return { outTotalAmount: amount, outTotalNum: documents, refundAmount: totalsOf(back).amount }
  },
  getMobileAdminDistributionStatisticsAlone: (params, model) => ({
    list: pageOf(deliveryRows(params, model), params),
  }),
  getMobileAdminPurchaseAndSalesStatisticsSummaryAlone(params, model) {
    const lines = purchaseLines(params, model)
    return {
      purchaseAmount: totalsOf(lines.bought).amount,
      unpaidAmount: unpaidOf(lines.bought),
      purchaseRefundAmount: totalsOf(lines.back).amount,
    }
  },
  getMobileAdminPurchaseAndSalesStatisticsAlone: (params, model) => ({
    list: pageOf(purchaseRows(params, model), params),
  }),
}
