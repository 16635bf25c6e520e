/** How goods are counted: what was counted before, in which units, and what it all comes to. */
import type { CountedGoods, CountedUnit } from '@/store/countedGoods'
import { exact } from '@/trade/quantity'
import { costOf } from '@/utils/money'
import { phrase } from '@/utils/util'

const isEqual = (one: unknown, other: unknown) => String(one) === String(other)
const factorOf = ({ unitFactor }: CountedUnit) => Number(unitFactor) || 1

/** What has been counted of some goods before. Without specifications they have one line, whatever unit was chosen. */
export const findCounted = (lines: CountedGoods[], goods: Pick<CountedGoods, 'goodsId' | 'packId'>) =>
  lines.find(
    (line) => isEqual(line.goodsId, goods.goodsId) && (!line.isSpecification || isEqual(line.packId, goods.packId)),
  )

/** Begins a count: what was counted before is added to, or stands there to be changed. */
export function prepare(goods: CountedGoods, isCounted: boolean): CountedGoods {
  const childMap = goods.childMap.map((unit) => {
    const before = isCounted ? Number(unit.number) : 0
    return goods.isAddMode
      ? { ...unit, number: 0, hadInventoryNumber: before }
      : { ...unit, number: before, hadInventoryNumber: 0 }
  })
  return { ...goods, childMap }
}

/** Quantities in smallest units, and what they are worth. */
export function sumUp({ childMap, stockNum, inPrice }: CountedGoods) {
  const count = (of: (unit: CountedUnit) => unknown) =>
    exact(childMap.reduce((sum, unit) => sum + Number(of(unit) ?? 0) * factorOf(unit), 0))
  const had = count((unit) => unit.hadInventoryNumber)
  const counted = exact(count((unit) => unit.number) + had)
  const worth = childMap.map((unit) => ({
    num: Number(unit.number) + (unit.hadInventoryNumber ?? 0),
    price: unit.inPrice,
  }))
  const stock = Number(stockNum ?? 0)
  return {
    had,
    counted,
    amount: costOf(worth),
    /** What there is beyond the stock; below 0, what is missing. */
    gain: exact(counted - stock),
    gainAmount: costOf([...worth, { num: -stock, price: inPrice }]),
  }
}

/** Smallest units as people say them, the largest unit first: "1箱1盒2瓶". */
export function spell(total: number, units: CountedUnit[]) {
  let text = ''
  let rest = total
  for (const unit of [...units].reverse()) {
    if (rest <= 0) break
    text += phrase`${Math.floor(rest / factorOf(unit))}${unit.goodsUnit}`
    rest %= factorOf(unit)
  }
  return text
}

/** Ends a count. */
export function conclude(goods: CountedGoods): CountedGoods {
  const { counted } = sumUp(goods)
  return { ...goods, number: counted, assistStr: spell(counted, goods.childMap) }
}

/** Puts a count among the lines of a document. */
export function merge(lines: CountedGoods[], counted: CountedGoods): CountedGoods[] {
  const old = lines.find((line) => isEqual(line.goodsId, counted.goodsId) && isEqual(line.packId, counted.packId))
  if (!old) return [counted, ...lines]
  if (!counted.isAddMode) return lines.map((line) => (line === old ? counted : line))
  const childMap = old.childMap.map((unit, index) => ({
    ...unit,
    number: Number(unit.number) + Number(counted.childMap[index]?.number ?? 0),
  }))
  const { number, assistStr } = counted
  return [{ ...old, number, assistStr, childMap }, ...lines.filter((line) => line !== old)]
}

/** A unit as the service is told. Its pack has another name on sheets than on entries. */
export const itemOf = (unit: CountedUnit, { isSpecification }: CountedGoods) => ({
  goodsId: unit.goodsId,
  isSpecification,
  goodsUnit: unit.goodsUnit,
  unitFactor: unit.unitFactor,
  inPrice: unit.inPrice,
  inventoryNumber: unit.number,
  inventoryStock: unit.stockNum,
  subAmount: Number((Number(unit.inPrice ?? 0) * Number(unit.number)).toFixed(4)), // prices have no more decimals
})

/** How a gain or a loss stands out. */
export const lookOf = (gain?: number | string) =>
  Number(gain ?? 0) > 0 ? 'good' : Number(gain ?? 0) < 0 ? 'bad' : undefined
