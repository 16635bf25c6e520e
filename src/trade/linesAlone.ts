/**
 * What a standalone company sells of some goods, unit by unit. A unit is sold in three parts: at the normal price
 * (`normalNum`), at the special price of an activity (`activityNum`), and given for nothing (`donateNum`). `goodsNum` is the
 * first two.
 */
import type { CartGoods, Change } from './cart'
import { exact, moveBuyNum, moveByOne, type OrderRule, type Packed, stockText, unitsIn } from './quantity'

export interface AloneLine extends OrderRule {
  goodsId: number
  /** Of a unit. */
  packId?: number
  /** Of a specification. */
  specificationId?: number
  /** Its values, where goods are chosen. */
  smallNameList?: string[]
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number
  /** Of a specification, which has a stock of its own. */
  goodsStock?: number
  goodsNum: number | string
  normalNum: number | string
  activityNum: number | string
  /** Missing in carts that know no gifts. */
  donateNum?: number | string
  goodsPrice: number | string
  normalPrice: number | string
  activityPrice: number | string
  isActivity: boolean
  /** Whether the activity still runs. */
  isValid: boolean
  activityId?: number
  /** Whether a customer may buy only so many at the special price. */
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
  /** May be sold below a stock of 0. */
  supportNegative: boolean
  /** In smallest units. */
  allGoodsStock?: number
  goodsPackInfoList: AloneLine[]
  goodsSpecificationInfoList: AloneLine[]
}

/** The same goods where they are offered. */
export interface OfferedGoods extends AloneGoods, Packed {
  goodsUnit: string
  goodsSize?: string
  /** The prices are those of goods with specifications. */
  goodsPrice: number | string
  activityPrice: number | string
  isActivity: boolean
  isValid: boolean
}

export type AloneChange = Change<AloneGoods, AloneLine>

export const linesOf = (goods: AloneGoods) =>
  goods.isSpecification ? goods.goodsSpecificationInfoList : goods.goodsPackInfoList
export const idOf = ({ isSpecification }: AloneGoods, line: AloneLine) =>
  (isSpecification ? line.specificationId : line.packId)!

const countOf = ({ goodsNum, donateNum = 0 }: AloneLine) => Number(goodsNum) + Number(donateNum)

export const growthOf = ({ line, was }: AloneChange) => exact(countOf(line) - countOf(was))

export const isSpecial = (line: AloneLine) => line.isActivity && line.isValid

/** The order rule holds for each part of what is ordered; gifts have none. */
export function fitLine(change: AloneChange) {
  const { goods, line, was, field, move } = change
  if (field === 'donateNum') return moveByOne(change)
  moveBuyNum[move](line, goods, field as 'goodsNum')
  if (field !== 'goodsNum') line.goodsNum = exact(Number(was.goodsNum) + Number(line[field]) - Number(was[field]))
}

/** How many of a unit there are, besides what is ordered of the goods in other units. */
function stockFor(goods: AloneGoods, line: AloneLine) {
  if (goods.isSpecification) return line.goodsStock ?? 0
  const others = linesOf(goods).filter((other) => other.packId !== line.packId)
  const taken = others.reduce((sum, other) => sum + countOf(other) * other.unitFactor, 0)
  return goods.allGoodsStock ? unitsIn(goods.allGoodsStock - taken, line.unitFactor) : 0
}

/** What is left of offered goods besides what is ordered of them. */
export function stockLeft(goods: OfferedGoods) {
  const { isSpecification, allGoodsStock = 0 } = goods
  const left = linesOf(goods).reduce(
    (stock, line) => stock - countOf(line) * (isSpecification ? 1 : line.unitFactor),
    allGoodsStock,
  )
  return isSpecification && left > 0 ? `库存:${left}` : stockText(left, goods)
}

/** Whether more is wanted than there is. */
export const exceedsStock = (change: AloneChange) =>
  growthOf(change) > 0 && !change.goods.supportNegative && countOf(change.line) > stockFor(change.goods, change.line)

/** Whether the customer may have only so many of this. */
export function isLimited(change: AloneChange) {
  const { line, field } = change
  return (field === 'activityNum' || field === 'goodsNum') && growthOf(change) > 0 && isSpecial(line) && line.isLimit
}

/** `left` is what he may have at the special price, with what he has: 0 any quantity, less than that none. */
export const exceedsLimit = (change: AloneChange, left: number) =>
  Number(left) !== 0 && Number(change.was.activityNum) + growthOf(change) > left

/** An activity that has ended sells no more, but what was bought in it can be taken back. */
export function isOfActivity(change: AloneChange) {
  const { line, field } = change
  const isPart = field === 'activityNum' || field === 'activityPrice' || field === 'goodsNum'
  return isPart && line.isActivity && (line.isValid || growthOf(change) <= 0)
}

/** Whether all that is ordered of the unit has changed: the service parts it into normal and special itself. */
export function isOfWhole(change: AloneChange) {
  const { line, field, move } = change
  return field === 'goodsNum' && line.isActivity && (line.isValid || growthOf(change) > 0 || move === 'down')
}

/** What the service is told: the quantity as it is to be, and what has changed. */
export function tellChange(change: AloneChange, isActivity: boolean, isWhole: boolean) {
  const { goods, line, field, isPrice } = change
  const isGift = field === 'donateNum'
  const growth = growthOf(change)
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
