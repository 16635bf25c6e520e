import { cents, words } from '../model/random.ts'
import { daysSince, formatTime, startOfDay } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, findById, type Params, pageOf } from '../reply.ts'
import { customerTotals, inactiveCustomers, percent, sales } from '../reports.ts'
import { daysBetween } from './trends.ts'

const change = (now: number, before: number) => percent(now - before, before)

/** Ids of the customers who bought before `time`. */
const buyersBefore = (time: string, model: Model) =>
  new Set(
    sales(model)
      .filter((order) => order.time < time)
      .map(({ customerId }) => customerId),
  )

/** Number of customers who bought in a period, and how many of them were new. */
function buyersIn(startTime: string, endTime: string, model: Model) {
  const earlierBuyers = buyersBefore(startTime, model)
  const buyers = customerTotals(model, { startTime, endTime })
  return { active: buyers.length, newCount: buyers.filter(({ key }) => !earlierBuyers.has(key)).length }
}

/** Adds the change in percent compared with a period of the same length before. */
function buyersWithChange({ startTime = startOfDay(30), endTime = formatTime() }: Params, model: Model) {
  const days = daysBetween(startTime, endTime).length
  const now = buyersIn(startTime, endTime, model)
  const before = buyersIn(startOfDay(daysSince(startTime) + days), startTime, model)
  return { ...now, newChange: change(now.newCount, before.newCount), activeChange: change(now.active, before.active) }
}

/** Customers with at least two orders in a period. `isNew`: they had bought nothing before it. */
function repeaters({ startTime = startOfDay(30), endTime = formatTime() }: Params, model: Model) {
  const earlierBuyers = buyersBefore(startTime, model)
  return customerTotals(model, { startTime, endTime })
    .filter(({ documents }) => documents >= 2)
    .map((row) => ({
      ...row,
      isNew: !earlierBuyers.has(row.key),
      customer: findById(model.customers, row.key),
    }))
}

/** Customers by sales, highest amount first. `sortType` 1 sorts by lowest, 2 by highest quantity instead. */
function topCustomers(params: Params, model: Model) {
  const { keyWord = '', startTime, endTime, sortType } = params
  const regionId = params.regionId ?? model.regions.find(({ regionNo }) => regionNo === params.supRegionNo)?.id
  const levelId = params.levelId ?? params.custLevel
  const matches = customerTotals(model, { startTime, endTime })
    .map((row) => ({ ...row, customer: findById(model.customers, row.key) }))
    .filter(
      ({ customer }) =>
        customer.businessName.includes(keyWord) &&
        (!regionId || customer.regionId === Number(regionId)) &&
        (!levelId || customer.levelId === Number(levelId)),
    )
  if (sortType) matches.sort((a, b) => (sortType === '1' ? 1 : -1) * (a.num - b.num))
  return matches.map(({ customer, documents, amount }) => ({
    userName: customer.businessName,
    orderSum: documents,
    totalAmount: amount,
  }))
}

/** Overview of the last 30 days. `names` contains the six field names that differ between the two kinds of company. */
const home =
  (names: string[]): Answer =>
  (_, model) => {
    const repeated = repeaters({}, model)
    const countRepeaters = (isNew: boolean) => repeated.filter((row) => row.isNew === isNew).length
    const { active, newCount, newChange, activeChange } = buyersWithChange({}, model)
    const countInactive = (days: number) => inactiveCustomers(days, model).length
    const figures = [
      newChange,
      activeChange,
      countInactive(90),
      countInactive(180),
      percent(countRepeaters(false), active - newCount),
      percent(countRepeaters(true), newCount),
    ]
    return {
      newUserSum: newCount,
      activeUserSum: active,
      allUserSum: model.customers.length,
      lastActiveUserSumByRepurchaseDays: countInactive(model.settings.repurchaseCycleDays),
      list: topCustomers({ startTime: startOfDay(30) }, model).slice(0, 5),
      ...Object.fromEntries(figures.map((figure, index) => [names[index], figure])),
    }
  }

