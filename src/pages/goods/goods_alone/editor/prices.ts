/** Calculates prices of goods from one another. */
import type { GoodsUnit, LevelPrice, UnitLevel, UnitPrice } from '@/store/goodsParts'
import { toCents, toYuan } from '@/utils/money'

type Amount = number | string | undefined | null

/** A price level of customers. */
export type Level = Pick<LevelPrice, 'userLevelId' | 'levelName' | 'discount'>

/** A typed "0" is a price. The number 0 means that none is set. */
const isSet = (price: Amount) => price != null && price !== '' && price !== 0

/** Multiplies without floating-point errors: 3.3 * 12 is 39.599999999999994. */
const times = (price: Amount, factor: Amount) => Number((Number(price) * Number(factor)).toFixed(4))

/** A level without a discount pays the order price. */
const priceOfLevel = (orderPrice: Amount, { discount }: { discount?: number }) =>
  toYuan(toCents(times(orderPrice, Number(discount) || 1)))

/** The price of a unit for a customer level. That of the market level doesn't depend on the order price. */
const unitPriceOf = (orderPrice: Amount, level: Pick<UnitLevel, 'levelName' | 'discount' | 'price'>) => {
  if (level.levelName === '市场价等级') return level.price
  return Number(orderPrice) ? priceOfLevel(orderPrice, level) : 0
}

function updateLevelPrices({ orderPrice, orderPriceList = [] }: GoodsUnit) {
  for (const level of orderPriceList) level.price = unitPriceOf(orderPrice, level)
}

/** The price of a saved unit for a level. If the service has none, it is calculated. A saved 0 is a price. */
export const savedUnitPriceOf = (saved: Amount, orderPrice: Amount, level: Level) =>
  saved == null || saved === '' ? unitPriceOf(orderPrice, { ...level, price: '' }) : saved

/**
 * Sets a typed order price and updates the level prices of the unit. The price of the smallest unit also sets those of
 * all others.
 */
export function setOrderPrice(units: GoodsUnit[], unit: GoodsUnit, price: number | string) {
  if (Number(price) === Number(unit.orderPrice)) return
  for (const changed of unit === units[0] ? units : [unit]) {
    changed.orderPrice = changed === unit ? price : times(price, changed.unitFactor)
    updateLevelPrices(changed)
  }
}

/** Updates the prices that are calculated from those of the smallest unit. */
function updateCalculatedPrices(units: GoodsUnit[]) {
  const [smallest] = units
  for (const unit of units) {
    for (const field of Object.keys(unit.follows ?? {}) as UnitPrice[]) {
      if (unit.follows![field]) unit[field] = isSet(smallest[field]) ? times(smallest[field], unit.unitFactor) : ''
    }
  }
}

/** Sets a typed price of new goods. That of the smallest unit also sets the missing ones of the others. */
export function setPrice(units: GoodsUnit[], unit: GoodsUnit, field: UnitPrice, price?: number | string) {
  unit[field] = price
  unit.follows = { ...unit.follows, [field]: false }
  if (unit === units[0]) {
    for (const other of units.slice(1)) if (!Number(other[field])) other.follows = { ...other.follows, [field]: true }
  }
  updateCalculatedPrices(units)
}

/** Adds price levels to the units that have none. */
export function addLevels(units: GoodsUnit[], levels: Level[]) {
  for (const unit of units.filter(({ orderPriceList }) => !orderPriceList?.length)) {
    unit.orderPrice ??= 0
    unit.orderPriceList = levels.map((level) => ({ ...level, price: 0, lessFlag: 1, lessLimit: 1 }))
    updateLevelPrices(unit)
  }
}

/**
 * Applies the selected units. Old units keep their prices; those of new units are calculated from the smallest one, also
 * when their conversion factor is corrected before they are saved.
 */
export function mergeUnits(old: GoodsUnit[], selected: GoodsUnit[], areNewGoods: boolean) {
  const { orderPrice, orderPriceList } = old[0] ?? {}
  const units = selected.map(({ goodsUnit, unitFactor, isShow, isLarge, barcode }, index): GoodsUnit => {
    const unit = { goodsUnit, unitFactor, isShow, isLarge, barcode }
    if (old[index]) return { ...old[index], ...unit }
    const follows = areNewGoods ? { inPrice: true, marketPrice: true, memberPrice: true } : undefined
    if (orderPrice === undefined) return { ...unit, follows }
    const levels = orderPriceList?.map((level) => ({
      ...level,
      id: '' as const,
      price: level.price && times(level.price, unitFactor),
    }))
    const added = { ...unit, follows, orderPrice: times(orderPrice, unitFactor), orderPriceList: levels }
    updateLevelPrices(added)
    return added
  })
  for (const [index, { id, orderPrice: price, unitFactor }] of old.slice(0, units.length).entries()) {
    const isCalculated = Number(price) === times(orderPrice, unitFactor)
    if (!id && isCalculated) setOrderPrice(units, units[index], times(orderPrice, units[index].unitFactor))
  }
  updateCalculatedPrices(units)
  return units
}

/** The level prices of a variant. A variant without any starts with the levels of the goods, which have no prices. */
export const levelsOf = (own: LevelPrice[] | null, levels: LevelPrice[]) =>
  own?.length ? own : levels.map((level) => ({ ...level }))

/** Whether a price is the order price with the discount of the level. The service may have rounded it differently. */
const isDiscounted = (price: Amount, orderPrice: Amount, { discount }: Pick<LevelPrice, 'discount'>) =>
  Math.abs(Number(price) - times(orderPrice, Number(discount) || 1)) < 0.0051

/** Level prices of a saved variant. Those that equal the order price with the discount follow its later changes. */
export const savedLevelsOf = (own: LevelPrice[] | null, levels: LevelPrice[], orderPrice: Amount) =>
  levelsOf(own, levels).map((saved): LevelPrice => {
    const { discount } = levels.find(({ userLevelId }) => userLevelId === saved.userLevelId) ?? saved
    const level = { ...saved, discount }
    return { ...level, follows: level.orderPrice != null && isDiscounted(level.orderPrice, orderPrice, level) }
  })

/** The price of a variant for a level: its own price, or the order price with the discount of the level. */
export function levelPriceOf(level: LevelPrice, orderPrice: Amount) {
  const isCurrent = isSet(level.orderPrice) && (!level.follows || isDiscounted(level.orderPrice, orderPrice, level))
  return isCurrent || !isSet(orderPrice) ? (level.orderPrice ?? '') : priceOfLevel(orderPrice, level)
}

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
