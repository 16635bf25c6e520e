/** Data that the goods editor of standalone companies exchanges with its sub-screens. */

/** The storage location, and a second one for additional stock. */
export interface Places {
  locationId?: number
  /** Area and location, separated by "_". */
  locationIdName?: string
  extraLocationId?: number
  extraLocationName?: string
}

/** Quantities that customers may order: 1 any, 2 multiples of `lessLimit`, 3 at least `lessLimit`. */
export type OrderRuleType = 1 | 2 | 3

/** Price and order rule of a unit for one customer level. */
export interface UnitLevel {
  /** Id of the saved price, if there is one. */
  id?: number | ''
  userLevelId: number
  levelName: string
  discount?: number
  price: number | string
  lessFlag: OrderRuleType
  /** In smallest units, the same for all units. */
  lessLimit: number | string
}

export type UnitPrice = 'inPrice' | 'marketPrice' | 'memberPrice'

/**
 * A unit in which goods are sold. The first one is the smallest. Units with a name are never removed or moved, so their
 * index identifies them.
 */
export interface GoodsUnit extends Places {
  /** Empty for a new unit. */
  id?: number | ''
  goodsUnit: string
  /** How many of the smallest unit it contains. */
  unitFactor: number | string
  isShow: boolean
  isLarge?: boolean
  barcode?: string
  /** Sales price. Undefined until prices have been set. */
  orderPrice?: number | string
  /** Purchase price. */
  inPrice?: number | string
  marketPrice?: number | string
  memberPrice?: number | string
  /** Prices that are calculated from those of the smallest unit. */
  follows?: { [price in UnitPrice]?: boolean }
  orderPriceList?: UnitLevel[]
}

export interface SpecificationValue {
  id?: number
  smallSpecificationId: number
  smallSpecificationName: string
}

/** A property in which goods differ, such as the colour, with its values. Only saved ones have an `id`. */
export interface Specification {
  id?: number
  largeSpecificationId: number
  largeSpecificationName: string
  largeSpecificationSort?: number
  smallSpecificationInfoMapList: SpecificationValue[]
}

/** Price of one variant for one customer level. */
export interface LevelPrice {
  id?: number | ''
  userLevelId: number
  levelName: string
  discount?: number
  orderPrice?: number | string
  /** The price was calculated, and is updated with its source. */
  follows?: boolean
}

export interface GoodsParts {
  /** What the sub-screen has changed: 1 units, 3 tags, 4 prices. */
  type?: 1 | 3 | 4
  goodsUnitList?: GoodsUnit[]
  goodsPromotionList?: { id: number | string; goodsPromoName?: string }[]
  orderPriceList?: GoodsUnit[]
}
