/** What the editor of a standalone company's goods hands to the screens of its parts, and gets back. */

/** Where something lies, and where more of it is kept. */
export interface Places {
  locationId?: number
  /** Area and location, joined by "_". */
  locationIdName?: string
  extraLocationId?: number
  extraLocationName?: string
}

/** How much of something customers of a level may order: any quantity, multiples of `lessLimit`, or at least that. */
export type OrderRule = 1 | 2 | 3

/** What customers of a level pay for a unit. */
export interface UnitLevel {
  /** Of the stored price, if there is one. */
  id?: number | ''
  userLevelId: number
  levelName: string
  discount?: number
  price: number | string
  /** The app has worked the price out. */
  follows?: boolean
  lessFlag: OrderRule
  /** In smallest units, the same for every unit. */
  lessLimit: number | string
}

export type UnitPrice = 'orderPrice' | 'inPrice' | 'marketPrice' | 'memberPrice'

/**
 * A unit in which goods are sold. The first is the smallest. None that has a name is ever taken away or moved, so that its
 * index tells it from the others.
 */
export interface GoodsUnit extends Places {
  /** Empty until the service knows the unit. */
  id?: number | ''
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number | string
  isShow: boolean
  isLarge?: boolean
  barcode?: string
  /** What customers pay; missing until prices have been set. */
  orderPrice?: number | string
  /** What the company pays. */
  inPrice?: number | string
  marketPrice?: number | string
  memberPrice?: number | string
  /** The app has worked these out from the smallest unit. */
  follows?: { [price in UnitPrice]?: boolean }
  orderPriceList?: UnitLevel[]
}

export interface SpecificationValue {
  id?: number
  smallSpecificationId: number
  smallSpecificationName: string
}

/** What goods differ in, such as a colour, with the values in which they come. Only what stored goods have has an `id`. */
export interface Specification {
  id?: number
  largeSpecificationId: number
  largeSpecificationName: string
  largeSpecificationSort?: number
  smallSpecificationInfoMapList: SpecificationValue[]
}

/** What customers of a level pay for goods of one specification. */
export interface LevelPrice {
  id?: number | ''
  userLevelId: number
  levelName: string
  discount?: number
  orderPrice?: number | string
  /** The app has worked the price out. */
  follows?: boolean
}

export interface GoodsParts {
  /** Which part has come back: units, tags or prices. */
  type?: 1 | 3 | 4
  goodsUnitList?: GoodsUnit[]
  goodsPromotionList?: { id: number | string; goodsPromoName?: string }[]
  orderPriceList?: GoodsUnit[]
}
