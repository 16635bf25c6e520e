/**
 * The cart of a valet order in a standalone company. A unit is sold in three parts: at the normal price (`normalNum`), at
 * the special price of an activity (`activityNum`), and given for nothing (`donateNum`). `goodsNum` is the first two.
 */
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import { type CartFlow, type CartGoods, type CartRow, type Change, Stop } from '@/utils/cart'
import { exact, moveBuyNum, moveByOne, type OrderRule, unitsIn } from '@/utils/quantity'
import { remarksOf } from '@/utils/remarks'
import { submitPop } from '@/utils/submitPop'

export interface AloneLine extends OrderRule {
  goodsId: number
  /** Of a unit. */
  packId?: number
  /** Of a specification. */
  specificationId?: number
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number
  /** Of a specification, which has a stock of its own. */
  goodsStock?: number
  goodsNum: number | string
  normalNum: number | string
  activityNum: number | string
  donateNum: number | string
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

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomer')?.id,
  warehouseId: read('selectBranchOrder')?.id,
})

const linesOf = (goods: AloneGoods) =>
  goods.isSpecification ? goods.goodsSpecificationInfoList : goods.goodsPackInfoList
const idOf = ({ isSpecification }: AloneGoods, line: AloneLine) =>
  (isSpecification ? line.specificationId : line.packId)!

const countOf = (line: AloneLine) => Number(line.goodsNum) + Number(line.donateNum)

/** How many of a unit there are, besides what is ordered of the goods in other units. */
function stockFor(goods: AloneGoods, line: AloneLine) {
  if (goods.isSpecification) return line.goodsStock ?? 0
  const others = linesOf(goods).filter((other) => other.packId !== line.packId)
  const taken = others.reduce((sum, other) => sum + countOf(other) * other.unitFactor, 0)
  return goods.allGoodsStock ? unitsIn(goods.allGoodsStock - taken, line.unitFactor) : 0
}

const isSpecial = (line: AloneLine) => line.isActivity && line.isValid

function unitsOf(goods: AloneGoods) {
  const { isSpecification, minUnit } = goods
  return linesOf(goods).map((line): CartRow<AloneLine> => {
    const { goodsUnit, unitFactor } = line
    const pack = `${unitFactor}${minUnit}${goodsUnit === minUnit ? '' : `/${goodsUnit}`}`
    return {
      line,
      id: idOf(goods, line),
      unit: goodsUnit,
      pack: isSpecification ? goodsUnit : pack,
      count: 'goodsNum',
      price: isSpecial(line) ? 'activityPrice' : 'goodsPrice',
      gift: 'donateNum',
    }
  })
}

export type AloneChange = Change<AloneGoods, AloneLine>

export const growthOf = ({ line, was }: AloneChange) => exact(countOf(line) - countOf(was))

export function checkStock(change: AloneChange, noStock = '暂无库存，无法添加') {
  const { goods, line, field, move } = change
  if (growthOf(change) <= 0 || goods.supportNegative || countOf(line) <= stockFor(goods, line)) return
  throw new Stop(field === 'donateNum' && move === 'typed' ? '超出库存无法添加' : noStock)
}

/** The user is asked before he orders more at a special price than the customer may have. */
async function checkLimit(change: AloneChange) {
  const { goods, line, was, field } = change
  const growth = growthOf(change)
  if (growth <= 0 || !isSpecial(line) || !line.isLimit || field === 'normalNum' || field === 'donateNum') return
  const { goodsId, activityId, activityLimit, userLimit, userLimitWay } = line
  const left = await ask<number>('getActivityGoodsLeftLimitAlone', {
    ...key(),
    sysUserId: userInfo().id,
    goodsId,
    activityId,
    packId: idOf(goods, line),
    activityLimit,
    userLimit,
    userLimitWay,
    isSpecification: goods.isSpecification,
  })
  if (!left || Number(was.activityNum) + growth <= left) return
  if (!(await submitPop({ content: '超出商品限购,是否以普通商品加入购物车?' }))) throw new Stop()
}

