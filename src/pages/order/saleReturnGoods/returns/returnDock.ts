/** Returns from customers, in connected companies. */

import { request, requestList, requestReply } from '@/service/api'
import { loadDockRights } from '@/service/rights'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, requestCart } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { checkDown } from '@/trade/cart/lineFlow'
import { moveByOne } from '@/trade/cart/quantity'
import { remarksOf } from '@/trade/cart/remarks'

interface Line {
  goodsId: number
  packId: number
  unitNo: string
  unitFactor: number
  goodsNum?: number | string
  goodsPrice: number | string
  /** The goods can be returned. */
  isRefund?: boolean
}

export interface DockReturnGoods extends CartGoods {
  imageUrl?: string
  bucketInfoList?: Line[]
}

/** The goods list and the scan use other field names for units than the cart. */
interface FoundGoods extends Omit<DockReturnGoods, 'bucketInfoList'> {
  goodsPackResDTOList?: (Omit<Line, 'packId'> & { id: number })[]
}

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomerReturn')?.id,
  branchNo: read('selectBranch')?.branchNo,
})

const goodsOf = ({ goodsPackResDTOList, ...goods }: FoundGoods): DockReturnGoods => ({
  ...goods,
  bucketInfoList: goodsPackResDTOList?.map((line) => ({ ...line, packId: line.id, goodsNum: line.goodsNum ?? 0 })),
})

export const dockReturnCart: CartFlow<DockReturnGoods, Line> = {
  kind: 'return',
  key,
  page: (params) => requestCart('getRefundBucketInfoDock', { ...params, sysUserId: userInfo().id }),
  totals: (params) => request('getRefundBucketTotalDataInfo', params),
  remove: async (params) => (await requestReply('deleteRefundBucketDock', params)).msg,
  scan: (params) => requestReply('scanAddRefundBucketInfoDock', { ...params, sysUserId: userInfo().id }),
  goodsOf,
  remarks: remarksOf('dock', 2, key),
  canChangePrices: async () => (await loadDockRights()).valetRefundUpdatePrice,

  countName: '退货数量',
  picture: ({ imageUrl }) => imageUrl,
  units: ({ bucketInfoList = [] }) =>
    bucketInfoList.map((line) => ({
      line,
      id: line.packId,
      unit: line.unitNo,
      count: 'goodsNum',
      price: 'goodsPrice',
    })),
  hidesEmpty: true,
  fit: moveByOne,
  check: checkDown,
  write({ line: { goodsId, packId, goodsNum: number, goodsPrice: refundPrice }, isPrice }) {
    if (isPrice && !(Number(number) > 0)) return // the price is sent later, with the quantity
    return ['changeRefundBucketInfoDock', { goodsId, packId, number, refundPrice }]
  },
}

export const dockReturnGoods: ChooserFlow<DockReturnGoods, Line> = {
  ...dockReturnCart,
  async find({ goodsClass, ...search }) {
    const params = { ...key(), ...search, searchUserId: userInfo().id, goodsTypeId: goodsClass.id }
    return (await requestList<FoundGoods>('getValetReturnGoodsInfoDock', params)).map(goodsOf)
  },
  none: { goodsNum: 0 },
  price: (goods) => dockReturnCart.units(goods)[0].line.goodsPrice,
}
