/**
 * Order lines of standalone companies, one for each unit of the goods. The quantity has three parts: at the normal
 * price (`normalNum`), at the special price of an activity (`activityNum`), and free gifts (`donateNum`). `goodsNum` is
 * the sum of the first two.
 */
import type { CartGoods } from './cart'
import type { Change } from './lineFlow'
import {
  fitQuantity,
  moveByOne,
  type OrderRule,
  type Packed,
  roundQuantity,
  stockText,
  sumOf,
  unitsIn,
} from './quantity'

export interface AloneLine extends OrderRule {
  goodsId: number
  /** Id of the unit, or for goods with variants `specificationId`. */
  packId?: number
  specificationId?: number
  /** Names of a variant, such as its colour and size. Only in the goods chooser. */
  smallNameList?: string[]
  goodsUnit: string
  /** How many of the smallest unit this one contains. */
  unitFactor: number
  /** Only for variants: each has its own stock. */
  goodsStock?: number
  goodsNum?: number | string
  normalNum?: number | string
  activityNum?: number | string
  donateNum?: number | string
  goodsPrice: number | string
  normalPrice: number | string
  activityPrice: number | string
  isActivity: boolean
  /** The activity hasn't ended. */
  isValid: boolean
  activityId?: number
  /** The quantity at the special price is limited for each customer. */
  isLimit: boolean
  activityLimit?: number
  userLimit?: number
  userLimitWay?: number
  promotionId?: number
  isHave?: boolean
}

export interface AloneGoods extends CartGoods, OrderRule {
  goodsImgUrl?: string
  minUnit: string
  isSpecification: boolean
  /** Can be ordered beyond the stock. */
  supportNegative: boolean
  /** In smallest units. */
  allGoodsStock?: number
  goodsPackInfoList?: AloneLine[]
  goodsSpecificationInfoList?: AloneLine[]
}

/** Goods in the goods chooser. */
export interface OfferedGoods extends AloneGoods, Packed {
  goodsUnit: string
  goodsSize?: string
  /** This and the fields below: the price on the card of goods with variants. */
  goodsPrice: number | string
  activityPrice: number | string
  isActivity: boolean
  isValid: boolean
}

export type AloneChange = Change<AloneGoods, AloneLine>

export const orderLinesOf = (goods: AloneGoods) =>
  (goods.isSpecification ? goods.goodsSpecificationInfoList : goods.goodsPackInfoList) ?? []
export const idOf = ({ isSpecification }: AloneGoods, line: AloneLine) =>
  (isSpecification ? line.specificationId : line.packId)!

const countOf = ({ goodsNum, donateNum }: AloneLine) => sumOf(goodsNum, donateNum)

export const quantityDifference = ({ line, was }: AloneChange) => roundQuantity(countOf(line) - countOf(was))

export const isSpecial = (line: AloneLine) => line.isActivity && line.isValid

/** Applies the order rule to the part that was changed. Free gifts have no rule. */
export function fitLine(change: AloneChange) {
  const { goods, line, was, field, move } = change
  if (field === 'donateNum') return moveByOne(change)
  fitQuantity[move](line, goods, field as 'goodsNum')
  if (field !== 'goodsNum') line.goodsNum = sumOf(was.goodsNum, Number(line[field]), -Number(was[field] ?? 0))
}

/** The stock of a unit, less the quantities ordered in other units of the same goods. */
function stockFor(goods: AloneGoods, line: AloneLine) {
  if (goods.isSpecification) return line.goodsStock ?? 0
  const others = orderLinesOf(goods).filter((other) => other.packId !== line.packId)
  const ordered = sumOf(...others.map((other) => countOf(other) * other.unitFactor))
  return goods.allGoodsStock ? unitsIn(goods.allGoodsStock - ordered, line.unitFactor) : 0
}

/** The stock less the ordered quantities, as text. */
export function stockLeft(goods: OfferedGoods) {
  const { isSpecification, allGoodsStock } = goods
  const ordered = orderLinesOf(goods).map((line) => countOf(line) * (isSpecification ? 1 : line.unitFactor))
  const left = sumOf(allGoodsStock, -sumOf(...ordered))
  return isSpecification && left > 0 ? `库存:${left}` : stockText(left, goods)
}

/** Reducing a quantity is always possible, even if it stays above the stock. */
export const exceedsStock = (change: AloneChange) =>
  quantityDifference(change) > 0 &&
  !change.goods.supportNegative &&
  countOf(change.line) > stockFor(change.goods, change.line)

/** Whether the change orders goods at the special price. A typed quantity may still be too high after it was reduced. */
export const ordersSpecial = ({ line, field, move }: AloneChange) =>
  (field === 'activityNum' || field === 'goodsNum') && move !== 'down' && isSpecial(line)

/** `limit` is the most that the customer can have at the special price. 0: any quantity; below 0: none. */
export const exceedsLimit = (change: AloneChange, limit: number) =>
  Number(limit) !== 0 && sumOf(change.was.activityNum, quantityDifference(change)) > limit

/** Whether the change belongs to an activity. After its end, the quantity can only be reduced. */
export function isOfActivity(change: AloneChange) {
  const { line, field } = change
  const isPart = field === 'activityNum' || field === 'activityPrice' || field === 'goodsNum'
  return isPart && line.isActivity && (line.isValid || quantityDifference(change) <= 0)
}

/** Whether the change applies to the whole quantity: the service splits it into normal and special price itself. */
export function isOfWhole(change: AloneChange) {
  const { line, field, move } = change
  return field === 'goodsNum' && line.isActivity && (line.isValid || quantityDifference(change) > 0 || move === 'down')
}

/** The parameters that save a change: the new quantity and the difference. */
export function toChangeParams(change: AloneChange, isActivity: boolean, isWhole: boolean) {
  const { goods, line, field, isPrice } = change
  const isGift = field === 'donateNum'
  const growth = quantityDifference(change)
  const { goodsId, goodsUnit, isHave, isLimit, activityLimit, userLimit, userLimitWay } = line
  const { activityPrice, normalPrice, lessFlag, lessLimit, promotionId } = line
  return {
    goodsId,
    packId: idOf(goods, line),
    isSpecification: goods.isSpecification,
    goodsUnit,
    goodsNum: isGift ? line.donateNum : line.goodsNum,
    goodsPrice: isGift ? 0 : line.goodsPrice,
    goodsType: isGift ? 3 : isActivity ? 2 : 1,
    isDonate: isGift,
    isActivity,
    activityId: isActivity ? line.activityId : '',
    promotionId: isGift ? '' : promotionId,
    changeType: isPrice ? 1 : 2,
    changeNumType: isPrice ? undefined : growth > 0 ? 1 : 2,
    changeNum: isPrice ? '' : Math.abs(growth),
    fromType: isWhole ? 2 : 1,
    isHave,
    isLimit,
    activityLimit,
    userLimit,
    userLimitWay,
    activityPrice,
    normalPrice,
    lessFlag,
    lessLimit,
  }
}
