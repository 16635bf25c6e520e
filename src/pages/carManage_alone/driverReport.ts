/** Reports the positions of drivers who have deliveries, while the app is running. */
import { showToast } from 'vant'
import { endJourney, startJourney } from '@/platform/journey'
import { addressOf } from '@/platform/map'
import type { Point } from '@/platform/position'
import { request, requestList, ServiceError, showError } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import { listen } from '@/shell/events'
import { top } from '@/shell/stack'
import { store } from '@/store/store'
import { userInfo, userParams } from '@/store/user'
import { getDay, lastDays, wholeDays } from '@/utils/dates'
import { getDistance, readPoint } from '@/utils/distance'
import { throttle } from '@/utils/timing'

interface RouteCustomer {
  id: number
  positioningLongitudeAndLatitude: string
}

/** Minutes between two reports. 0 if the company wants none, or its settings aren't loaded yet. */
let interval = 0
/** The customers on the driver's routes whose position is known. */
let customers: RouteCustomer[] | undefined
/** Time of the next report, and the day on which the reports started. */
let nextReport = Number.POSITIVE_INFINITY
let startDay = ''
/** Replaced when the user signs out. Responses that arrive later must not start the reports. */
let session = {}

const today = () => wholeDays(lastDays(0))
const showProblem = (error: Error) => void showToast({ message: error.message, duration: 5000 })

async function loadInterval() {
  const startSession = session
  const config = getCompanyConfiguration().catch((error) => {
    showError(error)
    return store.companyConfig
  })
  const minutes = Number((await config).pullPositioningInterval) || 0
  if (session !== startSession) return 0
  interval = Math.max(minutes, 0)
  return interval
}

async function loadCustomers() {
  const response = await requestList<RouteCustomer>('getRoutePlanningReceptionUserInfo', userParams())
  customers = response.filter((customer) => customer.positioningLongitudeAndLatitude)
}

/** The first report is due after a whole interval. */
function startReports() {
  nextReport = Date.now() + interval * 60000
  startDay = getDay(0)
  customers = undefined
  return loadCustomers()
}

const startTracking = () => void startJourney({ pass: reportIfDue, fail: showProblem })

function stopReports() {
  endJourney()
  nextReport = Number.POSITIVE_INFINITY
}

async function reportIfDue(locate: () => Promise<Point>) {
  if (Date.now() < nextReport) return
  nextReport = Date.now() + interval * 60000
  if (getDay(0) !== startDay) stopReports() // reports end with the day: this is the last one
  const point = await locate().catch(showProblem)
  if (point) await report(point)
}

async function report(point: Point) {
  if (!customers) await loadCustomers().catch(() => {})
  const distanceTo = (customer: RouteCustomer) =>
    getDistance(point, readPoint(customer.positioningLongitudeAndLatitude))
  const [nearest] = (customers ?? []).sort((a, b) => distanceTo(a) - distanceTo(b))
  if (!userInfo().companyId || !nearest) return
  const params = {
    ...userParams(),
    userId: nearest.id,
    positioningLongitudeAndLatitude: `${point.longitude},${point.latitude}`,
    positioningAddress: (await addressOf(point)).text,
    ...today(),
  }
  const scheduled = nextReport
  const status = await request('addRouteTrackRecord', params, { errAlert: false }).then(
    () => 200,
    (error) => error instanceof ServiceError && error.status,
  )
  const isLast = status === 300 || (status === 200 && new Date().getHours() === 0)
  if (isLast && scheduled === nextReport) stopReports() // unless the driver has departed again in the meantime
}

/** Starts the reports if the user has deliveries today. */
export async function startReportsIfDelivering() {
  if (!(await loadInterval())) return
  const startSession = session
  const delivers = await request(
    'checkWaybillInfoAloneDelivery',
    { ...userParams(), ...today() },
    { errAlert: false },
  ).catch(() => false)
  if (delivers !== true || session !== startSession) return
  startTracking()
  await startReports()
}

/**
 * Starts the reports when the driver departs. Phones allow this only while the app is in the foreground. If the company
 * is known to want reports, tracking therefore starts before its settings are loaded again.
 */
export async function startReportsOnDeparture() {
  const wantsReports = interval > 0
  if (wantsReports) startTracking()
  if (!(await loadInterval())) return stopReports()
  if (!wantsReports) startTracking()
  await startReports()
}

export function initDriverReports() {
  const startIfNeeded = throttle(() => {
    if (!interval && userInfo().companyId) startReportsIfDelivering()
  })
  listen('homeOpened', startIfNeeded)
  // After a reload by the phone, the app opens on any screen, and the home tab may load much later. On the sign-in
  // screen, the stored user may be one whose account was deleted or disabled.
  if (!top.value.path.startsWith('/pages/login/')) startIfNeeded()
  listen('signedOut', () => {
    session = {}
    stopReports()
    interval = 0
  })
}
