/** Order quantities, which follow the order rule of the goods, and stock as text. The functions modify the line. */
import { phrase } from '@/utils/text'

export interface OrderRule {
  /** 1 any quantity, 2 multiples of `lessLimit`, 3 at least `lessLimit`. */
  lessFlag?: number
  lessLimit?: number
}

interface GoodsPackLine extends OrderRule {
  /** How many smallest units this one contains: `packNum` in connected companies, `unitFactor` in standalone ones. */
  packNum?: number
  unitFactor?: number
}

type Line<F extends string> = GoodsPackLine & { [field in F]?: number | string }

/** Copies the rule of the goods, which counts in the smallest unit, to the line, which counts in its own unit. */
function applyRule(line: GoodsPackLine, rule?: OrderRule) {
  if (!rule?.lessFlag) return
  line.lessFlag = rule.lessFlag
  line.lessLimit = Math.ceil((rule.lessLimit ?? 0) / (line.packNum || line.unitFactor || 1))
}

export function increaseQuantity<F extends string = 'goodsNum'>(
  line: Line<F>,
  rule?: OrderRule,
  field = 'goodsNum' as F,
) {
  applyRule(line, rule)
  const { lessFlag, lessLimit = 0 } = line
  const quantity = Number(line[field] ?? 0)
  let next = quantity + 1
  if (lessFlag === 2) next = quantity + (lessLimit || 1)
  if (lessFlag === 3 && quantity < lessLimit) next = lessLimit
  Object.assign(line, { [field]: roundQuantity(next) })
}

export function decreaseQuantity<F extends string = 'goodsNum'>(
  line: Line<F>,
  rule?: OrderRule,
  field = 'goodsNum' as F,
) {
  applyRule(line, rule)
  const quantity = Number(line[field] ?? 0)
  if (line.lessFlag === 2) line.lessLimit ||= 1
  const { lessFlag, lessLimit = 0 } = line
  let next = quantity >= 1 ? quantity - 1 : lessFlag === 1 ? 0 : quantity
  if (lessFlag === 2) next = quantity >= lessLimit ? quantity - lessLimit : 0
  if (lessFlag === 3) next = quantity > lessLimit ? quantity - 1 : 0
  next = roundQuantity(next)
  Object.assign(line, { [field]: /\.\d$/.test(String(next)) ? next.toFixed(2) : next })
}

/** Raises a typed quantity to the next one that the rule allows. */
export function correctQuantity<F extends string = 'goodsNum'>(
  line: Line<F>,
  rule?: OrderRule,
  field = 'goodsNum' as F,
) {
  applyRule(line, rule)
  const { lessFlag, lessLimit = 0 } = line
  const quantity = Number(line[field] ?? 0)
  if (lessFlag === 2) {
    const step = lessLimit || 1
    const next = quantity === 0 ? 0 : quantity > 0 ? Math.ceil(quantity / step) * step : lessLimit
    Object.assign(line, { [field]: next })
  }
  if (lessFlag === 3 && !(quantity > lessLimit)) Object.assign(line, { [field]: lessLimit })
}

/** How the user changes a quantity: with "+", with "-" or by typing. */
export type Move = 'up' | 'down' | 'typed'

export const fitQuantity = { up: increaseQuantity, down: decreaseQuantity, typed: correctQuantity }

/** Rounds to three decimals, the most that quantities have. This removes floating-point errors. */
export const roundQuantity = (quantity: number) => Number(quantity.toFixed(3))

/** Adds quantities. The service may leave some out: they count as 0. */
export const sumOf = (...quantities: (number | string | undefined)[]) =>
  roundQuantity(quantities.reduce<number>((sum, quantity) => sum + Number(quantity ?? 0), 0))

/** Applies "+" or "-" to a quantity without an order rule, such as that of a free gift. */
export function moveByOne<Line extends object>({ line, field, move }: { line: Line; field: keyof Line; move: Move }) {
  if (move === 'typed') return
  const next = Number(line[field] ?? 0) + (move === 'up' ? 1 : -1)
  Object.assign(line, { [field]: roundQuantity(Math.max(next, 0)) })
}

/** The largest and the smallest unit of the goods. The largest contains `maxPackNum` of the smallest. */
export interface Packed {
  maxUnit: string
  maxPackNum: number
  minUnit: string
}

export const soldOut = '暂无库存'

/** The stock as text. `stock` counts in the smallest unit. */
export function stockText(stock: number, { maxUnit, maxPackNum, minUnit }: Packed) {
  if (!(stock > 0)) return soldOut
  const size = maxPackNum || 1
  const rest = Math.floor(stock % size)
  return phrase`库存:${Math.floor(stock / size)}${maxUnit}${rest > 0 ? phrase`余${rest}${minUnit}` : ''}`
}

/** Converts a stock from the smallest unit to one that contains `size` of them, with two decimals. */
export const unitsIn = (stock: number | undefined, size: number) => Number(((stock ?? 0) / (size || 1)).toFixed(2))
