/** Where the phone is on its way, also while another app is in front or the screen is dark. */
import { BackgroundGeolocation, type CallbackError, type Location } from '@capgo/background-geolocation'
import { isNative } from './device'
import { currentPoint, NoPosition, type Point, toChinese } from './position'

interface Traveller {
  /** Called again and again: now the position can be had. */
  pass(locate: () => Promise<Point>): void
  /** There will be none. */
  fail(error: NoPosition): void
}

let traveller: Traveller | undefined
let timer: ReturnType<typeof setInterval> | undefined
/** Android refuses a start while another app is in front: it is tried again when the user comes back. */
let retry: (() => void) | undefined
document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && retry?.())

async function start(asksPermission = true) {
  const mine = traveller!
  retry = undefined
  await BackgroundGeolocation.stop() // a second start is refused
  if (mine !== traveller) return

  function hear(fix?: Location, error?: CallbackError) {
    if (mine !== traveller) return
    if (fix) return mine.pass(async () => toChinese(fix))
    const isDenied = error?.code === 'NOT_AUTHORIZED'
    if (isDenied && asksPermission) mine.fail(new NoPosition('无法获取当前位置，请检查定位权限和定位服务'))
    retry = () => start(!isDenied)
  }
  await BackgroundGeolocation.start(
    {
      backgroundTitle: '正在配送',
      backgroundMessage: '配送途中会上报您的位置',
      requestPermissions: asksPermission,
      // Indoors, Android takes coarse positions after 20 seconds without a good one. After a minute without any it starts anew.
      networkFallback: true,
      minIntervalMs: 15000,
    },
    hear,
  )
}

/** A browser has only the page's timer, which sleeps with the page. */
export function startJourney(by: Traveller) {
  traveller = by
  if (isNative) return start()
  clearInterval(timer)
  timer = setInterval(() => by.pass(currentPoint), 1000)
}

export function endJourney() {
  traveller = undefined
  retry = undefined
  clearInterval(timer)
  if (isNative) void BackgroundGeolocation.stop()
}
