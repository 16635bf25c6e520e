/** The three steps of an order quantity under the goods' rule. They change the line that they are given. */

export interface OrderRule {
  /** 1 any quantity, 2 multiples of `lessLimit`, 3 at least `lessLimit`. */
  lessFlag?: number
  lessLimit?: number
}

export interface GoodsPackLine extends OrderRule {
  /** Smallest units in this one: connected goods name it `packNum`, standalone goods `unitFactor`. */
  packNum?: number
  unitFactor?: number
}

type Line<F extends string> = GoodsPackLine & { [field in F]?: number | string }

/** The goods' rule counts in smallest units, the line's in its own. */
function takeRule(line: GoodsPackLine, rule?: OrderRule) {
  if (!rule?.lessFlag) return
  line.lessFlag = rule.lessFlag
  line.lessLimit = Math.ceil((rule.lessLimit ?? 0) / (line.packNum || line.unitFactor || 1))
}

export function addBuyNum<F extends string = 'goodsNum'>(line: Line<F>, rule?: OrderRule, field = 'goodsNum' as F) {
  takeRule(line, rule)
  const { lessFlag, lessLimit = 0 } = line
  const quantity = Number(line[field] ?? 0)
  let next = quantity + 1
  if (lessFlag === 2) next = quantity + (lessLimit || 1)
  if (lessFlag === 3 && quantity < lessLimit) next = lessLimit
  Object.assign(line, { [field]: next })
}

export function subBuyNum<F extends string = 'goodsNum'>(line: Line<F>, rule?: OrderRule, field = 'goodsNum' as F) {
  takeRule(line, rule)
  const quantity = Number(line[field] ?? 0)
  if (line.lessFlag === 2) line.lessLimit ||= 1
  const { lessFlag, lessLimit = 0 } = line
  let next = quantity >= 1 ? quantity - 1 : lessFlag === 1 ? 0 : quantity
  if (lessFlag === 2) next = quantity >= lessLimit ? quantity - lessLimit : 0
  if (lessFlag === 3) next = quantity > lessLimit ? quantity - 1 : 0
  const plain = Number.isInteger(next) || /\.\d\d$/.test(String(next))
  Object.assign(line, { [field]: plain ? next : next.toFixed(2) })
}

/** Brings a typed quantity to the next one that the rule allows. */
export function changeBuyNum<F extends string = 'goodsNum'>(line: Line<F>, rule?: OrderRule, field = 'goodsNum' as F) {
  takeRule(line, rule)
  const { lessFlag, lessLimit = 0 } = line
  const quantity = Number(line[field] ?? 0)
  if (lessFlag === 2) {
    const step = lessLimit || 1
    const next = quantity === 0 ? 0 : quantity > 0 ? Math.ceil(quantity / step) * step : lessLimit
    Object.assign(line, { [field]: next })
  }
  if (lessFlag === 3 && !(quantity > lessLimit)) Object.assign(line, { [field]: lessLimit })
}
