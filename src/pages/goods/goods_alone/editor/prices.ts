/**
 * How the prices of goods follow from one another. What is stored or typed stays. What the app has worked out, and nobody has
 * typed since, follows when its source changes.
 */
import type { GoodsUnit, LevelPrice, UnitPrice } from '@/store/goodsParts'
import { toCents, toYuan } from '@/utils/money'

type Amount = number | string | undefined

/** A price level of the customers. */
export type Level = Pick<LevelPrice, 'userLevelId' | 'levelName' | 'discount'>

/** A typed "0" is a price, too. */
const isSet = (price: Amount) => price !== undefined && price !== '' && price !== 0

/** Without the tail that products of decimals have: 3.3 × 12 is 39.599999999999994. */
const times = (price: Amount, factor: Amount) => Number((Number(price) * Number(factor)).toFixed(4))

/** A level without a discount pays the order price. */
const priceOfLevel = (orderPrice: Amount, { discount }: { discount?: number }) =>
  toYuan(toCents(times(orderPrice, Number(discount) || 1)))

/** This level has prices of its own, whatever the goods cost the others. */
const isMarket = ({ levelName }: { levelName: string }) => levelName === '市场价等级'

/** Brings all that follows to what it follows from. */
export function follow(units: GoodsUnit[]) {
  const [smallest] = units
  for (const unit of units) {
    for (const field of Object.keys(unit.follows ?? {}) as UnitPrice[]) {
      if (unit.follows![field]) unit[field] = isSet(smallest[field]) ? times(smallest[field], unit.unitFactor) : ''
    }
    for (const level of unit.orderPriceList ?? []) {
      if (!level.follows && isSet(level.price)) continue
      const own = smallest.orderPriceList?.find(({ userLevelId }) => userLevelId === level.userLevelId)
      if (!isMarket(level)) level.price = Number(unit.orderPrice) ? priceOfLevel(unit.orderPrice, level) : 0
      else if (unit !== smallest && own) level.price = times(own.price, unit.unitFactor)
      level.follows = true
    }
  }
}

/** The price of a unit is typed. That of the smallest tells those of the others: `all`, or only what is not set for them. */
export function setPrice(units: GoodsUnit[], unit: GoodsUnit, field: UnitPrice, price: Amount, all = false) {
  unit[field] = price
  unit.follows = { ...unit.follows, [field]: false }
  if (unit === units[0]) {
    for (const other of units.slice(1)) {
      if (all || !Number(other[field])) other.follows = { ...other.follows, [field]: true }
    }
  }
  follow(units)
}

/** Units that have no levels yet get them. */
export function addLevels(units: GoodsUnit[], levels: Level[]) {
  for (const unit of units.filter(({ orderPriceList }) => !orderPriceList?.length)) {
    unit.orderPrice ??= 0
    unit.orderPriceList = levels.map((level) => ({ ...level, price: 0, lessFlag: 1, lessLimit: 1, follows: true }))
  }
  follow(units)
}

/** The units as they are chosen now. What was set for a unit stays; the prices of a new one follow the smallest. */
export function mergeUnits(old: GoodsUnit[], chosen: GoodsUnit[]) {
  const { orderPrice, orderPriceList } = old[0] ?? {}
  const units = chosen.map(({ goodsUnit, unitFactor, isShow, isLarge, barcode }, index): GoodsUnit => {
    const unit = { goodsUnit, unitFactor, isShow, isLarge, barcode }
    if (old[index]) return { ...old[index], ...unit }
    if (orderPrice === undefined) return unit
    const levels = orderPriceList?.map((level) => ({ ...level, id: '' as const, follows: true }))
    return { ...unit, follows: { orderPrice: true }, orderPriceList: levels }
  })
  follow(units)
  return units
}

/** What a level pays for goods of one specification: its own price, or its share of the order price. */
export const levelPriceOf = (level: LevelPrice, orderPrice: Amount) =>
  (isSet(level.orderPrice) && !level.follows) || !isSet(orderPrice)
    ? (level.orderPrice ?? '')
    : priceOfLevel(orderPrice, level)

export const levelPricesOf = (levels: Level[], kept: LevelPrice[], orderPrice: Amount) =>
  levels.map((level): LevelPrice => {
    const own = kept.find((one) => String(one.userLevelId) === String(level.userLevelId))
    const price = { ...level, ...(own && { id: own.id, orderPrice: own.orderPrice, follows: own.follows }) }
    return { ...price, orderPrice: levelPriceOf(price, orderPrice), follows: price.follows || !isSet(price.orderPrice) }
  })

/** The price of one level is typed. As long as there is no order price, the first that has one tells what the others pay. */
export function setLevelPrice(levels: LevelPrice[], typed: LevelPrice, price: Amount, orderPrice: Amount) {
  Object.assign(typed, { orderPrice: price, follows: !isSet(price) })
  const first = levels.find(({ follows, discount }) => !follows && Number(discount))
  const base = isSet(orderPrice) ? orderPrice : first && Number(first.orderPrice) / first.discount!
  for (const level of levels) if (level.follows && base) level.orderPrice = priceOfLevel(base, level)
}
