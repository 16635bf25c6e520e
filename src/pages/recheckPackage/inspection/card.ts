/** The rules of the scan card: what becomes of a scan, and what the reviewer reads, hears or is asked. */
import type { ReviewLine } from '@/store/review'
import { exact } from '@/trade/quantity'

export interface Container {
  id: number
  containerNo: string
  sheetNo: string
  goodsTypeCount?: number
  goodsTotalCount?: number | string
  containerGoodsInfoList?: ReviewLine[]
}

export interface Card {
  current?: ReviewLine
  /** Goods of a later scan: their turn comes when the current ones are packed. */
  waiting?: ReviewLine
}

/** What an event leads to. */
export interface Turn {
  card: Card
  say?: string
  speak?: string
  /** Goods whose price is to be checked. */
  check?: ReviewLine
  /** Several have the code: the reviewer says which he holds. */
  choose?: ReviewLine[]
  /** They cost less than was paid for them: the reviewer confirms that. */
  warn?: ReviewLine
  /** Other goods are on the card, and not packed yet. */
  asksToSwitch?: true
}

const tooMany = '复核数量超出拣货数量请检查！'

/** How a quantity is said aloud. */
export const aloud = (num: number, unit: string) => ` ${num} ${unit} `

/** What tells units of the same goods apart. */
export const sizeOf = ({ isSpecification, goodsUnit, conversionRules }: ReviewLine) =>
  isSpecification ? goodsUnit : conversionRules
export const unitOf = ({ isSpecification, goodsUnit }: ReviewLine) => (isSpecification ? '件' : goodsUnit)

export const leftOf = ({ pickNum, hasReviewNum }: ReviewLine) => exact(Number(pickNum ?? 0) - Number(hasReviewNum ?? 0))
const countOf = ({ reviewNum }: ReviewLine) => Number(reviewNum ?? 0)
const isSame = (one: ReviewLine, other: ReviewLine) => one.goodsId === other.goodsId && one.packId === other.packId

/** `fills`: the company counts at once all that is left of goods, and hears how much that is. */
function begin(line: ReviewLine, fills: boolean): Turn {
  if (!fills) return { card: { current: line } }
  const reviewNum = leftOf(line)
  return { card: { current: { ...line, reviewNum } }, speak: aloud(reviewNum, line.goodsUnit) }
}

function countMore(card: Card, current: ReviewLine, scanned: ReviewLine, fills: boolean): Turn {
  const num = exact(countOf(current) + countOf(scanned))
  if (num > leftOf(current)) return { card, say: tooMany }
  return { card: { ...card, current: { ...current, reviewNum: fills ? leftOf(scanned) : num } } }
}

/** The service has told which goods have the code. */
export function scanned(card: Card, found: ReviewLine[], fills: boolean): Turn {
  const { current } = card
  if (!found.length) return { card, say: '该商品已完成复核' }
  if (found.length === 1) return { card, check: found[0] }
  const same = current && found.find((line) => isSame(line, current))
  return same ? countMore(card, current, same, fills) : { card, choose: found }
}

/** The price of goods is in order, or the reviewer takes them all the same. */
export function accepted(card: Card, line: ReviewLine, fills: boolean): Turn {
  const { current } = card
  if (current && isSame(line, current)) return countMore(card, current, line, fills)
  if (current) return { card: { current, waiting: line }, asksToSwitch: true }
  return countOf(line) > leftOf(line) ? { card, say: tooMany } : begin(line, fills)
}

export const tooCheap = (card: Card, line: ReviewLine): Turn =>
  countOf(line) > leftOf(line) ? { card, say: tooMany } : { card, warn: line }

/** The review has been read again. What is packed leaves the card, and the goods that wait have their turn. */
export function settled({ current, waiting }: Card, lines: ReviewLine[], fills: boolean): Turn {
  const renewed = (held?: ReviewLine) => {
    const line = held && lines.find(({ id }) => id === held.id)
    return line && { ...line, reviewNum: held.reviewNum }
  }
  const [still, next] = [renewed(current), renewed(waiting)]
  if (still && leftOf(still) === leftOf(current!)) return { card: { current: still, waiting: next } }
  return next && countOf(next) <= leftOf(next) ? begin(next, fills) : { card: {} }
}
