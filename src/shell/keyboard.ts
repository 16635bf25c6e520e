/** Removes the focus from the current input, which commits the typed value. */
export const blurInput = () => (document.activeElement as HTMLElement | null)?.blur()

/** Like `blurInput`, but only for number inputs. The user can go on typing a text. */
export const blurNumberInput = () =>
  (document.activeElement as HTMLElement | null)?.inputMode === 'decimal' && blurInput()
