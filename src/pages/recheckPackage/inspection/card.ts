/** Rules of the scan card: how a scan changes it, and which messages and questions follow. */
import type { ReviewLine } from '@/store/review'
import { roundQuantity } from '@/trade/cart/quantity'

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
  /** Goods of a later scan: they replace the current ones when these are packed. */
  waiting?: ReviewLine
}

/** The new state of the card, and what happens next. */
export interface ScanResult {
  card: Card
  /** Message to show. */
  message?: string
  /** Text to read out. */
  spokenText?: string
  /** Goods whose price has to be checked. */
  check?: ReviewLine
  /** Goods with the same barcode: the reviewer has to choose. */
  choose?: ReviewLine[]
  /** Goods sold below their purchase price: the reviewer has to confirm. */
  warn?: ReviewLine
  /** Other goods are on the card and aren't packed yet: the reviewer has to decide. */
  asksToSwitch?: true
}

const tooMany = '复核数量超出拣货数量请检查！'

export const spokenQuantity = (num: number, unit: string) => ` ${num} ${unit} `

export const specificationOf = ({ isSpecification, goodsUnit, conversionRules }: ReviewLine) =>
  isSpecification ? goodsUnit : conversionRules
export const spokenUnitOf = ({ isSpecification, goodsUnit }: ReviewLine) => (isSpecification ? '件' : goodsUnit)

export const remainingOf = ({ pickNum, hasReviewNum }: ReviewLine) =>
  roundQuantity(Number(pickNum ?? 0) - Number(hasReviewNum ?? 0))
const countOf = ({ reviewNum }: ReviewLine) => Number(reviewNum ?? 0)
/** A scan that counts one piece counts the rest of weighed goods if less than one is left. */
function asScanned(line: ReviewLine): ReviewLine {
  const rest = remainingOf(line)
  return countOf(line) === 1 && rest > 0 && rest < 1 ? { ...line, reviewNum: rest } : line
}
const isSame = (a: ReviewLine, b: ReviewLine) => a.goodsId === b.goodsId && a.packId === b.packId

/** `takesAll`: the whole remaining quantity is entered at once and read out. */
function begin(line: ReviewLine, takesAll: boolean): ScanResult {
  if (!takesAll) return { card: { current: line } }
  const reviewNum = remainingOf(line)
  return { card: { current: { ...line, reviewNum } }, spokenText: spokenQuantity(reviewNum, line.goodsUnit) }
}

function countMore(card: Card, current: ReviewLine, scanned: ReviewLine, takesAll: boolean): ScanResult {
  const num = roundQuantity(countOf(current) + countOf(scanned))
  if (num > remainingOf(current)) return { card, message: tooMany }
  return { card: { ...card, current: { ...current, reviewNum: takesAll ? remainingOf(scanned) : num } } }
}

/** After a scan: `matches` are the goods with this barcode that the service has found. */
export function applyScan(card: Card, found: ReviewLine[], takesAll: boolean): ScanResult {
  const { current } = card
  const matches = found.map(asScanned)
  if (!matches.length) return { card, message: '该商品已完成复核' }
  if (matches.length === 1) return { card, check: matches[0] }
  const same = current && matches.find((line) => isSame(line, current))
  return same ? countMore(card, current, same, takesAll) : { card, choose: matches }
}

/** After the price check, or after the reviewer has accepted a low price. */
export function applyAccepted(card: Card, line: ReviewLine, takesAll: boolean): ScanResult {
  const { current } = card
  if (current && isSame(line, current)) return countMore(card, current, line, takesAll)
  if (current) return { card: { current, waiting: line }, asksToSwitch: true }
  return countOf(line) > remainingOf(line) ? { card, message: tooMany } : begin(line, takesAll)
}

export const applyLowPrice = (card: Card, line: ReviewLine): ScanResult =>
  countOf(line) > remainingOf(line) ? { card, message: tooMany } : { card, warn: line }

/** After a reload of the review: replaces packed goods on the card with the waiting ones. */
export function applyReload({ current, waiting }: Card, lines: ReviewLine[], takesAll: boolean): ScanResult {
  const refresh = (old?: ReviewLine) => {
    const line = old && lines.find(({ id }) => id === old.id)
    return line && { ...line, reviewNum: old.reviewNum }
  }
  const [refreshed, next] = [refresh(current), refresh(waiting)]
  if (refreshed && remainingOf(refreshed) === remainingOf(current!))
    return { card: { current: refreshed, waiting: next } }
  return next && countOf(next) <= remainingOf(next) ? begin(next, takesAll) : { card: {} }
}
