/** How the prices of goods follow from one another. */
import type { GoodsUnit, LevelPrice } from '@/store/goodsParts'
import { toCents, toYuan } from '@/utils/money'

type Amount = number | string | undefined

/** A price level of the customers. */
export interface Level {
  id: number
  levelName: string
  /** What its customers pay of the order price. */
  discount?: number
}

/** Without the tail that products of decimals have: 3.3 × 12 is 39.599999999999994. */
const times = (price: Amount, factor: Amount) => Number((Number(price) * Number(factor)).toFixed(4))

/** A level without a discount pays the order price. */
export const priceOfLevel = (orderPrice: Amount, { discount }: { discount?: number }) =>
  discount ? times(orderPrice, discount) : Number(orderPrice)

/** The levels of a unit follow its order price, except the one that has prices of its own. */
export function priceLevels({ inPrice, orderPriceList = [] }: GoodsUnit) {
  for (const level of orderPriceList) {
    const cents = toCents(times(inPrice, level.discount ?? 0))
    if (level.levelName !== '市场价等级') level.price = cents && toYuan(cents)
  }
}

/** All units follow the order price of the smallest. */
export function priceUnits(units: GoodsUnit[]) {
  const { inPrice } = units[0]
  for (const unit of units) {
    unit.inPrice = times(inPrice, unit.unitFactor)
    priceLevels(unit)
  }
}

/** Units that have no levels yet get them. */
export function addLevels(units: GoodsUnit[], levels: Level[]) {
  for (const unit of units.filter(({ orderPriceList }) => !orderPriceList?.length)) {
    unit.inPrice ??= 0
    unit.orderPriceList = levels.map((level) => ({ ...level, price: 0, lessFlag: 1, lessLimit: 1 }))
    priceLevels(unit)
  }
}

/** The units as they are chosen now. What was set for a unit stays; the prices of a new one follow the smallest. */
export function mergeUnits(old: GoodsUnit[], chosen: GoodsUnit[]) {
  const { inPrice, orderPriceList } = old[0] ?? {}
  return chosen.map(({ goodsUnit, unitFactor, isShow, isLarge, barcode }, index): GoodsUnit => {
    const unit = { goodsUnit, unitFactor, isShow, isLarge, barcode }
    if (old[index]) return { ...old[index], ...unit }
    if (inPrice === undefined) return unit
    const price = times(inPrice, unitFactor)
    const levels = orderPriceList?.map((level) => ({
      ...level,
      id: level.userLevelId ? ('' as const) : level.id,
      price: priceOfLevel(price, level),
    }))
    return { ...unit, inPrice: price, orderPriceList: levels }
  })
}

/** What one smallest unit costs tells it of those for which nothing is set. */
export function fillUnits(units: GoodsUnit[], field: 'orderPrice' | 'marketPrice' | 'memberPrice') {
  const price = Number(units[0][field])
  for (const unit of units) if (price && !Number(unit[field])) unit[field] = times(price, unit.unitFactor)
}

/** What each level pays for goods of one specification: the price that it has, or its share of the order price. */
export const levelPricesOf = (levels: Level[], kept: LevelPrice[], orderPrice: Amount) =>
  levels.map(({ id: userLevelId, ...level }): LevelPrice => {
    const own = kept.find((one) => String(one.userLevelId) === String(userLevelId))
    return {
      ...level,
      ...(own && { id: own.id }),
      userLevelId,
      orderPrice: own?.orderPrice || (orderPrice ? priceOfLevel(orderPrice, level) : ''),
    }
  })

/** The price of one level tells what those pay that have none. */
export function fillLevels(levels: LevelPrice[], { orderPrice, discount }: LevelPrice) {
  if (!discount) return
  const base = Number(orderPrice) / discount
  for (const level of levels) {
    if (!level.orderPrice && level.discount) level.orderPrice = toYuan(toCents(base * level.discount))
  }
}
