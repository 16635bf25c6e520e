/** Reports where a driver with deliveries is, as long as the app runs. */
import { showToast } from 'vant'
import { addressOf } from '@/platform/map'
import { currentPoint, type Point } from '@/platform/position'
import { emit, listen } from '@/shell/events'
import { getCompanyConfiguration } from '@/store/store'
import { userInfo } from '@/store/user'
import { ask, askList, Refusal, tell } from './ask'
import { getDistance, readPoint } from './distance'
import { lastDays, throttle, wholeDays } from './util'

interface RouteCustomer {
  id: number
  positioningLongitudeAndLatitude: string
  distance: number
}

let pullPositioningInterval = 0
let customers: RouteCustomer[] = []
let locationTimer: ReturnType<typeof setInterval> | undefined

const today = () => wholeDays(lastDays(0))
const identity = () => ({ companyId: userInfo().companyId, sysUserId: userInfo().id })

const position = () =>
  currentPoint().catch((error) => {
    showToast({ message: error.message, duration: 5000 })
  })

const byDistance = (list: RouteCustomer[], from: Point) =>
  list
    .map((one) => ({ ...one, distance: getDistance(from, readPoint(one.positioningLongitudeAndLatitude)) }))
    .sort((one, other) => one.distance - other.distance)

function closeInterVal() {
  clearInterval(locationTimer)
  locationTimer = undefined
}

const askInterval = throttle(async () => begin((await getCompanyConfiguration()).pullPositioningInterval))

/** Without an interval, or with one of 0, nothing is reported. */
function begin(minutes?: number | string) {
  pullPositioningInterval = Math.max(Number(minutes) || 0, 0)
  if (pullPositioningInterval) checkWaybillInfoAloneDelivery().catch((error) => console.debug(error))
}

async function checkWaybillInfoAloneDelivery() {
  const hasDeliveries = await ask('checkWaybillInfoAloneDelivery', { ...identity(), ...today() }, { errAlert: false })
  const point = hasDeliveries === true && (await position())
  if (point) await getRoutePlanningReceptionUserInfo(point).catch(tell)
}

async function getRoutePlanningReceptionUserInfo(point: Point) {
  const found = await askList<RouteCustomer>('getRoutePlanningReceptionUserInfo', identity())
  const placed = found.filter((one) => one.positioningLongitudeAndLatitude)
  emit('customerListInfo', JSON.stringify(byDistance(placed, point)))
  emit('addItemLotion', true)
}

function addRouteTrackRecord() {
  closeInterVal()
  if (pullPositioningInterval) locationTimer = setInterval(report, pullPositioningInterval * 60000)
}

async function report() {
  const point = await position()
  if (!point || !locationTimer) return
  customers = byDistance(customers, point)
  if (!userInfo().companyId || !customers.length) return
  const params = {
    ...identity(),
    userId: customers[0].id,
    positioningLongitudeAndLatitude: `${point.longitude},${point.latitude}`,
    positioningAddress: (await addressOf(point)).text,
    ...today(),
  }
  try {
    await ask('addRouteTrackRecord', params, { errAlert: false })
    if (new Date().getHours() === 0) closeInterVal()
  } catch (error) {
    if (error instanceof Refusal && error.status === 300) closeInterVal()
  }
}

export function reportDrivers() {
  listen('startAddRouteRecord', () => {
    if (!pullPositioningInterval && userInfo().companyId) askInterval()?.catch(tell)
  })
  listen('pullPositioningInterval', begin)
  listen('customerListInfo', (text) => {
    customers = JSON.parse(text)
  })
  listen('addItemLotion', addRouteTrackRecord)
  listen('signedOut', () => {
    closeInterVal()
    pullPositioningInterval = 0
    customers = []
  })
}
