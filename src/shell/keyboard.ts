import { delay } from '@/utils/timing'

const isNumberInput = (element: EventTarget | null) => (element as HTMLElement | null)?.inputMode === 'decimal'

export const isNumberFocused = () => isNumberInput(document.activeElement)

/** Removes the focus from the current input, which commits the typed value. */
export const blurInput = () => (document.activeElement as HTMLElement | null)?.blur()

/** Like `blurInput`, but only for number inputs. The user can go on typing a text. */
export const blurNumberInput = () => isNumberFocused() && blurInput()

/** True while a Chinese keyboard still offers characters for the typed letters: the app doesn't know the text yet. */
let isComposing = false
for (const type of ['compositionstart', 'compositionend'])
  addEventListener(type, () => (isComposing = type === 'compositionstart'), true)

/** On some phones, a tap leaves the focus in the input: commits the typed value before any click handler runs. */
function commitInput({ target }: Event) {
  if (target === document.activeElement) return
  if (isComposing) blurInput()
  else blurNumberInput()
}
addEventListener('click', commitInput, true)

let lastTyped = Number.NEGATIVE_INFINITY
function onType({ type, target }: Event) {
  if (type === 'scan')
    lastTyped = Number.NEGATIVE_INFINITY // it was a hand scanner
  else if (isNumberInput(target)) lastTyped = performance.now()
}
for (const type of ['input', 'scan']) addEventListener(type, onType, true)

/** Whether the user has typed a number after `time` (`performance.now()`). */
export const hasTypedSince = (time: number) => lastTyped > time

let lastReplaced = Number.NEGATIVE_INFINITY
/** Call when a typed number that isn't allowed is replaced by the nearest one that is. */
export const noteReplacedNumber = () => (lastReplaced = performance.now())
/**
 * Whether a typed number was replaced by the tap that is being handled, or since `tapTime`: a tap on a button also ends
 * the input. The user hasn't seen the new number yet, so this tap must not submit it.
 */
export const wasNumberReplaced = (tapTime = performance.now()) => tapTime - lastReplaced <= 300

/** Resolves when the user isn't typing a number: a dialog that opens earlier would cut it off. */
export async function typingEnded() {
  while (isNumberFocused() && hasTypedSince(performance.now() - 2000)) await delay(100)
}

/** Handler for `@focus` of an input whose text is usually replaced. */
export function selectAll({ target }: Event) {
  const input = target as HTMLInputElement
  input.select()
  // In Safari, the end of the tap would remove the selection again.
  input.addEventListener('mouseup', (event) => event.preventDefault(), { once: true })
}
