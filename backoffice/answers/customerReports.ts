import { words } from '../model/random.ts'
import { daysAgo, daysSince, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'
import { customersOf, lostFor, percent, sales } from '../reports.ts'
import { daysBetween } from './trends.ts'

const change = (now: number, before: number) => percent(now - before, before)

/** Who bought before a time. Whoever didn't is new then. */
const knownAt = (time: string, model: Model) =>
  new Set(
    sales(model)
      .filter((order) => order.time < time)
      .map(({ customerId }) => customerId),
  )

/** How many customers bought, and how many of them for the first time. */
function buyersIn(startTime: string, endTime: string, model: Model) {
  const known = knownAt(startTime, model)
  const buyers = customersOf(model, { startTime, endTime })
  return { active: buyers.length, fresh: buyers.filter(({ key }) => !known.has(key)).length }
}

/** The same, and by how many percent that is more than in as many days before. */
function buyersWithChange({ startTime = daysAgo(30), endTime = stamp() }: Params, model: Model) {
  const days = daysSince(startTime) - daysSince(endTime) + 1
  const now = buyersIn(startTime, endTime, model)
  const before = buyersIn(daysAgo(daysSince(startTime) + days), startTime, model)
  return { ...now, freshChange: change(now.fresh, before.fresh), activeChange: change(now.active, before.active) }
}

/** Who bought at least twice in a time, and whether that time saw him for the first time. */
function repeaters({ startTime = daysAgo(30), endTime = stamp() }: Params, model: Model) {
  const known = knownAt(startTime, model)
  return customersOf(model, { startTime, endTime })
    .filter(({ documents }) => documents >= 2)
    .map((one) => ({ ...one, isNew: !known.has(one.key), customer: model.customers.find(({ id }) => id === one.key)! }))
}

/** Customers by what they bought: in the order of the quantity, the least (1) or the most (2) first, or else of the amount. */
function spenders(params: Params, model: Model) {
  const { keyWord = '', startTime, endTime, sortType } = params
  const regionId = params.regionId ?? model.regions.find(({ regionNo }) => regionNo === params.supRegionNo)?.id
  const levelId = params.levelId ?? params.custLevel
  const found = customersOf(model, { startTime, endTime })
    .map((one) => ({ ...one, customer: model.customers.find(({ id }) => id === one.key)! }))
    .filter(
      ({ customer }) =>
        customer.businessName.includes(keyWord) &&
        (!regionId || customer.regionId === Number(regionId)) &&
        (!levelId || customer.levelId === Number(levelId)),
    )
  if (sortType) found.sort((one, other) => (sortType === '1' ? 1 : -1) * (one.num - other.num))
  return found.map(({ customer, documents, amount }) => ({
    userName: customer.businessName,
    orderSum: documents,
    totalAmount: amount,
  }))
}

/** What the four reports on customers begin with, of the last 30 days. Each kind of company has names of its own for some of it. */
const home =
  (names: string[]): Answer =>
  (_, model) => {
    const repeated = repeaters({}, model)
    const again = (isNew: boolean) => repeated.filter((one) => one.isNew === isNew).length
    const { active, fresh, freshChange, activeChange } = buyersWithChange({}, model)
    const lost = (days: number) => lostFor(days, model).length
    const own = [
      freshChange,
      activeChange,
      lost(90),
      lost(180),
      percent(again(false), active - fresh),
      percent(again(true), fresh),
    ]
    return {
      newUserSum: fresh,
      activeUserSum: active,
      allUserSum: model.customers.length,
      lastActiveUserSumByRepurchaseDays: lost(model.settings.repurchaseCycleDays),
      list: spenders({ startTime: daysAgo(30) }, model).slice(0, 5),
      ...Object.fromEntries(own.map((figure, index) => [names[index], figure])),
    }
  }

/** Day by day, in the order of the date (1), of new customers (2) or of active ones (3). */
const situation =
  (names: string[]): Answer =>
  (params, model) => {
    const days = daysBetween(params.startTime, params.endTime).map((date) => {
      const { active, fresh } = buyersIn(date, `${date} 9`, model)
      return { date, newUserSum: fresh, activeUserSum: active }
    })
    const field = { 1: 'date', 2: 'newUserSum', 3: 'activeUserSum' }[Number(params.sortByType)] as 'newUserSum'
    const direction = params.sortType === '1' ? 1 : -1
    const sorted = [...days].sort((one, other) => (one[field] > other[field] ? direction : -direction))
    const { active, fresh, freshChange, activeChange } = buyersWithChange(params, model)
    const curves = [days.map(({ newUserSum }) => newUserSum), days.map(({ activeUserSum }) => activeUserSum)]
    const own = [fresh, active, freshChange, activeChange, ...curves]
    return {
      ...Object.fromEntries(own.map((figure, index) => [names[index], figure])),
      dateList: days.map(({ date }) => date.slice(5)),
      list: pageOf(sorted, params),
    }
  }

/** Customers who are off their cycle (1), or have bought nothing for 90 days (2) or half a year (3). */
const warnings =
  (name90: string, levelName: string): Answer =>
  (params, model) => {
    const [cycle, quarter, half] = [model.settings.repurchaseCycleDays, 90, 180].map((days) => lostFor(days, model))
    const rows = [cycle, quarter, half][Number(params.type) - 1].map(({ customer, lastTime, since }) => ({
      userName: customer.businessName,
      [levelName]: model.levels.find(({ id }) => id === customer.levelId)!.levelName,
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
  const found = repeaters(params, model).filter(({ customer }) => !type || customer.typeId === type.id)
  const newShare = percent(found.filter(({ isNew }) => isNew).length, found.length)
  const rows = found.filter(({ isNew }) => !params.cusType || isNew === (params.cusType === '1'))
  return {
    newDivide: newShare,
    oldDivide: found.length && 100 - newShare,
    list: pageOf(rows, params).map(({ customer, documents, amount }) => ({
      userName: customer.businessName,
      repurchaseSum: documents - 1,
      repurchaseTotalAmount: amount,
    })),
  }
}

const ranking: Answer = (params, model) => ({ list: pageOf(spenders(params, model), params) })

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