/** Stock is checked by the screen's own measure. */
export async function checkLine(change: AloneChange, check: (change: AloneChange) => void = checkStock) {
  const { line, field, isPrice } = change
  if (isPrice) {
    // The special price of an activity that has ended can't be changed.
    if (Number(line[field]) && (field === 'goodsPrice' || isSpecial(line))) return
    throw new Stop()
  }
  if (field === 'activityNum' && !line.isActivity) throw new Stop()
  check(change)
  await checkLimit(change)
}

/**
 * The service is told the quantity as it is to be, and what has changed: the whole of an order, or one of its parts. It
 * parts the whole into normal and special itself.
 */
export function writeChange(
  change: AloneChange,
  isActivity: boolean,
  isWhole: boolean,
): [api: 'updateValetOrderBucketInfoAlone', params: Record<string, unknown>] {
  const { goods, line, field, isPrice } = change
  const isGift = field === 'donateNum'
  const growth = growthOf(change)
  const { goodsId, goodsUnit, isHave, isLimit, activityLimit, userLimit, userLimitWay } = line
  const { activityPrice, normalPrice, lessFlag, lessLimit, promotionId } = line
  return [
    'updateValetOrderBucketInfoAlone',
    {
      sysUserId: userInfo().id,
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
    },
  ]
}

export const aloneCart: CartFlow<AloneGoods, AloneLine> = {
  key,
  page: (params) => ask('getValetOrderBucketInfoAlone', { ...params, sysUserId: userInfo().id }, { errAlert: false }),
  totals: (params) => ask('getValetOrderBucketTotalInfoAlone', params),
  async remove(params) {
    await ask('deleteValetOrderBucketInfoAlone', params)
    return '删除成功！'
  },
  remarks: remarksOf('alone', 1, key),
  async mayPrice() {
    const { companyId, roleId } = userInfo()
    return (await ask('getPowerInfoByUserAlone', { companyId, roleId, type: 2, place: 2 })).freePriceAdjustment
  },

  picture: ({ goodsImgUrl }) => goodsImgUrl,
  units: unitsOf,
  rows(goods) {
    const rowsOf = (count: keyof AloneLine, price?: keyof AloneLine, tag?: (line: AloneLine) => string) =>
      unitsOf(goods)
        .filter(({ line }) => line[count])
        .map((row) => ({ ...row, unit: goods.isSpecification ? '' : row.unit, count, price, tag: tag?.(row.line) }))
    return [
      ...rowsOf('normalNum', 'goodsPrice'),
      ...rowsOf('activityNum', 'activityPrice', ({ isValid }) => (isValid ? '特' : '失效')),
      ...rowsOf('donateNum'),
    ]
  },

  fit({ goods, line, was, field, move }) {
    if (field === 'donateNum') {
      line.donateNum = moveByOne(Number(line.donateNum), move)
      return
    }
    moveBuyNum[move](line, goods, field as 'goodsNum')
    if (field !== 'goodsNum') line.goodsNum = exact(Number(was.goodsNum) + Number(line[field]) - Number(was[field]))
  },

  check: (change) => checkLine(change),

  write(change) {
    const { line, field, move } = change
    const growth = growthOf(change)
    const isNormal = field === 'donateNum' || field === 'normalNum' || field === 'goodsPrice'
    // An activity that has ended sells no more, but what was bought in it can be taken back.
    const isActivity = !isNormal && line.isActivity && (line.isValid || growth <= 0)
    const isWhole = field === 'goodsNum' && line.isActivity && (line.isValid || growth > 0 || move === 'down')
    return writeChange(change, isActivity, isWhole)
  },

  answer: ({ goods }, changed: AloneGoods[]) => void Object.assign(goods, changed?.[0]),
}
