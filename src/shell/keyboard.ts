import { delay } from '@/utils/util'

/** Removes the focus from the current input, which commits the typed value. */
export const blurInput = () => (document.activeElement as HTMLElement | null)?.blur()

/** Like `blurInput`, but only for number inputs. The user can go on typing a text. */
export const blurNumberInput = () =>
  (document.activeElement as HTMLElement | null)?.inputMode === 'decimal' && blurInput()

let lastInput = Number.NEGATIVE_INFINITY
addEventListener('input', () => (lastInput = performance.now()), true)

/** Resolves when the user has stopped typing. A dialog that opens earlier would cut off a number. */
export async function typingEnded() {
  while (performance.now() - lastInput < 1000) await delay(100)
}
