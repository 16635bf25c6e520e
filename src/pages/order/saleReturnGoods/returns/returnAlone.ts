/** Returns from customers, in standalone companies. */

import { request, requestList, requestReply } from '@/service/api'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, requestCart } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { checkDown } from '@/trade/cart/lineFlow'
import { moveByOne } from '@/trade/cart/quantity'
import { remarksOf } from '@/trade/cart/remarks'
import { linesOf, toCartGoods, unitOf } from '@/trade/cart/units'

export interface ReturnLine {
  goodsId: number
  /** Id of the unit, or of a variant such as a colour. */
  packId: number
  goodsUnit: string
  /** Names of a variant, such as its colour. Several variants can have the same unit. */
  smallNameList?: string[]
  unitFactor: number
  refundNum?: number | string
  goodsPrice: number | string
  isSpecification?: boolean
}

export interface ReturnGoods extends CartGoods {
  goodsImageUrl?: string
  /** The goods can be returned. */
  isRefund?: boolean
  goodsPackInfoList?: ReturnLine[]
  goodsSpecInfoList?: ReturnLine[]
}

export interface ReturnableGoods extends ReturnGoods {
  /** Only used for goods with variants. */
  goodsPrice: number | string
}

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomerReturn')?.id,
  warehouseId: read('selectBranch')?.id,
})

const goodsOf = (item: ReturnableGoods): ReturnableGoods =>
  toCartGoods(item, (line: ReturnLine & { goodsNum?: number }, packId) => ({
    ...line,
    packId,
    refundNum: line.goodsNum ?? 0,
  }))

export const aloneReturnCart: CartFlow<ReturnGoods, ReturnLine> = {
  kind: 'return',
  key,
  page: (params) => requestCart('getRefundBucketInfoAlone', params),
  totals: (params) => request('getRefundBucketTotalDataInfoAlone', params),
  remove: async (params) => (await requestReply('deleteRefundBucketInfoAlone', params)).msg,
  scan: (params) => requestReply('scanAddRefundBucketInfoAlone', params),
  goodsOf,
  remarks: remarksOf('alone', 2, key),
  canChangePrices: async () => true,
  commodityUnit: 3,

  countName: '退货数量',
  picture: ({ goodsImageUrl }) => goodsImageUrl,
  units: (goods) =>
    linesOf(goods).map((line) => ({
      line,
      id: line.packId,
      unit: unitOf(line),
      count: 'refundNum',
      price: 'goodsPrice',
    })),
  hidesEmpty: true,
  fit(change) {
    moveByOne(change)
    const { line, move } = change
    if (move !== 'typed') line.refundNum = Number(line.refundNum).toFixed(2)
  },
  check: checkDown,
  write({ goods: { isSpecification }, line: { goodsId, packId, refundNum, goodsPrice: refundPrice }, isPrice }) {
    if (isPrice && !(Number(refundNum) > 0)) return // the price is sent later, with the quantity
    const specificationId = isSpecification ? packId : undefined
    const params = { goodsId, packId, specificationId, isSpecification, refundNum, refundPrice }
    return ['changeRefundBucketInfoAlone', params]
  },
}

/** `cartKey` contains company, customer and warehouse. */
export async function findReturnable(cartKey: object, { goodsClass, ...search }: Parameters<Flow['find']>[0]) {
  const params = { ...cartKey, ...search, searchUserId: userInfo().id, goodsTypeId: goodsClass.id }
  const list = await requestList('getValetReturnGoodsInfoAlone', params)
  return list.map(goodsOf)
}

type Flow = ChooserFlow<ReturnableGoods, ReturnLine>

export const aloneReturnGoods: Flow = {
  ...aloneReturnCart,
  find: (search) => findReturnable(key(), search),
  none: { refundNum: 0 },
  price: (goods) => (goods.isSpecification ? goods.goodsPrice : linesOf(goods)[0].goodsPrice),
  hasSheet: (goods) => goods.isSpecification || linesOf(goods).length > 1,
}
