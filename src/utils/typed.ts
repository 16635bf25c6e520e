/** Numbers as people and scanners type them. */
import { changeNum } from './util'

/** How many decimals figures have, as a mode of changeNum. */
export const modeOf = (...figures: unknown[]) =>
  Math.max(1, ...figures.map((figure) => 1 + Math.min(String(Number(figure)).split('.')[1]?.length ?? 0, 3)))

/**
 * What a box shows of all that was typed into it, and whether that counts once the box is left. Behind a point that it doesn't
 * take nothing does: 2.5 is no 25.
 */
export function readTyped(text: string, mode: number, most: number) {
  const number = text.replace(/[.。]+/g, '.').replace(/^\D*\./, '0.')
  const shown = changeNum(mode > 1 ? number : number.split('.')[0], mode, most)
  const isCode = Number(number) > most && /\d{8}/.test(number) // a scanner has typed it
  const isCut = !Number(shown) && /[1-9]|\.$/.test(number) // nobody wants 0 who types 0.5
  return { shown, counts: !isCode && !isCut }
}
