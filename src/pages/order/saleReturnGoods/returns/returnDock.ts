/** What a connected company takes back from its customers. */
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, checkDown } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { moveByOne } from '@/trade/quantity'
import { remarksOf } from '@/trade/remarks'
import { ask, askList, askReply } from '@/utils/ask'
import { dockRights } from '@/utils/rights'

interface Line {
  goodsId: number
  packId: number
  unitNo: string
  unitFactor: number
  goodsNum: number | string
  goodsPrice: number | string
  /** Whether the goods may be given back. */
  isRefund?: boolean
}

export interface DockGoods extends CartGoods {
  imageUrl?: string
  bucketInfoList: Line[]
}

/** The list of goods, and a scan, call the units otherwise than the cart. */
interface Found extends Omit<DockGoods, 'bucketInfoList'> {
  goodsPackResDTOList: (Omit<Line, 'packId'> & { id: number })[]
}

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomerReturn')?.id,
  branchNo: read('selectBranch')?.branchNo,
})

const goodsOf = ({ goodsPackResDTOList, ...goods }: Found): DockGoods => ({
  ...goods,
  bucketInfoList: goodsPackResDTOList.map((line) => ({ ...line, packId: line.id, goodsNum: line.goodsNum ?? 0 })),
})

export const dockReturn: CartFlow<DockGoods, Line> = {
  kind: 'return',
  key,
  page: (params) => ask('getRefundBucketInfoDock', { ...params, sysUserId: userInfo().id }, { errAlert: false }),
  totals: (params) => ask('getRefundBucketTotalDataInfo', params),
  remove: async (params) => (await askReply('deleteRefundBucketDock', params)).msg,
  scan: (params) => askReply('scanAddRefundBucketInfoDock', { ...params, sysUserId: userInfo().id }),
  goodsOf,
  remarks: remarksOf('dock', 2, key),
  mayPrice: async () => (await dockRights()).valetRefundUpdatePrice,

  countName: '退货数量',
  picture: ({ imageUrl }) => imageUrl,
  units: ({ bucketInfoList }) =>
    bucketInfoList.map((line) => ({
      line,
      id: line.packId,
      unit: line.unitNo,
      count: 'goodsNum',
      price: 'goodsPrice',
    })),
  fit: moveByOne,
  check: checkDown,
  write({ line: { goodsId, packId, goodsNum: number, goodsPrice: refundPrice }, isPrice }) {
    if (isPrice && !(Number(number) > 0)) return // the price waits for a quantity
    return ['changeRefundBucketInfoDock', { goodsId, packId, number, refundPrice }]
  },
}

export const dockReturnable: ChooserFlow<DockGoods, Line> = {
  ...dockReturn,
  async find({ goodsClass, ...search }) {
    const params = { ...key(), ...search, searchUserId: userInfo().id, goodsTypeId: goodsClass.id }
    return (await askList<Found>('getValetReturnGoodsInfoDock', params)).map(goodsOf)
  },
  none: { goodsNum: 0 },
  price: ({ bucketInfoList }) => bucketInfoList[0].goodsPrice,
}
