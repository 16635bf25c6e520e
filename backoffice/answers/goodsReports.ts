import type { Goods, GoodsClass } from '../model/goods.ts'
import { daysAgo, daysSince, formatTime, startOfDay } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'
import { type Entry, percent, rank, sales, selectEntries, totalsOf } from '../reports.ts'
import { flattenClasses, goodsFilter } from './goods.ts'
import { daysBetween } from './trends.ts'

/** `sort`: 1 and 2 by quantity, 3 and 4 by amount. Odd numbers sort the highest first. */
function ranked<Key>(entries: Entry[], keyOf: (entry: Entry) => Key, sort = '1') {
  const ranking = rank(entries, keyOf, Number(sort) > 2 ? 'amount' : 'num')
  return Number(sort) % 2 ? ranking : ranking.reverse()
}

/** Sales of the goods that match the filters. */
function soldLines(params: Params, model: Model) {
  const isMatch = goodsFilter(params, model)
  return selectEntries(sales(model), params, model).filter(
    ({ goods }) => goods && isMatch(goods) && (params.isShelve !== 'true' || goods.isShelve),
  )
}

const bestSellers =
  (amountName: string): Answer =>
  (params, model) => {
    const ranking = ranked(soldLines(params, model), ({ goods }) => goods, params.sort)
    const list = pageOf(ranking, params).map(({ key, num, amount }) => ({
      goodsName: key.goodsName,
      goodsRealNum: num,
      [amountName]: amount,
    }))
    return { list }
  }

/** Name of the parent class at `level` (1 is the top). If there are fewer levels, of the lowest one. */
function classAt(level: number, classId: number, classes: GoodsClass[]): string {
  const { name, children } = classes.find((goodsClass) =>
    flattenClasses([goodsClass]).some(({ id }) => id === classId),
  )!
  return level > 1 && children ? classAt(level - 1, classId, children) : name
}

function classes(params: Params, model: Model) {
  const { keyWord = '', sort, typeLevel = 1, startTime, endTime } = params
  const entries = selectEntries(sales(model), { startTime, endTime }, model)
  const nameOf = ({ goods }: Entry) => goods && classAt(Number(typeLevel), goods.classId, model.classes)
  return ranked(entries, nameOf, sort).filter(({ key }) => key.includes(keyWord))
}

function brands(params: Params, model: Model) {
  const { keyWord = '', sort, startTime, endTime } = params
  const entries = selectEntries(sales(model), { startTime, endTime }, model)
  const nameOf = ({ goods }: Entry) => model.brands.find(({ id }) => id === goods?.brandId)?.label
  return ranked(entries, nameOf, sort).filter(({ key }) => key.includes(keyWord))
}

/** 3 special price, 5 gift. */
const activityOf = ({ activity, gift }: Goods) => (activity?.isValid ? 3 : gift ? 5 : undefined)

function promoted(params: Params, model: Model) {
  const kind = Number(params.activityType ?? 0)
  const entries = soldLines(params, model).filter(({ goods }) => {
    const activity = activityOf(goods!)
    return activity && (!kind || activity === kind)
  })
  return ranked(entries, ({ goods }) => goods, params.sort || undefined)
}

const promotions: Answer = (params, model) => ({
  list: pageOf(promoted(params, model), params).map(({ key, num, amount }) => ({
    imageUrl: key.imageUrl,
    goodsName: key.goodsName,
    activityType: activityOf(key),
    gmtVaild: daysAgo(45).slice(0, 10),
    gmtInvaild: daysAgo(-30).slice(0, 10),
    realNum: num,
    realAmt: amount,
  })),
})

/** Goods that haven't been sold for the number of days in the company settings. */
function unsalable(params: Params, model: Model) {
  const last = new Map<unknown, string>()
  for (const { goods, document } of selectEntries(sales(model), {}, model)) last.set(goods, document.time)
  const matches = model.goods
    .filter(goodsFilter(params, model))
    .map((goods) => {
      const { shelfTime } = goods
      const lastSaleDate = last.get(goods)
      return { goods, shelfTime, lastSaleDate, unsalableDays: daysSince(lastSaleDate ?? shelfTime) }
    })
    .filter(({ unsalableDays }) => unsalableDays >= model.settings.unsalableDays)
  const direction = { 1: -1, 2: 1 }[Number(params.sort)] ?? 0
  return matches.sort((a, b) => direction * (a.unsalableDays - b.unsalableDays))
}

const unsalables =
  (picture: string): Answer =>
  (params, model) => ({
    list: pageOf(unsalable(params, model), params).map(({ goods, ...row }) => ({
      ...row,
      goodsName: goods.goodsName,
      [picture]: goods.imageUrl,
    })),
  })

