/**
 * Tracks the position of the phone, also while the app is in the background or the screen is off. Android needs
 * `useLegacyBridge` in capacitor.config.json for this: without it, updates stop after 5 minutes in the background.
 */
import { BackgroundGeolocation, type CallbackError, type Location } from '@capgo/background-geolocation'
import { isNative } from './device'
import { currentPoint, type Point, PositionError, toGcj02 } from './position'

interface Tracker {
  /** Called regularly. `locate` returns the current position. */
  pass(locate: () => Promise<Point>): void
  /** No positions are available. */
  fail(error: PositionError): void
}

let tracker: Tracker | undefined
let timer: ReturnType<typeof setInterval> | undefined
/** Android refuses to start tracking while the app is in the background: retries when it becomes visible. */
let retry: (() => void) | undefined
document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && retry?.())

async function start(asksPermission = true) {
  const thisTracker = tracker!
  retry = undefined
  await BackgroundGeolocation.stop() // it refuses to start twice
  if (thisTracker !== tracker) return

  function onLocation(location?: Location, error?: CallbackError) {
    if (thisTracker !== tracker) return
    if (location) return thisTracker.pass(async () => toGcj02(location))
    const isDenied = error?.code === 'NOT_AUTHORIZED'
    if (isDenied && asksPermission) thisTracker.fail(new PositionError('无法获取当前位置，请检查定位权限和定位服务'))
    retry = () => start(!isDenied)
  }
  await BackgroundGeolocation.start(
    {
      backgroundTitle: '正在配送',
      backgroundMessage: '配送途中会上报您的位置',
      requestPermissions: asksPermission,
      // Android uses coarse positions after 20 s without a precise one (indoors), and restarts after 60 s without any.
      networkFallback: true,
      minIntervalMs: 15000,
    },
    onLocation,
  )
}

/** Browsers have no background tracking: a timer is used, which stops while the page is hidden. */
export function startJourney(newTracker: Tracker) {
  tracker = newTracker
  if (isNative) return start()
  clearInterval(timer)
  timer = setInterval(() => newTracker.pass(currentPoint), 1000)
}

export function endJourney() {
  tracker = undefined
  retry = undefined
  clearInterval(timer)
  if (isNative) BackgroundGeolocation.stop()
}
