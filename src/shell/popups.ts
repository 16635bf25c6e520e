/** Popups, which the back key closes, and prompts, which wait for user input. */
import { Popup } from 'vant'
import { computed, shallowReactive, watch } from 'vue'
import { isIOS } from '@/platform/device'
import { blockDoubleTap } from './taps'

// The back key closes an open popup first, then the screen.
Object.assign(Popup.props, { closeOnPopstate: { type: Boolean, default: true } })
const { setup } = Popup
Popup.setup = (props, context) => {
  const emit: typeof context.emit = (event, ...args) => {
    if (event === 'open' && props.overlay) blockDoubleTap()
    context.emit(event, ...args)
  }
  return setup!(props, { ...context, emit })
}

/** Everything that waits for user input: dialogs, scanner, map picker. `stays`: opened by the app, not the screen. */
export const prompts = shallowReactive(new Set<{ stays?: boolean }>())
export const isPromptOpen = computed(() => prompts.size > 0)
/** A prompt of the screen is open. The data behind it is not updated until the user has answered. */
export const isDecisionPending = computed(() => [...prompts].some(({ stays }) => !stays))

/** Registers a prompt until it is answered. Overlays are hidden meanwhile, because they would block it. */
export function trackPrompt<T>(answer: Promise<T>): Promise<T> {
  const prompt = {}
  prompts.add(prompt)
  return answer.finally(() => prompts.delete(prompt))
}

/** Resolves as soon as `condition` returns true. It has to depend on reactive data. */
export const until = (condition: () => boolean) =>
  new Promise<void>((resolve) => (condition() ? resolve() : watch(condition, () => resolve(), { once: true })))

/** An open popup handles the back event itself. One that is fading out counts as closed. */
export const isPopupOpen = () =>
  [...document.querySelectorAll('.van-overlay:not(.van-fade-leave-active)')].some(
    (overlay) => overlay.getClientRects().length && !overlay.closest('.covered'),
  )

/** On iPhones, the arrows above the keyboard also lead to inputs behind a popup: the user wouldn't see what is typed. */
function blurBehindPopup({ target, relatedTarget }: FocusEvent) {
  const input = target as HTMLElement
  if (relatedTarget && isPopupOpen() && !input.closest('.van-popup')) input.blur()
}
if (isIOS) addEventListener('focusin', blurBehindPopup)
