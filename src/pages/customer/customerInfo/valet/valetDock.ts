/** The cart of a valet order in a connected company. */

import { request } from '@/service/api'
import { loadDockRights } from '@/service/rights'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, type CartRow, requestCart } from '@/trade/cart/cart'
import { type Change, checkDown, RefusedChange } from '@/trade/cart/lineFlow'
import { fitQuantity, moveByOne, type OrderRule, sumOf, unitsIn } from '@/trade/cart/quantity'
import { remarksOf } from '@/trade/cart/remarks'
import { phrase } from '@/utils/text'

export interface DockLine extends OrderRule {
  goodsId: number
  packId: number
  unitNo: string
  /** How many smallest units this unit contains. */
  packNum: number
  goodsNum?: number | string
  donateNum?: number | string
  goodsPrice: number | string
  isDonate: boolean
  isActivity: boolean
  activityId?: number
  isHave?: boolean
  promotionId?: number
  brandRemitId?: number
}

export interface DockGoods extends CartGoods, OrderRule {
  imageUrl?: string
  minGoodsUnit: string
  /** True if orders can't exceed the stock. */
  isSupportVirtual: boolean
  /** In smallest units. */
  goodsStock?: number
  newBucketGoodsPackResDTOList?: DockLine[]
}

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomer')?.id,
  branchNo: read('selectBranchOrder')?.branchNo,
})

const unitOf = (line: DockLine, { minGoodsUnit }: DockGoods): CartRow<DockLine> => ({
  line,
  id: line.packId,
  unit: line.unitNo,
  pack: phrase`${line.packNum}${minGoodsUnit}${line.unitNo === minGoodsUnit ? '' : phrase`/${line.unitNo}`}`,
  count: 'goodsNum',
  price: 'goodsPrice',
  gift: 'donateNum',
})

const unitsOf = (goods: DockGoods) => (goods.newBucketGoodsPackResDTOList ?? []).map((line) => unitOf(line, goods))

export const noStock = '暂无库存，无法添加'

/** Checks the stock for each unit alone, regardless of the quantities in other units. */
export function checkDockLine(
  change: Change<DockGoods, DockLine>,
  stockError = noStock,
  typedGiftError = '超出库存无法添加',
) {
  const { goods, line, was, field, isPrice, move } = change
  if (isPrice) return
  checkDown(change)
  if (!goods.isSupportVirtual || Number(line[field]) <= Number(was[field])) return
  if (sumOf(line.goodsNum, line.donateNum) <= unitsIn(goods.goodsStock, line.packNum)) return
  throw new RefusedChange(field === 'donateNum' && move === 'typed' ? typedGiftError : stockError)
}

export const dockValetCart: CartFlow<DockGoods, DockLine> = {
  kind: 'order',
  key,
  page: (params) => requestCart('getNewValetOrderBucketList', { ...params, sysUserId: userInfo().id }),
  totals: (params) => request('getNewValetOrderBucketListSummary', params),
  async remove(params) {
    await request('deleteNewValetOrderBucket', params)
    return '删除成功！'
  },
  remarks: remarksOf('dock', 1, key),
  async canChangePrices() {
    return (await loadDockRights()).valetOrderUpdatePrice
  },

  countName: '订货数量',
  picture: ({ imageUrl }) => imageUrl,
  units: unitsOf,
  rows(goods) {
    const units = unitsOf(goods)
    const gifts = units.filter(({ line }) => line.isDonate && Number(line.donateNum))
    return [
      ...units.filter(({ line }) => Number(line.goodsNum)),
      ...gifts.map((unit) => ({ ...unit, count: 'donateNum' as const, price: undefined })),
    ]
  },

  fit(change) {
    const { goods, line, field, move } = change
    if (field !== 'donateNum') return fitQuantity[move](line, goods, 'goodsNum')
    moveByOne(change)
    line.isDonate = true
  },

  check: (change) => checkDockLine(change),

  write({ line, field, isPrice }) {
    if (isPrice && !Number(line.goodsNum)) return // the price is saved with the first quantity
    const isDonate = field === 'donateNum'
    const { goodsId, packId, unitNo, isActivity, activityId, isHave, promotionId, brandRemitId } = line
    const sent = isDonate
      ? { goodsNum: line.donateNum, goodsPrice: 0, goodsType: 3 }
      : { goodsNum: line.goodsNum, goodsPrice: line.goodsPrice, goodsType: isActivity ? 2 : 1 }
    const params = { goodsId, packId, goodsUnit: unitNo, isDonate, activityId, isHave, promotionId, brandRemitId }
    return ['updateNewValetOrderBucketNum', { ...params, ...sent }]
  },
}
