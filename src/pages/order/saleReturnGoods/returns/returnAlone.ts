/** What a standalone company takes back from its customers. */
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, checkDown } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { moveByOne } from '@/trade/quantity'
import { remarksOf } from '@/trade/remarks'
import { inCart, linesOf, unitOf } from '@/trade/units'
import { ask, askList, askReply } from '@/utils/ask'

export interface AloneLine {
  goodsId: number
  /** Of a unit or a specification. */
  packId: number
  goodsUnit: string
  /** The values of a specification, which may share its unit with others. */
  smallNameList?: string[]
  unitFactor: number
  refundNum: number | string
  goodsPrice: number | string
  isSpecification?: boolean
}

export interface AloneGoods extends CartGoods {
  goodsImageUrl?: string
  /** Whether the goods may be given back. */
  isRefund?: boolean
  goodsPackInfoList?: AloneLine[]
  goodsSpecInfoList?: AloneLine[]
}

export interface OfferedGoods extends AloneGoods {
  /** Of goods with specifications. */
  goodsPrice: number | string
}

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomerReturn')?.id,
  warehouseId: read('selectBranch')?.id,
})

const goodsOf = (found: OfferedGoods): OfferedGoods =>
  inCart(found, (line: AloneLine & { goodsNum?: number }, packId) => ({
    ...line,
    packId,
    refundNum: line.goodsNum ?? 0,
  }))

export const aloneReturn: CartFlow<AloneGoods, AloneLine> = {
  kind: 'return',
  key,
  page: (params) => ask('getRefundBucketInfoAlone', params, { errAlert: false }),
  totals: (params) => ask('getRefundBucketTotalDataInfoAlone', params),
  remove: async (params) => (await askReply('deleteRefundBucketInfoAlone', params)).msg,
  scan: (params) => askReply('scanAddRefundBucketInfoAlone', params),
  goodsOf,
  remarks: remarksOf('alone', 2, key),
  mayPrice: async () => true,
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
  fit(change) {
    moveByOne(change)
    const { line, move } = change
    if (move !== 'typed') line.refundNum = Number(line.refundNum).toFixed(2)
  },
  check: checkDown,
  write({ goods: { isSpecification }, line: { goodsId, packId, refundNum, goodsPrice: refundPrice }, isPrice }) {
    if (isPrice && !(Number(refundNum) > 0)) return // the price waits for a quantity
    const specificationId = isSpecification ? packId : undefined
    const params = { goodsId, packId, specificationId, isSpecification, refundNum, refundPrice }
    return ['changeRefundBucketInfoAlone', params]
  },
}

/** `of` names company, customer and warehouse. */
export async function findReturnable(of: object, { goodsClass, ...search }: Parameters<Flow['find']>[0]) {
  const params = { ...of, ...search, searchUserId: userInfo().id, goodsTypeId: goodsClass.id }
  const list = await askList('getValetReturnGoodsInfoAlone', params)
  return list.map(goodsOf)
}

type Flow = ChooserFlow<OfferedGoods, AloneLine>

export const aloneReturnable: Flow = {
  ...aloneReturn,
  find: (search) => findReturnable(key(), search),
  none: { refundNum: 0 },
  price: (goods) => (goods.isSpecification ? goods.goodsPrice : linesOf(goods)[0].goodsPrice),
  hasSheet: (goods) => goods.isSpecification || linesOf(goods).length > 1,
}
