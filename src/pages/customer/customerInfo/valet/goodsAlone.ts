/** The goods that a standalone company offers for an order. */
import { computedGoodsSizeCompanyId } from '@/store/companySwitches'
import { userInfo } from '@/store/user'
import { checkDown, Stop } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { type Packed, stockText } from '@/trade/quantity'
import { ask, askList } from '@/utils/ask'
import { phrase } from '@/utils/util'
import { type AloneChange, type AloneGoods, type AloneLine, linesOf } from './linesAlone'
import { aloneCart, checkLine, checkStock, writeChange } from './valetAlone'

export interface OfferedGoods extends AloneGoods, Packed {
  goodsUnit: string
  goodsSize?: string
  /** The prices are those of goods with specifications. */
  goodsPrice: number | string
  activityPrice: number | string
  isActivity: boolean
  isValid: boolean
}

type Flow = ChooserFlow<OfferedGoods, AloneLine>

const orders = { 1: 'DESC', 2: 'ASC' }

/** `key` names company, customer and warehouse. */
export async function findGoods(
  key: object,
  { goodsClass, filter, ...search }: Parameters<Flow['find']>[0],
): Promise<OfferedGoods[]> {
  const { goodsPromoIdLis = [], goodsBrand, shelveType = 1, sortByPrice, sortBySaleNum } = filter
  return askList('getValetOrderGoodsInfoAlone', {
    ...key,
    ...search,
    sysUserId: userInfo().id,
    goodsTypeId: goodsClass.id ?? '',
    goodsPromoIdList: goodsPromoIdLis.map(({ id }) => id),
    goodsBrandId: goodsBrand?.id ?? '',
    shelveType,
    originType: 1,
    ...(sortByPrice && { sortPriceType: 1, sortByPrice: orders[sortByPrice] }),
    ...(sortBySaleNum && { sortSaleNumType: 1, sortBySaleNum: orders[sortBySaleNum] }),
  })
}

export function checkOffered(change: AloneChange) {
  checkDown(change)
  checkStock(change, change.goods.isSpecification ? undefined : '超出库存，无法添加')
}

export const aloneGoods: Flow = {
  ...aloneCart,
  find: (search) => findGoods(aloneCart.key(), search),
  totals: (key) => ask('getValetOrderBucketTotalInfoAlone', { ...key, sysUserId: userInfo().id }),
  none: { goodsNum: 0, normalNum: 0, activityNum: 0, donateNum: 0 },
  commodityUnit: 2,

  stock(goods) {
    const { isSpecification, allGoodsStock = 0 } = goods
    const left = linesOf(goods).reduce(
      (stock, line) =>
        stock - (Number(line.goodsNum) + Number(line.donateNum)) * (isSpecification ? 1 : line.unitFactor),
      allGoodsStock,
    )
    return isSpecification && left > 0 ? `库存:${left}` : stockText(left, goods)
  },
  note(goods) {
    const [smallest, larger] = linesOf(goods)
    const isSimple = goods.isSpecification || !larger
    return phrase`规格：${isSimple ? goods.goodsUnit : phrase`1${larger.goodsUnit}=${larger.unitFactor}${smallest.goodsUnit}`}`
  },
  price: ({ isActivity, isValid, activityPrice, goodsPrice }) => (isActivity && isValid ? activityPrice : goodsPrice),
  hasSheet: ({ isSpecification }) => isSpecification,
  mark: ({ goodsSize }) => (computedGoodsSizeCompanyId() ? goodsSize : undefined),

  fit(change) {
    const { line, field, move } = change
    if (field === 'goodsNum' && move === 'typed' && !line.goodsNum) throw new Stop() // goods leave the cart by "-"
    aloneCart.fit(change)
  },

  check: (change) => checkLine(change, checkOffered),

  write(change) {
    const { line, field, isPrice, move } = change
    if (isPrice && !(Number(line.goodsNum) > 0)) return // the price waits for a quantity
    const isActivity = field !== 'donateNum' && line.isActivity && (line.isValid || move !== 'up')
    const isPart = field === 'goodsNum' && !line.isValid && (move === 'down' || (move === 'typed' && line.isActivity))
    return writeChange(change, isActivity, !isPart)
  },
}
