/** Details of a picking order, shared by the screens before and after picking. */
import { showToast } from 'vant'
import { request } from '@/service/api'
import { open } from '@/shell/stack'
import { hasLocationMap } from '@/store/companySwitches'
import type { PickingOrder } from '@/store/pickingOrder'
import { userInfo } from '@/store/user'
import type { GoodsEntry } from '@/trade/documents/documents'
import { phrase } from '@/utils/text'

export interface PickingGoods {
  goodsName: string
  goodsImageUrl?: string
  barcode?: string
  /** The unit. With `isSpecification` a variant such as a colour: then quantities are shown without it. */
  goodsUnit: string
  isSpecification?: boolean
  /** Sold in whole packs. */
  isLarge?: boolean
  locationName?: string
  locationCode?: string
  goodsNum: number | string
  pickedNum?: number | string
  reviewNum?: number | string
  isOutOfStock?: boolean
  outOfStock?: number
}

export interface PickingOrderDetail extends PickingOrder {
  gmtModified: string
  /** 3: picked. */
  sortStatus?: number
  goodsInfoList: PickingGoods[]
}

export async function loadPickingOrder(sheetNo?: string) {
  const order = await request<PickingOrderDetail>('getSortingDetailInfo', { companyId: userInfo().companyId, sheetNo })
  return order && { ...order, goodsInfoList: order.goodsInfoList ?? [] }
}

type UnitInfo = Pick<PickingGoods, 'goodsUnit' | 'isSpecification'>
export const quantityText = ({ goodsUnit, isSpecification }: UnitInfo, count?: number | string) =>
  phrase`${count ?? 0}${isSpecification ? '' : goodsUnit}`

/** Quantities to pick and picked, with their labels. */
export const pickedCounts = (line: PickingGoods): [string, string][] => [
  ['应拣：', quantityText(line, line.goodsNum)],
  ['实拣：', quantityText(line, line.pickedNum)],
]

/** Converts a line for <DocumentDetail>. Screens differ in the label of the unit and the field with the location. */
export const toGoodsEntry = (
  line: PickingGoods,
  tag: string | false | undefined,
  counts: GoodsEntry['counts'],
  unitLabel = '单位/规格',
  location = line.locationName,
): GoodsEntry => ({
  goodsName: line.goodsName,
  picture: line.goodsImageUrl,
  tag: tag || undefined,
  counts,
  notes: [phrase`条形码：${line.barcode}`, phrase`${unitLabel}：${line.goodsUnit}`, phrase`库位：${location}`],
})

export const goodsCountText = ({ goodsCount, goodsTotalNum }: PickingOrder) =>
  phrase`共${goodsCount}种${goodsTotalNum}个商品`

/** Opens a map with the storage locations of an order's goods. */
export function openLocationMap(sortId: number) {
  if (hasLocationMap()) open('/pages/home/storageLocationMap', { sortId })
  else showToast('敬请期待')
}
