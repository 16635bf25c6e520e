import { dueOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { daysAgo, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'
import {
  bought,
  choose,
  customersOf,
  dayFigures,
  deliveries,
  lostFor,
  percent,
  rank,
  returns,
  sales,
  sentBack,
  totalsOf,
} from '../reports.ts'

const change = (now: number, before: number) => percent(now - before, before)
const thisMonth = () => ({ startTime: stamp().slice(0, 7) })

function todaySales(_: Params, model: Model) {
  const today = dayFigures(model, stamp().slice(0, 10))
  const yesterday = dayFigures(model, daysAgo(1).slice(0, 10))
  return {
    todaySalesAmount: today.sold,
    todaySalesAmountPer: change(today.sold, yesterday.sold),
    todayReceivedAmount: today.paid,
    todayReceivedAmountPer: change(today.paid, yesterday.paid),
    todayRefundAmount: today.returned,
    todayRefundAmountPer: change(today.returned, yesterday.returned),
    todayOrderNum: today.buyers,
    todayOrderNumPer: change(today.buyers, yesterday.buyers),
  }
}

function customers(_: Params, model: Model) {
  const { newCustomersDays, repurchaseCycleDays, loyalCustomersDays, loyalCustomersTranNum, highConsumptionAmount } =
    model.settings
  const all = model.customers.length
  const today = customersOf(model, { startTime: stamp().slice(0, 10) })
  const before = new Set(customersOf(model, { endTime: daysAgo(newCustomersDays) }).map(({ key }) => key))
  const old = today.filter(({ key }) => before.has(key)).length
  const [high, low] = [true, false].map((isHigh) => {
    const group = today.filter(({ amount }) => amount >= highConsumptionAmount === isHigh)
    return { num: group.length, amount: cents(group.reduce((sum, { amount }) => sum + amount, 0)) }
  })
  const sold = high.amount + low.amount

  const absent = (days: number) => lostFor(days, model).length
  const lately = new Map(customersOf(model, { startTime: daysAgo(30) }).map((one) => [one.key, one]))
  const earlier = customersOf(model, { startTime: daysAgo(60), endTime: daysAgo(30) })
  const lost = earlier.filter(({ key, amount }) => (lately.get(key)?.amount ?? 0) < amount).length
  const growing = earlier.filter(({ key, amount }) => (lately.get(key)?.amount ?? 0) > amount).length
  const rarer = earlier.filter(({ key, documents }) => (lately.get(key)?.documents ?? 0) < documents).length

  const recent = customersOf(model, { startTime: daysAgo(loyalCustomersDays) })
  const loyal = recent.filter(({ documents }) => documents > loyalCustomersTranNum)
  const total = (group: typeof recent) => cents(group.reduce((sum, { amount }) => sum + amount, 0))
  return {
    oldTradeUserPer: percent(old, today.length),
    newTradeUserPer: percent(today.length - old, today.length),
    todayTradeUserNum: today.length,
    todayTradeUserNumPer: percent(today.length, all),
    highConsumptionUserNum: high.num,
    highConsumptionUserNumPer: percent(high.num, today.length),
    highConsumptionUserAmount: high.amount,
    highConsumptionUserAmountPer: percent(high.amount, sold),
    lowConsumptionUserNum: low.num,
    lowConsumptionUserNumPer: percent(low.num, today.length),
    lowConsumptionUserAmount: low.amount,
    lowConsumptionUserAmountPer: percent(low.amount, sold),
    repurchaseExceptionUserNum: absent(repurchaseCycleDays),
    tradingRateDecliningUserNum: rarer,
    nearlyThirtyDaysNotOrderUserNum: absent(30),
    nearlySixtyDaysNotOrderUserNum: absent(60),
    growingCustomersNum: growing,
    growingCustomersNumPer: percent(growing, all),
    decliningCustomersNum: lost,
    decliningCustomersNumPer: percent(lost, all),
    loyalCustomersDays,
    loyalCustomersTranNum,
    nearlyNinetyDaysOrderUserNum: loyal.length,
    nearlyNinetyDaysOrderUserNumPer: percent(loyal.length, all),
    nearlyNinetyDaysOrderUserAmount: total(loyal),
    nearlyNinetyDaysOrderUserAmountPer: percent(total(loyal), total(recent)),
  }
}

/** What salesmen sold this month, and how many customers bought for the first time. */
function salesmen({ keyWord = '', isQueryAll, ...page }: Params, model: Model) {
  const known = new Set(customersOf(model, { endTime: thisMonth().startTime }).map(({ key }) => key))
  const entries = choose(sales(model), thisMonth(), model)
  const won = rank(
    entries.filter(({ document }) => !known.has(document.customerId)),
    ({ document }) => document.salesmanId,
  )
  const list = rank(entries, ({ document }) => document.salesmanId)
    .map(({ key, amount }) => ({
      saleManName: model.staff.find(({ id }) => id === key)!.name,
      newUserNum: won.find((one) => one.key === key)?.customers ?? 0,
      amount,
    }))
    .filter(({ saleManName }) => saleManName.includes(keyWord))
  return isQueryAll ? pageOf(list, page) : list.slice(0, 5)
}

function ranking(params: Params, model: Model) {
  const purchases = bought(model).filter(({ time }) => time > thisMonth().startTime)
  return {
    list: salesmen(params, model),
    orderNum: purchases.length,
    supplierNum: new Set(purchases.map(({ supplierId }) => supplierId)).size,
    totalAmount: totalsOf(choose(purchases, {}, model)).amount,
  }
}

function arrears({ orders }: Model) {
  const unpaid = orders.filter((order) => dueOf(order) > 0)
  return {
    orderNum: unpaid.length,
    people: new Set(unpaid.map(({ customerId }) => customerId)).size,
    total: cents(unpaid.reduce((sum, order) => sum + dueOf(order), 0)),
  }
}

export const analysis: Answers = {
  getTodaySalesInfoDock: todaySales,
  getTodaySalesInfoAlone: todaySales,
  getCustomerAnalysisInfoDock: customers,
  getHomeAnalysisInfoAlone: customers,
  getSalemanRankingAndProcurementInfo: ranking,
  getSalespersonRankingProcurement: ranking,
  getArrearsTotalDataInfoDock(_, model) {
    const { orderNum, people, total } = arrears(model)
    return { orderNum, custNoNum: people, arrearsTotalAmount: total }
  },
  getArrearsAmountInfo(_, model) {
    const { orderNum, people, total } = arrears(model)
    return { orderNum, userNum: people, totalArrears: total }
  },

  getCollectionDetailsInfoAlone(_, { orders }) {
    const today = orders.flatMap(({ payments }) => payments).filter(({ time }) => time > stamp().slice(0, 10))
    const paidBy = (isWay: (payWay: number) => boolean) =>
      cents(today.reduce((sum, { payWay, amount }) => sum + (isWay(payWay) ? amount : 0), 0))
    return {
      weChatCollection: paidBy((way) => way === 1),
      alipayCollection: paidBy((way) => way === 2),
      cashCollection: paidBy((way) => way === 4),
      otherCollection: paidBy((way) => way === 3 || way > 4),
    }
  },
  getMobileAdminAnalysisHomePageDistributionStatisticsAlone(_, model) {
    const { amount, documents, profit } = totalsOf(choose(deliveries(model), thisMonth(), model))
    const refundAmount = totalsOf(choose(returns(model), thisMonth(), model)).amount
    return { outTotalAmount: amount, outTotalNum: documents, refundAmount, grossProfit: profit }
  },
  getMobileAdminAnalysisHomePagePurchaseAndSalesStatisticsAlone(_, model) {
    const amountOf = (documents: ReturnType<typeof bought>) => totalsOf(choose(documents, thisMonth(), model)).amount
    const purchaseAmount = amountOf(bought(model))
    const purchaseRefundAmount = amountOf(sentBack(model))
    return {
      purchaseAmount,
      unpaidAmount: amountOf(bought(model).filter(({ status }) => status !== 4)),
      purchaseRefundAmount,
      purchaseRefundMargin: percent(purchaseRefundAmount, purchaseAmount),
    }
  },
}
