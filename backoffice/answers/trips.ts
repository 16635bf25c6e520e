/** Delivery history: trips, daily figures of the drivers, and their tracks. */
import { getDistance, readPoint } from '../../src/utils/distance.ts'
import { amountOf, countPieces } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { formatTime } from '../model/time.ts'
import type { Waybill } from '../model/waybills.ts'
import type { Model } from '../model.ts'
import { type Answers, findById, matchesId, type Params, pageOf } from '../reply.ts'
import { isWithin } from './deliveries.ts'

function groupBy<Row>(rows: Row[], nameOf: (row: Row) => string) {
  const groups = new Map<string, Row[]>()
  for (const row of rows) groups.set(nameOf(row), [...(groups.get(nameOf(row)) ?? []), row])
  return [...groups].reverse()
}

/** Customer, amount and quantity of a waybill. */
function deliveryOf({ sortId }: Waybill, { pickingOrders, orders, customers }: Model) {
  const { orderId } = findById(pickingOrders, sortId)
  const { customerId, lines } = findById(orders, orderId)
  const delivered = lines.map((line) => ({ ...line, num: line.outNum }))
  return {
    customer: findById(customers, customerId),
    amount: amountOf({ lines: delivered }),
    goodsNum: countPieces(delivered),
  }
}
const sum = (numbers: number[]) => cents(numbers.reduce((total, number) => total + number, 0))

const dayOf = (time = '') => time.slice(0, 10)
const tripOf = ({ driverId, trainNumber, departed }: Waybill) => [driverId, trainNumber, dayOf(departed)].join('_')

function describeTrip(waybills: Waybill[], model: Model) {
  const [{ driverId, trainNumber, departed, carId }] = waybills
  const deliveries = waybills.map((waybill) => ({ ...waybill, ...deliveryOf(waybill, model) }))
  return {
    driverId,
    trainNumber,
    dateDay: dayOf(departed),
    driverName: model.drivers.find(({ sysUserId }) => sysUserId === driverId)!.name,
    carNumber: model.cars.find(({ id }) => id === carId)!.carNumber,
    gmtCreate: departed!.slice(0, 16),
    orderNum: waybills.length,
    totalAmount: sum(deliveries.map(({ amount }) => amount)),
    allGoodsNum: sum(deliveries.map(({ goodsNum }) => goodsNum)),
    list: deliveries.map(({ sheetNo, customer, amount: totalAmount, signed: signForTime = '', goodsNum }) => ({
      sheetNo,
      userName: customer.businessName,
      totalAmount,
      signForTime,
      allGoodsNum: goodsNum,
    })),
  }
}

interface Stop {
  kind: 'visit' | 'position' | 'stay' | 'offline'
  from: string
  until: string
  position: string
  address: string
  userName?: string
}

/** The track of a driver: signed deliveries and reported positions, in order of time. */
function stopsOf({ sysUserId, ...params }: Params, model: Model): Stop[] {
  const signed = model.waybills.filter(
    (waybill) => matchesId(waybill.driverId, sysUserId) && waybill.signed && isWithin(waybill.signed, params),
  )
  const reported = model.reports.filter(
    (report) => matchesId(report.driverId, sysUserId) && isWithin(report.time, params),
  )
  const stops = [
    ...signed.map((waybill): Stop => {
      const { businessName, positioningAddress, positioningLongitudeAndLatitude } = deliveryOf(waybill, model).customer
      const [from, until] = [waybill.signed!, waybill.signed!]
      const location = { position: positioningLongitudeAndLatitude, address: positioningAddress }
      return { kind: 'visit', from, until, ...location, userName: businessName }
    }),
    ...reported.map(
      ({ time, position, address }): Stop => ({
        kind: 'position',
        from: time,
        until: time,
        position,
        address,
      }),
    ),
  ].sort((a, b) => (a.from < b.from ? -1 : 1))
  // A gap of at least 10 minutes before the next stop counts as a stay, from one hour on as offline.
  return stops.map((stop, index) => {
    const { from: until } = stops[index + 1] ?? stop
    const minutes = (Date.parse(until) - Date.parse(stop.from)) / 60000
    if (stop.kind === 'visit' || minutes < 10 || dayOf(until) !== dayOf(stop.from)) return stop
    return { ...stop, kind: minutes < 60 ? 'stay' : 'offline', until }
  })
}

