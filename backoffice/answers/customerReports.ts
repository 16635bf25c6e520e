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

function home(model: Model) {
  const repeated = repeaters({}, model)
  const { active, fresh, ...changes } = buyersWithChange({}, model)
  const shareOf = (isNew: boolean, all: number) => percent(repeated.filter((one) => one.isNew === isNew).length, all)
  return {
    ...changes,
    shared: {
      newUserSum: fresh,
      activeUserSum: active,
      allUserSum: model.customers.length,
      lastActiveUserSumByRepurchaseDays: lostFor(model.settings.repurchaseCycleDays, model).length,
      list: spenders({ startTime: daysAgo(30) }, model).slice(0, 5),
    },
    lost90: lostFor(90, model).length,
    lost180: lostFor(180, model).length,
    oldRate: shareOf(false, active - fresh),
    newRate: shareOf(true, fresh),
  }
}

/** Day by day, in the order of the date (1), of new customers (2) or of active ones (3). */
function situation(params: Params, model: Model) {
  const days = daysBetween(params.startTime, params.endTime).map((date) => {
    const { active, fresh } = buyersIn(date, `${date} 9`, model)
    return { date, newUserSum: fresh, activeUserSum: active }
  })
  const field = { 1: 'date', 2: 'newUserSum', 3: 'activeUserSum' }[Number(params.sortByType)] as 'newUserSum'
  const direction = params.sortType === '1' ? 1 : -1
  const sorted = [...days].sort((one, other) => (one[field] > other[field] ? direction : -direction))
  return {
    ...buyersWithChange(params, model),
    dateList: days.map(({ date }) => date.slice(5)),
    newList: days.map(({ newUserSum }) => newUserSum),
    activeList: days.map(({ activeUserSum }) => activeUserSum),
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
  getUserHomeReportInfoDock(_, model) {
    const { shared, freshChange, activeChange, lost90, lost180, oldRate, newRate } = home(model)
    return {
      ...shared,
      newUpdatePercentage: freshChange,
      activeUpdatePercentage: activeChange,
      lastActiveUserSumBy90Days: lost90,
      lastActiveUserSumBy180Days: lost180,
      oldCusUpdatePercentage: oldRate,
      newCusUpdatePercentage: newRate,
    }
  },
  getUserHomeReportInfoAlone(_, model) {
    const { shared, freshChange, activeChange, lost90, lost180, oldRate, newRate } = home(model)
    return {
      ...shared,
      addUserGrowthRate: freshChange,
      activeUserGrowthRate: activeChange,
      lastActiveUserSum90Days: lost90,
      lastActiveUserSum180Days: lost180,
      oldUserGrowthRate: oldRate,
      newUserGrowthRate: newRate,
    }
  },
  getUserReportInfoDock(params, model) {
    const { fresh, active, freshChange, activeChange, ...rest } = situation(params, model)
    return {
      ...rest,
      newUserSum: fresh,
      activeUserSum: active,
      newUpdatePercentage: freshChange,
      activeUpdatePercentage: activeChange,
    }
  },
  getUserReportInfoAlone(params, model) {
    const { fresh, active, freshChange, activeChange, newList, activeList, ...rest } = situation(params, model)
    return {
      ...rest,
      newUserNum: fresh,
      activeUserNum: active,
      addUserGrowthRate: freshChange,
      activeUserGrowthRate: activeChange,
      addUserList: newList,
      activeUserList: activeList,
    }
  },
  getUserWarningReportInfoDock: warnings('lastActiveUserSumBy90Days', 'userLevel'),
  getUserWarningInfoAlone: warnings('lastActiveUserSum90Days', 'levelName'),
  getUserRepurchaseReportInfoDock: repurchases,
  getRepurchaseSituationAlone: repurchases,
  getUserConsumptionRankingReportInfoDock: ranking,
  getUserConsumptionRanking: ranking,
}
