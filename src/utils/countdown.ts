import { onBeforeUnmount, ref } from 'vue'

/**
 * Counts seconds down by the clock, since phones hold timers back while the app isn't in front. `tick` gets what is left, and
 * what was before.
 */
export function useCountdown(tick?: (left: number, before: number) => void) {
  const left = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined
  let isOver = false // the screen is gone
  const stop = () => clearInterval(timer)
  onBeforeUnmount(() => {
    isOver = true
    stop()
  })
  return {
    left,
    stop,
    start(seconds: number) {
      if (isOver) return
      stop()
      left.value = seconds
      let end = Date.now() + seconds * 1000
      timer = setInterval(() => {
        const before = left.value
        const now = Date.now()
        if (end - now > before * 1000) end = now + (before - 1) * 1000 // the clock was set back
        left.value = Math.max(0, Math.round((end - now) / 1000))
        if (!left.value) stop()
        tick?.(left.value, before)
      }, 1000)
    },
  }
}
