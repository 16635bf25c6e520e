/** Calculations for stock-taking: quantities in several units, totals, and the merging of counts. */
import type { CountedGoods, CountedUnit } from '@/store/countedGoods'
import { roundQuantity } from '@/trade/cart/quantity'
import { costOf } from '@/utils/money'
import { phrase } from '@/utils/text'

const isEqual = (a: unknown, b: unknown) => String(a) === String(b)
const factorOf = ({ unitFactor }: CountedUnit) => Number(unitFactor) || 1

/** The earlier count of some goods. Goods without variants have a single line for all their units. */
export const findCounted = (lines: CountedGoods[], goods: Pick<CountedGoods, 'goodsId' | 'packId'>) =>
  lines.find(
    (line) => isEqual(line.goodsId, goods.goodsId) && (!line.isSpecification || isEqual(line.packId, goods.packId)),
  )

/** Goods of a saved document. The service may leave out quantities, and the units of goods that have only one. */
export interface SavedGoods extends Omit<CountedGoods, 'number' | 'childMap'> {
  number?: number | string
  childMap?: (Omit<CountedUnit, 'number'> & { number?: number | string })[]
  /** The total count as text, in all units. */
  mediumStr?: string
}

export function toCounted(saved: SavedGoods): CountedGoods {
  const units = saved.childMap ?? [{ ...saved, unitFactor: 1 }]
  const goods = { ...saved, number: 0, childMap: units.map((unit) => ({ ...unit, number: unit.number ?? 0 })) }
  return { ...goods, number: saved.number ?? countTotals(goods).counted, assistStr: saved.mediumStr }
}

/** Starts a count. In add mode, new quantities are added to the earlier ones; otherwise the earlier ones are edited. */
export function startCount(goods: CountedGoods, isCounted: boolean): CountedGoods {
  const childMap = goods.childMap.map((unit) => {
    const earlier = isCounted ? Number(unit.number) : 0
    return goods.isAddMode
      ? { ...unit, number: 0, hadInventoryNumber: earlier }
      : { ...unit, number: earlier, hadInventoryNumber: 0 }
  })
  return { ...goods, childMap }
}

/** Totals of a count. Quantities are in the smallest unit. */
export function countTotals({ childMap, stockNum, inPrice }: CountedGoods) {
  const count = (quantityOf: (unit: CountedUnit) => unknown) =>
    roundQuantity(childMap.reduce((sum, unit) => sum + Number(quantityOf(unit) ?? 0) * factorOf(unit), 0))
  const had = count((unit) => unit.hadInventoryNumber)
  const counted = roundQuantity(count((unit) => unit.number) + had)
  const pricedUnits = childMap.map((unit) => ({
    num: Number(unit.number) + (unit.hadInventoryNumber ?? 0),
    price: unit.inPrice,
  }))
  const stock = Number(stockNum ?? 0)
  return {
    had,
    counted,
    amount: costOf(pricedUnits),
    /** Counted quantity minus stock: negative if goods are missing. */
    gain: roundQuantity(counted - stock),
    gainAmount: costOf([...pricedUnits, { num: -stock, price: inPrice }]),
  }
}

/** Formats a quantity of the smallest unit, with the largest unit first: "1箱1盒2瓶". */
export function formatUnits(total: number, units: CountedUnit[]) {
  let text = ''
  let rest = total
  for (const unit of [...units].reverse()) {
    if (rest <= 0) break
    text += phrase`${Math.floor(rest / factorOf(unit))}${unit.goodsUnit}`
    rest %= factorOf(unit)
  }
  return text
}

/** Finishes a count: sets the total quantity, as number and text. */
export function finishCount(goods: CountedGoods): CountedGoods {
  const { counted } = countTotals(goods)
  return { ...goods, number: counted, assistStr: formatUnits(counted, goods.childMap) }
}

/** Adds a finished count to the lines of a document. */
export function mergeCount(lines: CountedGoods[], counted: CountedGoods): CountedGoods[] {
  const old = lines.find((line) => isEqual(line.goodsId, counted.goodsId) && isEqual(line.packId, counted.packId))
  if (!old) return [counted, ...lines]
  if (!counted.isAddMode) return lines.map((line) => (line === old ? counted : line))
  const childMap = old.childMap.map((unit, index) => ({
    ...unit,
    number: roundQuantity(Number(unit.number) + Number(counted.childMap[index]?.number ?? 0)),
  }))
  const { number, assistStr } = counted
  return [{ ...old, number, assistStr, childMap }, ...lines.filter((line) => line !== old)]
}

/** Request parameters of a counted unit. Callers add its `packId`, which has different names for sheets and entries. */
export const toUnitParams = (unit: CountedUnit, { isSpecification }: CountedGoods) => ({
  goodsId: unit.goodsId,
  isSpecification,
  goodsUnit: unit.goodsUnit,
  unitFactor: unit.unitFactor,
  inPrice: unit.inPrice,
  inventoryNumber: unit.number,
  inventoryStock: unit.stockNum,
  subAmount: Number((Number(unit.inPrice ?? 0) * Number(unit.number)).toFixed(4)), // prices have up to 4 decimals
})

/** CSS class for a gain or a loss. */
export const lookOf = (gain?: number | string) =>
  Number(gain ?? 0) > 0 ? 'good' : Number(gain ?? 0) < 0 ? 'bad' : undefined
