import { cents } from '../model/random.ts'
import { formatTime, startOfDay } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, findById, matchesId, type Params, pageOf } from '../reply.ts'
import {
  deliveries,
  type Entry,
  group,
  percent,
  returns,
  selectEntries,
  totalsOf,
  validPurchaseReturns,
  validPurchases,
} from '../reports.ts'
import { flattenClasses, goodsFilter } from './goods.ts'

/** `dateType`: 1 this month, 2 last month, 3 last 7 days, 4 last 30 days, 5 the given period. */
function periodOf({ dateType = 1, startTime, endTime }: Params) {
  const month = formatTime().slice(0, 7)
  const lastMonth = formatTime(new Date(Date.parse(`${month}-01`) - 86400000)).slice(0, 7)
  return [
    { startTime: month },
    { startTime: lastMonth, endTime: month },
    { startTime: startOfDay(7) },
    { startTime: startOfDay(30) },
    { startTime, endTime },
  ][Number(dateType) - 1]
}

/** Filters lines by goods. Without such a filter, discounts on whole documents are included. */
function filterByGoods<E extends Entry>(entries: E[], params: Params, model: Model) {
  const { goodsId, goodsTypeId, goodsBrandId, goodsPromoId } = params
  if (!goodsId && !goodsTypeId && !goodsBrandId && !goodsPromoId) return entries
  const isMatch = goodsFilter({ goodsTypeId, goodsBrandId, goodsPromoIds: goodsPromoId }, model)
  return entries.filter(({ goods }) => goods && isMatch(goods) && (!goodsId || goods.id === Number(goodsId)))
}

/** Groups lines by key and adds the returned amount of each key. */
function groupWithReturns<E extends Entry, F extends Entry>(
  lines: E[],
  returnLines: F[],
  keyOf: (entry: E | F) => unknown,
) {
  const returnsByKey = new Map(group(returnLines, keyOf))
  return group(lines, keyOf).map(([key, entries]) => {
    const returned = totalsOf(returnsByKey.get(key as never) ?? []).amount
    return { key, entries, totals: totalsOf(entries), returned }
  })
}

function deliveryLines(params: Params, model: Model) {
  const { userId, sysUserId: searchSysUserId, deptId, regionId, levelId } = params
  const [out, back] = [deliveries(model), returns(model)].map((documents) =>
    filterByGoods(
      selectEntries<(typeof documents)[number]>(documents, { ...periodOf(params), userId, searchSysUserId }, model),
      params,
      model,
    ).filter(({ document }) => {
      const customer = findById(model.customers, document.customerId)
      const person = findById(model.staff, document.salesmanId)
      return (
        matchesId(person.deptId, deptId) &&
        matchesId(customer.regionId, regionId) &&
        matchesId(customer.levelId, levelId)
      )
    }),
  )
  return { out, back }
}

function deliveryRows(params: Params, model: Model) {
  const { selectType = 1, sortType } = params
  const { out, back } = deliveryLines(params, model)
  const [title, keyOf] = (
    [
      ['sysUserName', ({ document }) => findById(model.staff, document.salesmanId).name],
      ['userName', ({ document }) => findById(model.customers, document.customerId).businessName],
      ['goodsName', ({ goods }) => goods?.goodsName],
      ['sheetNo', ({ document }) => ('sheetNo' in document ? document.sheetNo : undefined)],
    ] as [string, (entry: Entry) => unknown][]
  )[selectType - 1]
  const sortKey = sortType === '2' ? 'profit' : 'amount'
  return groupWithReturns(out, back, keyOf)
    .sort((a, b) => b.totals[sortKey] - a.totals[sortKey])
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
  const linesOf = (documents: ReturnType<typeof validPurchases>) =>
    filterByGoods(
      selectEntries(
        documents.filter(({ supplierId }) => !params.supplierId || supplierId === Number(params.supplierId)),
        periodOf(params),
        model,
      ),
      params,
      model,
    )
  return { bought: linesOf(validPurchases(model)), back: linesOf(validPurchaseReturns(model)) }
}

const unpaidOf = (entries: ReturnType<typeof purchaseLines>['bought']) =>
  totalsOf(entries.filter(({ document }) => !document.isPaid)).amount

function purchaseRows(params: Params, model: Model) {
  const { selectType = 1, sortType = 1 } = params
  const lines = purchaseLines(params, model)
  const [title, keyOf] = (
    [
      ['supplierName', ({ document }) => findById(model.suppliers, document.supplierId).name],
      ['goodsName', ({ goods }) => goods?.goodsName],
      ['goodsTypeName', ({ goods }) => goods && findById(flattenClasses(model.classes), goods.classId).name],
    ] as [string, (entry: (typeof lines.bought)[number]) => unknown][]
  )[selectType - 1]
  const sortKey = (['purchaseAmount', 'unpaidAmount', 'purchaseRefundAmount'] as const)[sortType - 1]
  return groupWithReturns(lines.bought, lines.back, keyOf)
    .map(({ key, entries, totals, returned }) => ({
      [title]: key,
      purchaseAmount: totals.amount,
      unpaidAmount: unpaidOf(entries),
      purchaseRefundAmount: returned,
      purchaseRefundMargin: percent(returned, totals.amount),
    }))
    .sort((a, b) => b[sortKey] - a[sortKey])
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
