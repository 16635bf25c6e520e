import { onBeforeUnmount, ref } from 'vue'

/**
 * Countdown in seconds. It follows the clock, because phones delay timers while the app is in the background. `tick`
 * receives the remaining seconds and the previous value.
 */
export function useCountdown(tick?: (left: number, previous: number) => void) {
  const left = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined
  let isUnmounted = false
  const stop = () => clearInterval(timer)
  onBeforeUnmount(() => {
    isUnmounted = true
    stop()
  })
  return {
    left,
    stop,
    start(seconds: number) {
      if (isUnmounted) return
      stop()
      left.value = seconds
      let end = Date.now() + seconds * 1000
      timer = setInterval(() => {
        const previous = left.value
        const now = Date.now()
        if (end - now > previous * 1000) end = now + (previous - 1) * 1000 // the clock was set back
        left.value = Math.max(0, Math.round((end - now) / 1000))
        if (!left.value) stop()
        tick?.(left.value, previous)
      }, 1000)
    },
  }
}
