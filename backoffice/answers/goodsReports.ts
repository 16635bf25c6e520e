import type { Goods, GoodsClass } from '../model/goods.ts'
import { daysAgo, daysSince, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'
import { choose, type Entry, percent, rank, sales, totalsOf } from '../reports.ts'
import { flat, wanted } from './goods.ts'

/** By quantity (1, 2) or amount (3, 4), the most or the least first. */
function ranked<Key>(entries: Entry[], keyOf: (entry: Entry) => Key, sort = '1') {
  const ranking = rank(entries, keyOf, Number(sort) > 2 ? 'amount' : 'num')
  return Number(sort) % 2 ? ranking : ranking.reverse()
}

/** What was sold of the goods that the request looks for. */
function soldLines(params: Params, model: Model) {
  const suits = wanted(params, model)
  return choose(sales(model), params, model).filter(
    ({ goods }) => goods && suits(goods) && (params.isShelve !== 'true' || goods.isShelve),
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

/** The class at a level, 1 being the outermost, to which another one belongs; or the innermost one there is. */
function classAt(level: number, classId: number, classes: GoodsClass[]): string {
  const { name, children } = classes.find((one) => flat([one]).some(({ id }) => id === classId))!
  return level > 1 && children ? classAt(level - 1, classId, children) : name
}

function classes(params: Params, model: Model) {
  const { keyWord = '', sort, typeLevel = 1, startTime, endTime } = params
  const entries = choose(sales(model), { startTime, endTime }, model)
  const nameOf = ({ goods }: Entry) => goods && classAt(Number(typeLevel), goods.classId, model.classes)
  return ranked(entries, nameOf, sort).filter(({ key }) => key.includes(keyWord))
}

function brands(params: Params, model: Model) {
  const { keyWord = '', sort, startTime, endTime } = params
  const entries = choose(sales(model), { startTime, endTime }, model)
  const nameOf = ({ goods }: Entry) => goods && model.brands.find(({ id }) => id === goods.brandId)!.label
  return ranked(entries, nameOf, sort).filter(({ key }) => key.includes(keyWord))
}

/** Special prices (3) and gifts (5). */
const activityOf = ({ activity, gift }: Goods) => (activity ? 3 : gift ? 5 : undefined)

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
    gmtInvaild: daysAgo(key.activity?.isValid === false ? 3 : -30).slice(0, 10),
    realNum: num,
    realAmt: amount,
  })),
})

/** Goods that nobody has bought for as long as the company has set. */
function unsalable(params: Params, model: Model) {
  const last = new Map<unknown, string>()
  for (const { goods, document } of choose(sales(model), {}, model)) last.set(goods, document.time)
  const found = model.goods
    .filter(wanted(params, model))
    .map((one) => {
      const shelfTime = daysAgo(120 + (one.id % 200))
      const lastSaleDate = last.get(one)
      return { one, shelfTime, lastSaleDate, unsalableDays: daysSince(lastSaleDate ?? shelfTime) }
    })
    .filter(({ unsalableDays }) => unsalableDays >= model.settings.unsalableDays)
  const direction = { 1: -1, 2: 1 }[Number(params.sort)] ?? 0
  return found.sort((one, other) => direction * (one.unsalableDays - other.unsalableDays))
}

const unsalables =
  (picture: string): Answer =>
  (params, model) => ({
    list: pageOf(unsalable(params, model), params).map(({ one, ...row }) => ({
      ...row,
      goodsName: one.goodsName,
      [picture]: one.imageUrl,
    })),
  })

/** What the three reports on goods begin with. */
const summary =
  (amountName: string, shareName: string): Answer =>
  (params, model) => {
    const { typeLevel, startTime, endTime } = params
    const period = { startTime, endTime }
    const sold = ranked(soldLines(period, model), ({ goods }) => goods!)
    const found = brands(period, model)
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
      topFiveBrandInfo: found.slice(0, 5).map(({ key, num, amount }) => ({
        brandName: key,
        goodsRealNum: num,
        [amountName]: amount,
        [shareName]: Math.round((num / found[0].num) * 100),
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
  rank(choose(sales(model), params, model), ({ goods }) => goods && classAt(1, goods.classId, model.classes))

const margin = ({ amount, profit }: { amount: number; profit: number }) => percent(profit, amount)

export const goodsReports: Answers = {
  getGoodsReportSummaryAlone(params, model) {
    const { startTime = daysAgo(7), endTime = stamp() } = params
    const days = daysSince(startTime) - daysSince(endTime) + 1
    const before = { ...params, startTime: daysAgo(daysSince(startTime) + days), endTime: startTime }
    const [now, earlier] = [params, before].map((period) => totalsOf(choose(sales(model), period, model)))
    const change = (one: number, other: number) => percent(one - other, other)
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
    const found = byClass(params, model)
    const whole = found.reduce((sum, { amount }) => sum + amount, 0)
    const by = { 1: 'amount', 2: 'profit', 3: 'margin' }[Number(params.sortClass ?? 2)] as 'amount'
    const rows = found
      .map((one) => ({ ...one, margin: margin(one) }))
      .sort((one, other) => (params.sortType === '1' ? 1 : -1) * (one[by] - other[by]))
      .map(({ key, amount, profit, margin }) => ({
        goodsTypeId: flat(model.classes).find(({ name }) => name === key)!.id,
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