/** New and active customers day by day. `sortByType`: 1 date, 2 new customers, 3 active customers. */
const situation =
  (names: string[]): Answer =>
  (params, model) => {
    const days = daysBetween(params.startTime, params.endTime).map((date) => {
      const { active, newCount } = buyersIn(date, `${date} 9`, model)
      return { date, newUserSum: newCount, activeUserSum: active }
    })
    const sortKey = (['date', 'newUserSum', 'activeUserSum'] as const)[Number(params.sortByType) - 1]
    const direction = params.sortType === '1' ? 1 : -1
    const sorted = [...days].sort((a, b) => (a[sortKey] > b[sortKey] ? direction : -direction))
    const { active, newCount, newChange, activeChange } = buyersWithChange(params, model)
    const curves = [days.map(({ newUserSum }) => newUserSum), days.map(({ activeUserSum }) => activeUserSum)]
    const figures = [newCount, active, newChange, activeChange, ...curves]
    return {
      ...Object.fromEntries(figures.map((figure, index) => [names[index], figure])),
      dateList: days.map(({ date }) => date.slice(5)),
      list: pageOf(sorted, params),
    }
  }

/** `type`: 1 customers who are late for their usual next order, 2 no order for 90 days, 3 for 180 days. */
const warnings =
  (name90: string, levelName: string): Answer =>
  (params, model) => {
    const [cycle, quarter, half] = [model.settings.repurchaseCycleDays, 90, 180].map((days) =>
      inactiveCustomers(days, model),
    )
    const rows = [cycle, quarter, half][Number(params.type) - 1].map(({ customer, lastTime, since }) => ({
      userName: customer.businessName,
      [levelName]: findById(model.levels, customer.levelId).levelName,
      lastOrderDate: lastTime?.slice(0, 10),
      lossDuration: daysSince(since),
    }))
    return {
      allUserSum: cycle.length,
      lastActiveUserSumByRepurchaseDays: cycle.length,
      [name90]: quarter.length,
      lastActiveUserSumBySixMonths: half.length,
      list: pageOf(rows, params),
    }
  }

const repurchases: Answer = (params, model) => {
  const type = model.customerTypes.find(({ supTypeNo }) => supTypeNo === params.supTypeNo)
  const matches = repeaters(params, model).filter(({ customer }) => !type || customer.typeId === type.id)
  const newShare = percent(matches.filter(({ isNew }) => isNew).length, matches.length)
  const rows = matches.filter(({ isNew }) => !params.cusType || isNew === (params.cusType === '1'))
  return {
    newDivide: newShare,
    oldDivide: matches.length && cents(100 - newShare),
    list: pageOf(rows, params).map(({ customer, documents, amount }) => ({
      userName: customer.businessName,
      repurchaseSum: documents - 1,
      repurchaseTotalAmount: amount,
    })),
  }
}

const ranking: Answer = (params, model) => ({ list: pageOf(topCustomers(params, model), params) })

export const customerReports: Answers = {
  getUserHomeReportInfoDock: home(
    words(
      'newUpdatePercentage activeUpdatePercentage lastActiveUserSumBy90Days lastActiveUserSumBy180Days oldCusUpdatePercentage newCusUpdatePercentage',
    ),
  ),
  getUserHomeReportInfoAlone: home(
    words(
      'addUserGrowthRate activeUserGrowthRate lastActiveUserSum90Days lastActiveUserSum180Days oldUserGrowthRate newUserGrowthRate',
    ),
  ),
  getUserReportInfoDock: situation(
    words('newUserSum activeUserSum newUpdatePercentage activeUpdatePercentage newList activeList'),
  ),
  getUserReportInfoAlone: situation(
    words('newUserNum activeUserNum addUserGrowthRate activeUserGrowthRate addUserList activeUserList'),
  ),
  getUserWarningReportInfoDock: warnings('lastActiveUserSumBy90Days', 'userLevel'),
  getUserWarningInfoAlone: warnings('lastActiveUserSum90Days', 'levelName'),
  getUserRepurchaseReportInfoDock: repurchases,
  getRepurchaseSituationAlone: repurchases,
  getUserConsumptionRankingReportInfoDock: ranking,
  getUserConsumptionRanking: ranking,
}
