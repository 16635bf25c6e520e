/** The goods chooser of a valet order in a standalone company. */

import { request, requestList } from '@/service/api'
import { showsGoodsSize } from '@/store/companySwitches'
import { userInfo } from '@/store/user'
import { checkOffered, findChanged } from '@/trade/cart/cartAlone'
import { type ChooserFlow, copyCartLines } from '@/trade/cart/chooser'
import { RefusedChange } from '@/trade/cart/lineFlow'
import { type AloneLine, type OfferedGoods, orderLinesOf, stockLeft } from '@/trade/cart/linesAlone'
import { phrase } from '@/utils/text'
import { aloneValetCart, checkAloneLine, writeChange } from './valetAlone'

type Flow = ChooserFlow<OfferedGoods, AloneLine>

const orders = { 1: 'DESC', 2: 'ASC' }

/** `key` contains the ids of company, customer and warehouse. */
export async function findValetGoods(
  key: object,
  { goodsClass, filter, ...search }: Parameters<Flow['find']>[0],
): Promise<OfferedGoods[]> {
  const { goodsPromoIdLis = [], goodsBrand, shelveType = 1, sortByPrice, sortBySaleNum } = filter
  return requestList('getValetOrderGoodsInfoAlone', {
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

export const aloneValetGoods: Flow = {
  ...aloneValetCart,
  find: (search) => findValetGoods(aloneValetCart.key(), search),
  totals: (key) => request('getValetOrderBucketTotalInfoAlone', { ...key, sysUserId: userInfo().id }),
  none: { goodsNum: 0, normalNum: 0, activityNum: 0, donateNum: 0 },
  commodityUnit: 2,

  stock: stockLeft,
  note(goods) {
    const [smallest, larger] = orderLinesOf(goods)
    const isSimple = goods.isSpecification || !larger
    return phrase`规格：${isSimple ? goods.goodsUnit : phrase`1${larger.goodsUnit}=${larger.unitFactor}${smallest.goodsUnit}`}`
  },
  price: ({ isActivity, isValid, activityPrice, goodsPrice }) => (isActivity && isValid ? activityPrice : goodsPrice),
  hasSheet: ({ isSpecification }) => isSpecification,
  mark: ({ goodsSize }) => (showsGoodsSize() ? goodsSize : undefined),

  emptied: (field) => (field === 'donateNum' ? 0 : undefined),
  fit(change) {
    const { line, field, move } = change
    if (field === 'goodsNum' && move === 'typed' && !line.goodsNum) throw new RefusedChange() // only the "-" button removes goods
    aloneValetCart.fit(change)
  },

  check: (change) => checkAloneLine(change, checkOffered, true), // the goods list may leave out `isLimit`

  write(change) {
    const { line, field, isPrice, move } = change
    if (isPrice && !(Number(line.goodsNum) > 0)) return // the price is saved with the first quantity
    const isActivity = field !== 'donateNum' && line.isActivity && (line.isValid || move !== 'up')
    const isPart = field === 'goodsNum' && !line.isValid && (move === 'down' || (move === 'typed' && line.isActivity))
    return writeChange(change, isActivity, !isPart)
  },
  answer({ goods }, data) {
    const changed = findChanged(goods, data)
    if (!changed) return
    copyCartLines(aloneValetGoods, [goods as OfferedGoods], [changed])
    goods.allGoodsStock = changed.allGoodsStock
  },
}
