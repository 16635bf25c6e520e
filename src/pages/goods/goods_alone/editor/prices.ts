/**
 * Calculates prices of goods from one another. Saved and typed prices are kept. Calculated ones are marked with
 * `follows` and updated when the price they depend on changes.
 */
import type { GoodsUnit, LevelPrice, UnitPrice } from '@/store/goodsParts'
import { toCents, toYuan } from '@/utils/money'

type Amount = number | string | undefined

/** A price level of customers. */
export type Level = Pick<LevelPrice, 'userLevelId' | 'levelName' | 'discount'>

/** A typed "0" is a price. The number 0 means that none is set. */
const isSet = (price: Amount) => price !== undefined && price !== '' && price !== 0

/** Multiplies without floating-point errors: 3.3 * 12 is 39.599999999999994. */
const times = (price: Amount, factor: Amount) => Number((Number(price) * Number(factor)).toFixed(4))

/** A level without a discount pays the order price. */
const priceOfLevel = (orderPrice: Amount, { discount }: { discount?: number }) =>
  toYuan(toCents(times(orderPrice, Number(discount) || 1)))

/** The prices of this level don't depend on the order price. */
const isMarket = ({ levelName }: { levelName: string }) => levelName === '市场价等级'

/** Updates all calculated prices. */
export function updateCalculatedPrices(units: GoodsUnit[]) {
  const [smallest] = units
  for (const unit of units) {
    for (const field of Object.keys(unit.follows ?? {}) as UnitPrice[]) {
      if (unit.follows![field]) unit[field] = isSet(smallest[field]) ? times(smallest[field], unit.unitFactor) : ''
    }
    for (const level of unit.orderPriceList ?? []) {
      if (!level.follows && isSet(level.price)) continue
      const ofSmallest = smallest.orderPriceList?.find(({ userLevelId }) => userLevelId === level.userLevelId)
      if (!isMarket(level)) level.price = Number(unit.orderPrice) ? priceOfLevel(unit.orderPrice, level) : 0
      else if (unit !== smallest && ofSmallest) level.price = times(ofSmallest.price, unit.unitFactor)
      level.follows = true
    }
  }
}

/** Sets a typed price. The price of the smallest unit also sets those of the others: `all`, or only missing ones. */
export function setPrice(units: GoodsUnit[], unit: GoodsUnit, field: UnitPrice, price: Amount, all = false) {
  unit[field] = price
  unit.follows = { ...unit.follows, [field]: false }
  if (unit === units[0]) {
    for (const other of units.slice(1)) {
      if (all || !Number(other[field])) other.follows = { ...other.follows, [field]: true }
    }
  }
  updateCalculatedPrices(units)
}

/** Adds price levels to the units that have none. */
export function addLevels(units: GoodsUnit[], levels: Level[]) {
  for (const unit of units.filter(({ orderPriceList }) => !orderPriceList?.length)) {
    unit.orderPrice ??= 0
    unit.orderPriceList = levels.map((level) => ({ ...level, price: 0, lessFlag: 1, lessLimit: 1, follows: true }))
  }
  updateCalculatedPrices(units)
}

/** Applies the selected units. Old units keep their prices; those of new units are calculated from the smallest one. */
export function mergeUnits(old: GoodsUnit[], selected: GoodsUnit[]) {
  const { orderPrice, orderPriceList } = old[0] ?? {}
  const units = selected.map(({ goodsUnit, unitFactor, isShow, isLarge, barcode }, index): GoodsUnit => {
    const unit = { goodsUnit, unitFactor, isShow, isLarge, barcode }
    if (old[index]) return { ...old[index], ...unit }
    if (orderPrice === undefined) return unit
    const levels = orderPriceList?.map((level) => ({ ...level, id: '' as const, follows: true }))
    return { ...unit, follows: { orderPrice: true }, orderPriceList: levels }
  })
  updateCalculatedPrices(units)
  return units
}

/** The price of a variant for a level: its own price, or the order price with the discount of the level. */
export const levelPriceOf = (level: LevelPrice, orderPrice: Amount) =>
  (isSet(level.orderPrice) && !level.follows) || !isSet(orderPrice)
    ? (level.orderPrice ?? '')
    : priceOfLevel(orderPrice, level)

export const levelPricesOf = (levels: Level[], saved: LevelPrice[], orderPrice: Amount) =>
  levels.map((level): LevelPrice => {
    const own = saved.find((price) => String(price.userLevelId) === String(level.userLevelId))
    const price = { ...level, ...(own && { id: own.id, orderPrice: own.orderPrice, follows: own.follows }) }
    return { ...price, orderPrice: levelPriceOf(price, orderPrice), follows: price.follows || !isSet(price.orderPrice) }
  })

/** Sets a typed price. Without an order price, the other levels are calculated from the first one that has a price. */
export function setLevelPrice(levels: LevelPrice[], changed: LevelPrice, price: Amount, orderPrice: Amount) {
  Object.assign(changed, { orderPrice: price, follows: !isSet(price) })
  const first = levels.find(({ follows, discount }) => !follows && Number(discount))
  const base = isSet(orderPrice) ? orderPrice : first && Number(first.orderPrice) / first.discount!
  for (const level of levels) if (level.follows && base) level.orderPrice = priceOfLevel(base, level)
}
