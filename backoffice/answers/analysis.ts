import { dueOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { daysAgo, formatTime, startOfDay } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, findById, type Params, pageOf } from '../reply.ts'
import {
  customerTotals,
  dayFigures,
  deliveries,
  inactiveCustomers,
  percent,
  rank,
  returns,
  sales,
  selectEntries,
  totalsOf,
  validPurchaseReturns,
  validPurchases,
} from '../reports.ts'

const change = (now: number, before: number) => percent(now - before, before)
const thisMonth = () => ({ startTime: formatTime().slice(0, 7) })

function todaySales(_: Params, model: Model) {
  const today = dayFigures(model, formatTime().slice(0, 10))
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
  const today = customerTotals(model, { startTime: formatTime().slice(0, 10) })
  const before = new Set(customerTotals(model, { endTime: startOfDay(newCustomersDays) }).map(({ key }) => key))
  const old = today.filter(({ key }) => before.has(key)).length
  const [high, low] = [true, false].map((isHigh) => {
    const group = today.filter(({ amount }) => amount >= highConsumptionAmount === isHigh)
    return { num: group.length, amount: cents(group.reduce((sum, { amount }) => sum + amount, 0)) }
  })
  const sold = high.amount + low.amount

  const countInactive = (days: number) => inactiveCustomers(days, model).length
  const last30Days = new Map(customerTotals(model, { startTime: startOfDay(30) }).map((row) => [row.key, row]))
  const previous30Days = customerTotals(model, { startTime: startOfDay(60), endTime: startOfDay(30) })
  const declining = previous30Days.filter(({ key, amount }) => (last30Days.get(key)?.amount ?? 0) < amount).length
  const growing = previous30Days.filter(({ key, amount }) => (last30Days.get(key)?.amount ?? 0) > amount).length
  const orderingLess = previous30Days.filter(
    ({ key, documents }) => (last30Days.get(key)?.documents ?? 0) < documents,
  ).length

  const recent = customerTotals(model, { startTime: startOfDay(loyalCustomersDays) })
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
    repurchaseExceptionUserNum: countInactive(repurchaseCycleDays),
    tradingRateDecliningUserNum: orderingLess,
    nearlyThirtyDaysNotOrderUserNum: countInactive(30),
    nearlySixtyDaysNotOrderUserNum: countInactive(60),
    growingCustomersNum: growing,
    growingCustomersNumPer: percent(growing, all),
    decliningCustomersNum: declining,
    decliningCustomersNumPer: percent(declining, all),
    loyalCustomersDays,
    loyalCustomersTranNum,
    nearlyNinetyDaysOrderUserNum: loyal.length,
    nearlyNinetyDaysOrderUserNumPer: percent(loyal.length, all),
    nearlyNinetyDaysOrderUserAmount: total(loyal),
    nearlyNinetyDaysOrderUserAmountPer: percent(total(loyal), total(recent)),
  }
}

/** Sales and number of new customers of each salesman this month. */
function salesmen({ keyWord = '', isQueryAll, ...page }: Params, model: Model) {
  const earlierBuyers = new Set(customerTotals(model, { endTime: thisMonth().startTime }).map(({ key }) => key))
  const entries = selectEntries(sales(model), thisMonth(), model)
  const newBuyers = rank(
    entries.filter(({ document }) => !earlierBuyers.has(document.customerId)),
    ({ document }) => document.salesmanId,
  )
  const list = rank(entries, ({ document }) => document.salesmanId)
    .map(({ key, amount }) => ({
      saleManName: findById(model.staff, key).name,
      newUserNum: newBuyers.find((row) => row.key === key)?.customers ?? 0,
      amount,
    }))
    .filter(({ saleManName }) => saleManName.includes(keyWord))
  return isQueryAll ? pageOf(list, page) : list.slice(0, 5)
}

function ranking(params: Params, model: Model) {
  const purchases = validPurchases(model).filter(({ time }) => time > thisMonth().startTime)
  return {
    list: salesmen(params, model),
    orderNum: purchases.length,
    supplierNum: new Set(purchases.map(({ supplierId }) => supplierId)).size,
    totalAmount: totalsOf(selectEntries(purchases, {}, model)).amount,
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
    const today = orders.flatMap(({ payments }) => payments).filter(({ time }) => time > formatTime().slice(0, 10))
    const paidBy = (isIncluded: (payWay: number) => boolean) =>
      cents(today.reduce((sum, { payWay, amount }) => sum + (isIncluded(payWay) ? amount : 0), 0))
    return {
      weChatCollection: paidBy((payWay) => payWay === 1),
      alipayCollection: paidBy((payWay) => payWay === 2),
      cashCollection: paidBy((payWay) => payWay === 5),
      otherCollection: paidBy((payWay) => payWay === 3 || payWay === 4 || payWay > 5),
    }
  },
  getMobileAdminAnalysisHomePageDistributionStatisticsAlone(_, model) {
    const { amount, documents, profit } = totalsOf(selectEntries(deliveries(model), thisMonth(), model))
    const refundAmount = totalsOf(selectEntries(returns(model), thisMonth(), model)).amount
    return { outTotalAmount: amount, outTotalNum: documents, refundAmount, grossProfit: profit }
  },
  getMobileAdminAnalysisHomePagePurchaseAndSalesStatisticsAlone(_, model) {
    const amountOf = (documents: ReturnType<typeof validPurchases>) =>
      totalsOf(selectEntries(documents, thisMonth(), model)).amount
    const purchaseAmount = amountOf(validPurchases(model))
    const purchaseRefundAmount = amountOf(validPurchaseReturns(model))
    return {
      purchaseAmount,
      unpaidAmount: amountOf(validPurchases(model).filter(({ isPaid }) => !isPaid)),
      purchaseRefundAmount,
      purchaseRefundMargin: percent(purchaseRefundAmount, purchaseAmount),
    }
  },
}
