import { computed, shallowRef } from 'vue'

const open = shallowRef<symbol>()
const close = () => (open.value = undefined)

/** Opens something by a touch that is held still for 300 ms. One such thing is open at a time: the next touch of another closes it. */
export function useHold() {
  const me = Symbol()
  const isOpen = computed(() => open.value === me)
  let timer: ReturnType<typeof setTimeout>
  let held = false

  function press({ target }: TouchEvent) {
    held = false
    if (isOpen.value) return
    close()
    if ((target as Element).closest('button, input, textarea')) return // a slow press is still a press
    timer = setTimeout(() => {
      held = true
      open.value = me
      addEventListener('popstate', close, { once: true })
    }, 300)
  }

  return {
    isOpen,
    close,
    press,
    move: () => clearTimeout(timer),
    lift(touch: TouchEvent) {
      clearTimeout(timer)
      if (held) touch.preventDefault() // or it would count as a tap on what has opened
    },
  }
}