/** Overview of the goods reports. The names of two fields differ between the two kinds of company. */
const summary =
  (amountName: string, shareName: string): Answer =>
  (params, model) => {
    const { typeLevel, startTime, endTime } = params
    const period = { startTime, endTime }
    const sold = ranked(soldLines(period, model), ({ goods }) => goods!)
    const brandTotals = brands(period, model)
    return {
      activityGoodsNum: promoted(period, model).length,
      bestSellerGoodsNum: sold.filter(({ num }) => num >= model.settings.popularGoodsSaleNum).length,
      unsalableGoodsNum: unsalable({}, model).length,
      topFiveGoodsInfo: sold.slice(0, 5).map(({ key, num, amount }) => ({
        goodsName: key.goodsName,
        goodsRealNum: num,
        [amountName]: amount,
      })),
      topFiveTypeInfo: classes({ ...period, typeLevel }, model)
        .slice(0, 5)
        .map(({ key, num }) => ({ typeName: key, goodsRealNum: num })),
      topFiveBrandInfo: brandTotals.slice(0, 5).map(({ key, num, amount }) => ({
        brandName: key,
        goodsRealNum: num,
        [amountName]: amount,
        [shareName]: Math.round((num / brandTotals[0].num) * 100),
      })),
    }
  }

const ranking =
  (find: typeof classes, name: string, amountName: string): Answer =>
  (params, model) =>
    pageOf(find(params, model), params).map(({ key, num, amount }) => ({
      [name]: key,
      goodsRealNum: num,
      [amountName]: amount,
    }))

const byClass = (params: Params, model: Model) =>
  rank(selectEntries(sales(model), params, model), ({ goods }) => goods && classAt(1, goods.classId, model.classes))

const margin = ({ amount, profit }: { amount: number; profit: number }) => percent(profit, amount)

export const goodsReports: Answers = {
  getGoodsReportSummaryAlone(params, model) {
    const { startTime = startOfDay(7), endTime = formatTime() } = params
    const days = daysBetween(startTime, endTime).length
    const before = { ...params, startTime: startOfDay(daysSince(startTime) + days), endTime: startTime }
    const [now, earlier] = [params, before].map((period) => totalsOf(selectEntries(sales(model), period, model)))
    const change = (current: number, previous: number) => percent(current - previous, previous)
    return {
      totalAmount: now.amount,
      totalAmountPercentage: change(now.amount, earlier.amount),
      grossProfitAmount: now.profit,
      grossProfitPercentage: change(now.profit, earlier.profit),
      grossMargin: margin(now),
      grossMarginPercentage: change(margin(now), margin(earlier)),
    }
  },
  getGoodsClassificationSalesProportionAlone: (params, model) =>
    byClass(params, model).map(({ key, amount }) => ({ goodsTypeName: key, totalAmount: amount })),
  getGoodsClassificationSalesProportionAloneList(params, model) {
    const classTotals = byClass(params, model)
    const whole = classTotals.reduce((sum, { amount }) => sum + amount, 0)
    const sortKey = (['amount', 'profit', 'margin'] as const)[Number(params.sortClass ?? 2) - 1]
    const rows = classTotals
      .map((row) => ({ ...row, margin: margin(row) }))
      .sort((a, b) => (params.sortType === '1' ? 1 : -1) * (a[sortKey] - b[sortKey]))
      .map(({ key, amount, profit, margin }) => ({
        goodsTypeId: flattenClasses(model.classes).find(({ name }) => name === key)!.id,
        goodsTypeName: key,
        percentage: percent(amount, whole),
        totalAmount: amount,
        grossProfitAmount: profit,
        grossMargin: margin,
      }))
    return { list: pageOf(rows, params), totalCount: rows.length }
  },
  getGoodsAnalysisInfoDock: summary('goodsRealSubAmt', 'brandSalePersent'),
  getGoodsAnalysisInfoAlone: summary('goodsRealAmt', 'brandSalePer'),
  getGoodsTypeRankingInfoDock: ranking(classes, 'typeName', 'goodsRealSubAmt'),
  getGoodsTypeRankingInfoAlone: ranking(classes, 'typeName', 'goodsRealAmt'),
  getGoodsBrandRankingInfoDock: ranking(brands, 'brandName', 'goodsRealSubAmt'),
  getBrandRankingInfoAlone: ranking(brands, 'brandName', 'goodsRealAmt'),
  getPromotionGoodsInfoListDock: promotions,
  getPromotionGoodsInfoListAlone: promotions,
  getUnsalableGoodsInfoListDock: unsalables('imgUrl'),
  getUnsalableGoodsInfoListAlone: unsalables('imageUrl'),
  getBestSellerGoodsInfoDock: bestSellers('goodsRealSubAmt'),
  getBestSellersGoodsInfoAlone: bestSellers('goodsRealAmt'),
}
