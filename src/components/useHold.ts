import { computed, shallowRef } from 'vue'

const open = shallowRef<symbol>()
const close = () => (open.value = undefined)

/** A finger that holds still trembles a little. */
export const isStill = (start: Touch, now: Touch) =>
  Math.hypot(now.clientX - start.clientX, now.clientY - start.clientY) <= 10

/** Opens something by a touch that is held still for 300 ms. One such thing is open at a time: the next touch of another closes it. */
export function useHold() {
  const me = Symbol()
  const isOpen = computed(() => open.value === me)
  let timer: ReturnType<typeof setTimeout>
  let held = false
  let start: Touch

  function show() {
    open.value = me
    addEventListener('popstate', close, { once: true })
  }

  function press({ target, touches }: TouchEvent) {
    start = touches[0]
    held = false
    if (isOpen.value) return
    close()
    if ((target as Element).closest('button, input, textarea')) return // a slow press is still a press
    timer = setTimeout(() => {
      held = true
      show()
    }, 300)
  }

  return {
    isOpen,
    show,
    close,
    press,
    move: ({ touches }: TouchEvent) => isStill(start, touches[0]) || clearTimeout(timer),
    lift(touch: TouchEvent) {
      clearTimeout(timer)
      if (held && touch.cancelable) touch.preventDefault() // or it would count as a tap on what has opened
    },
  }
}
