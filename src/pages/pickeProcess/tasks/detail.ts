/** A sort order with its goods, as the screens before and after picking show it. */
import { showToast } from 'vant'
import { open } from '@/shell/stack'
import { computedLocationMapCompanyId } from '@/store/companySwitches'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'
import type { GoodsEntry } from '@/trade/documents'
import { ask } from '@/utils/ask'
import { phrase } from '@/utils/util'

export interface SortedGoods {
  goodsName: string
  goodsImageUrl?: string
  barcode?: string
  /** The unit, or a specification such as a colour: that is no unit of quantities. */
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

export interface SortOrderDetail extends SortOrder {
  gmtModified: string
  /** 3 picked. */
  sortStatus?: number
  goodsInfoList: SortedGoods[]
}

export const readSortOrder = (sheetNo?: string) =>
  ask<SortOrderDetail>('getSortingDetailInfo', { companyId: userInfo().companyId, sheetNo })

type Measured = Pick<SortedGoods, 'goodsUnit' | 'isSpecification'>
export const countOf = ({ goodsUnit, isSpecification }: Measured, count?: number | string) =>
  phrase`${count ?? 0}${isSpecification ? '' : goodsUnit}`

/** What was to be picked, and what was. */
export const picksOf = (line: SortedGoods): [string, string][] => [
  ['应拣：', countOf(line, line.goodsNum)],
  ['实拣：', countOf(line, line.pickedNum)],
]

/** Goods as the details of an order show them. They call size and place by different names. */
export const entryOf = (
  line: SortedGoods,
  tag: string | false | undefined,
  counts: GoodsEntry['counts'],
  size = '单位/规格',
  place = line.locationName,
): GoodsEntry => ({
  goodsName: line.goodsName,
  picture: line.goodsImageUrl,
  tag: tag || undefined,
  counts,
  notes: [phrase`条形码：${line.barcode}`, phrase`${size}：${line.goodsUnit}`, phrase`库位：${place}`],
})

export const sizeOf = ({ goodsCount, goodsTotalNum }: SortOrder) => phrase`共${goodsCount}种${goodsTotalNum}个商品`

/** Where in the warehouse the goods of an order lie. */
export function openLocationMap(sortId: number) {
  if (computedLocationMapCompanyId()) open('/pages/home/storageLocationMap', { sortId })
  else showToast('敬请期待')
}
