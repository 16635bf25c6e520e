import { computed, shallowRef } from 'vue'

const openId = shallowRef<symbol>()
const close = () => (openId.value = undefined)

/** Tolerates the small movements of a finger that is held still. */
export const isStill = (start: Touch, now: Touch) =>
  Math.hypot(now.clientX - start.clientX, now.clientY - start.clientY) <= 10

/** Opens an element on a long press of 300 ms. Only one is open at a time: touching another one closes it. */
export function useLongPress() {
  const id = Symbol()
  const isOpen = computed(() => openId.value === id)
  let timer: ReturnType<typeof setTimeout>
  let isLongPress = false
  let start: Touch

  function show() {
    openId.value = id
    addEventListener('popstate', close, { once: true })
  }

  function press({ target, touches }: TouchEvent) {
    start = touches[0]
    isLongPress = false
    if (isOpen.value) return
    close()
    if ((target as Element).closest('button, input, textarea')) return // a slow tap on a control is still a tap
    timer = setTimeout(() => {
      isLongPress = true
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
      if (isLongPress && touch.cancelable) touch.preventDefault() // otherwise it would count as a tap on the opened element
    },
  }
}