/** Distance and duration of the deliveries of one day, from the first to the last customer. */
function driveOf(waybills: Waybill[], model: Model) {
  const sorted = [...waybills].sort((a, b) => (a.signed! < b.signed! ? -1 : 1))
  const positions = sorted
    .map((waybill) => readPoint(deliveryOf(waybill, model).customer.positioningLongitudeAndLatitude))
    .filter(({ latitude }) => latitude)
  return {
    kilometres: sum(positions.slice(1).map((position, index) => getDistance(positions[index], position) / 1000)),
    minutes: (Date.parse(sorted.at(-1)!.signed!) - Date.parse(sorted[0].signed!)) / 60000,
  }
}

/** Figures for the given waybills, of one driver or one day. */
function figures(waybills: Waybill[], model: Model) {
  const deliveries = waybills.map((waybill) => deliveryOf(waybill, model))
  const times = waybills.map(({ signed }) => signed!).sort()
  const drives = groupBy(waybills, ({ signed }) => dayOf(signed)).map(([, day]) => driveOf(day, model))
  const minutes = sum(drives.map((drive) => drive.minutes))
  const cars = model.cars.filter(({ id }) => waybills.some(({ carId }) => carId === id))
  const driver = model.drivers.find(({ sysUserId }) => sysUserId === waybills[0].driverId)!
  return {
    id: driver.id,
    name: driver.name,
    carNumber: cars.map(({ carNumber }) => carNumber).join('、'),
    gmtCreate: dayOf(times[0]),
    distanceTotal: sum(drives.map(({ kilometres }) => kilometres)),
    orderNum: waybills.length,
    outAmount: sum(deliveries.map(({ amount }) => amount)),
    userNum: new Set(deliveries.map(({ customer }) => customer)).size,
    goodsNum: sum(deliveries.map(({ goodsNum }) => goodsNum)),
    minDate: times[0].slice(5, 16),
    maxDate: times.at(-1)!.slice(5, 16),
    spendTimeStr: `${Math.floor(minutes / 60)}小时${Math.floor(minutes % 60)}分钟`,
  }
}

/** One row per group of waybills with the same `nameOf`. */
function figuresBy(nameOf: (waybill: Waybill) => string, params: Params, model: Model) {
  const signed = model.waybills.filter(
    (waybill) => waybill.signed && isWithin(waybill.signed, params) && matchesId(waybill.driverId, params.sysUserId),
  )
  const groups = pageOf(groupBy(signed, nameOf), params)
  return { zqDriverInfoAloneList: groups.map(([, waybills]) => figures(waybills, model)) }
}

const clock = (time: string) => time.slice(11, 16)
const codes = { visit: 1, position: 2, stay: 3, offline: 4 }

export const trips: Answers = {
  getDispatchCarDetailsStatistics(params, model) {
    const { keyWord = '', driverId, carId, detailParam } = params
    const matches = model.waybills.filter(
      (waybill) =>
        waybill.departed &&
        isWithin(waybill.departed, params) &&
        matchesId(tripOf(waybill), detailParam) &&
        waybill.sheetNo.includes(keyWord) &&
        matchesId(waybill.driverId, driverId) &&
        matchesId(waybill.carId, carId),
    )
    return { list: pageOf(groupBy(matches, tripOf), params).map(([, waybills]) => describeTrip(waybills, model)) }
  },
  getDriverDistributionList: (params, model) => figuresBy(({ driverId }) => String(driverId), params, model),
  getHistoricalTrackInfoList: (params, model) => figuresBy(({ signed }) => dayOf(signed), params, model),

  getRouteTrackRecord: (params, model) =>
    stopsOf(params, model).map(({ kind, position, address }) => ({
      routeTrackType: codes[kind],
      positioningLongitudeAndLatitude: position,
      positioningAddress: address,
    })),
  getRouteTrackRecordDetail(params, model) {
    const stops = stopsOf(params, model)
    if (!stops.length) return { routeTrackRecordStr: '当日没有上报位置', list: null }
    const between = stops.map(({ kind, from, until, address, userName }) => {
      const minutes = (Date.parse(until) - Date.parse(from)) / 60000
      return {
        routeTrackType: codes[kind] + 2,
        dateStr: clock(from),
        dateIntervalStr: from === until ? clock(from) : `${clock(from)}~${clock(until)}`,
        userName,
        detail: address,
        hour: Math.floor(minutes / 60),
        minute: Math.floor(minutes % 60),
      }
    })
    const end = stops.at(-1)!.until
    const isOver = dayOf(end) < dayOf(formatTime())
    return {
      routeTrackRecordStr: `拜访客户${stops.filter(({ kind }) => kind === 'visit').length}位`,
      list: [
        { routeTrackType: 1, dateStr: clock(stops[0].from) },
        ...between,
        ...(isOver ? [{ routeTrackType: 2, dateStr: clock(end) }] : []),
      ],
    }
  },
}
