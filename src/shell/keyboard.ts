import { delay } from '@/utils/util'

/** Removes the focus from the current input, which commits the typed value. */
export const blurInput = () => (document.activeElement as HTMLElement | null)?.blur()

/** Like `blurInput`, but only for number inputs. The user can go on typing a text. */
export const blurNumberInput = () =>
  (document.activeElement as HTMLElement | null)?.inputMode === 'decimal' && blurInput()

/** On some phones, a tap leaves the focus in the input: commits the typed number before any click handler runs. */
addEventListener(
  'click',
  ({ target }) => {
    if (!document.activeElement?.contains(target as Node)) blurNumberInput()
  },
  true,
)

let lastInput = Number.NEGATIVE_INFINITY
addEventListener('input', () => (lastInput = performance.now()), true)

/**
 * Resolves when the user has stopped typing or has left the input. A dialog or screen that opens earlier would cut off a
 * number. Only input after `since` (`performance.now()`) counts.
 */
export async function typingEnded(since = Number.NEGATIVE_INFINITY) {
  const isTyping = () => lastInput > since && performance.now() - lastInput < 2000
  while (document.activeElement?.matches('input, textarea') && isTyping()) await delay(100)
}
