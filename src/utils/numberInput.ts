/** Parses numbers from the keyboard or a hand scanner. */

/** Returns the `mode` of an input that allows the decimals of all these figures. 1: none, 2 to 4: one to three. */
export const decimalsMode = (...figures: unknown[]) =>
  Math.max(1, ...figures.map((figure) => 1 + Math.min(String(Number(figure)).split('.')[1]?.length ?? 0, 3)))

/**
 * Returns what an input shows for a typed text, and whether it counts when the input loses the focus. If decimals
 * aren't allowed, everything after the point is dropped: 2.5 becomes 2, not 25.
 */
export function parseNumberInput(text: string, mode: number, most: number) {
  const number = text.replace(/[.。]+/g, '.').replace(/^\D*\./, '0.')
  const shown = extractNumber(mode > 1 ? number : number.split('.')[0], mode, most)
  const isCode = Number(number) > most && /\d{8}/.test(number) // a barcode from a hand scanner
  const isCut = !Number(shown) && /[1-9]|\.$/.test(number) // 0.5 was cut to 0, which the user didn't mean
  return { shown, counts: !isCode && !isCut }
}

/** Extracts a number from typed text. Modes 2 to 4 keep one to three decimals, others only drop the point (2.5: 25). */
export function extractNumber(typed: string | number, mode: number, most = 999999) {
  const number = String(typed).match(/\d+(\.\d{0,3})?/)?.[0] ?? ''
  const capped = Number(number) > most ? String(most) : number
  const [whole, decimals] = capped.split('.')
  if (decimals === undefined) return whole
  return mode >= 2 && mode <= 4 ? `${whole}.${decimals.slice(0, mode - 1)}` : whole + decimals
}
