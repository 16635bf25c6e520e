import { Popup } from 'vant'
import { computed, shallowReactive, watch } from 'vue'
import { shieldPlace } from './taps'

// The system's back key closes a popup before it closes the screen below.
Object.assign(Popup.props, { closeOnPopstate: { type: Boolean, default: true } })
const { setup } = Popup
Popup.setup = (props, context) => {
  const emit: typeof context.emit = (event, ...given) => {
    if (event === 'open' && props.overlay) shieldPlace()
    context.emit(event, ...given)
  }
  return setup!(props, { ...context, emit })
}

/** What only the user can end: questions, notices, a scan, a choice on a map. What `stays` isn't asked by the screen. */
export const questions = shallowReactive(new Set<{ stays?: boolean }>())
export const isAsked = computed(() => questions.size > 0)
/** He answers for what stands there: until then nothing changes it. */
export const isDeciding = computed(() => [...questions].some(({ stays }) => !stays))

/** For whatever waits for the user: he could not answer under a cover. */
export function asking<T>(answer: Promise<T>): Promise<T> {
  const question = {}
  questions.add(question)
  return answer.finally(() => questions.delete(question))
}

/** Waits until something holds. */
export const until = (holds: () => boolean) =>
  new Promise<void>((resolve) => (holds() ? resolve() : watch(holds, () => resolve(), { once: true })))

/** Whether a going back now is for an open popup, which then closes itself. One that fades away is closed. */
export const closesPopup = () =>
  [...document.querySelectorAll('.van-overlay:not(.van-fade-leave-active)')].some(
    (overlay) => overlay.getClientRects().length && !overlay.closest('.covered'),
  )
