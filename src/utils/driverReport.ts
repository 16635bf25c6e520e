/** Reports where a driver with deliveries is, as long as the app runs. */
import { showToast } from 'vant'
import { endJourney, startJourney } from '@/platform/journey'
import { addressOf } from '@/platform/map'
import type { Point } from '@/platform/position'
import { listen } from '@/shell/events'
import { getCompanyConfiguration, store } from '@/store/store'
import { userInfo } from '@/store/user'
import { ask, askList, Refusal, tell } from './ask'
import { getDistance, readPoint } from './distance'
import { getDay, lastDays, throttle, wholeDays } from './util'

interface RouteCustomer {
  id: number
  positioningLongitudeAndLatitude: string
}

/** Minutes between two reports; 0 until the company has told, and when it wants none. */
let pullPositioningInterval = 0
/** Those on the driver's routes whose place is known. */
let customers: RouteCustomer[] | undefined
/** When the next report is due, and the day on which the reports began. */
let due = Number.POSITIVE_INFINITY
let day = ''

const today = () => wholeDays(lastDays(0))
const identity = () => ({ companyId: userInfo().companyId, sysUserId: userInfo().id })
const showProblem = (error: Error) => void showToast({ message: error.message, duration: 5000 })

async function askInterval() {
  const { id } = userInfo()
  const known = getCompanyConfiguration().catch((error) => {
    tell(error)
    return store.companyConfig
  })
  const minutes = Number((await known).pullPositioningInterval) || 0
  pullPositioningInterval = id === userInfo().id ? Math.max(minutes, 0) : 0 // he may have signed out meanwhile
  return pullPositioningInterval
}

async function getRoutePlanningReceptionUserInfo() {
  const found = await askList<RouteCustomer>('getRoutePlanningReceptionUserInfo', identity())
  customers = found.filter((one) => one.positioningLongitudeAndLatitude)
}

/** The first report comes after a whole interval. */
function addRouteTrackRecord() {
  due = Date.now() + pullPositioningInterval * 60000
  day = getDay(0)
  customers = undefined
  return getRoutePlanningReceptionUserInfo()
}

const follow = () => void startJourney({ pass, fail: showProblem })

function closeInterVal() {
  endJourney()
  due = Number.POSITIVE_INFINITY
}

async function pass(locate: () => Promise<Point>) {
  if (Date.now() < due) return
  due = Date.now() + pullPositioningInterval * 60000
  if (getDay(0) !== day) closeInterVal() // nobody is followed through the night: this is the last one
  const point = await locate().catch(showProblem)
  if (point) await report(point)
}

async function report(point: Point) {
  if (!customers) await getRoutePlanningReceptionUserInfo().catch(() => {})
  const distanceTo = (one: RouteCustomer) => getDistance(point, readPoint(one.positioningLongitudeAndLatitude))
  const [nearest] = (customers ?? []).sort((one, other) => distanceTo(one) - distanceTo(other))
  if (!userInfo().companyId || !nearest) return
  const params = {
    ...identity(),
    userId: nearest.id,
    positioningLongitudeAndLatitude: `${point.longitude},${point.latitude}`,
    positioningAddress: (await addressOf(point)).text,
    ...today(),
  }
  const next = due
  const status = await ask('addRouteTrackRecord', params, { errAlert: false }).then(
    () => 200,
    (error) => error instanceof Refusal && error.status,
  )
  const isLast = status === 300 || (status === 200 && new Date().getHours() === 0)
  if (isLast && next === due) closeInterVal() // or else he has left again meanwhile
}

async function checkWaybillInfoAloneDelivery() {
  const { id } = userInfo()
  const delivers = await ask('checkWaybillInfoAloneDelivery', { ...identity(), ...today() }, { errAlert: false }).catch(
    () => false,
  )
  if (delivers !== true || id !== userInfo().id) return
  follow()
  await addRouteTrackRecord()
}

/** Follows the user if the service says that he delivers today. */
export async function reportDeliveries() {
  if (await askInterval()) await checkWaybillInfoAloneDelivery()
}

/**
 * He has just left. Phones let a journey begin only while the app is in front: a company that is known to want reports need not
 * answer first.
 */
export async function reportDeparture() {
  const isWanted = pullPositioningInterval > 0
  if (isWanted) follow()
  if (!(await askInterval())) return closeInterVal()
  if (!isWanted) follow()
  await addRouteTrackRecord()
}

export function reportDrivers() {
  const begin = throttle(() => {
    if (!pullPositioningInterval && userInfo().companyId) void reportDeliveries()
  })
  listen('startAddRouteRecord', begin)
  begin() // the phone may have reloaded the app on any screen, and the home tab comes up much later
  listen('signedOut', () => {
    closeInterVal()
    pullPositioningInterval = 0
    store.companyConfig = {} // whoever signs in next may work for another company
    store.typedPicks.clear()
  })
}
