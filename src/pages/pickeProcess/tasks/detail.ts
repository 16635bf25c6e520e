/** A sort order with its goods, as the screens before and after picking show it. */
import { showToast } from 'vant'
import { open } from '@/shell/stack'
import { computedLocationMapCompanyId } from '@/store/companySwitches'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import { phrase } from '@/utils/util'

export interface SortedGoods {
  goodsName: string
  goodsImageUrl?: string
  barcode?: string
  /** The unit, or the specification: that is no unit of quantities. */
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

export const countOf = ({ goodsUnit, isSpecification }: SortedGoods, count?: number | string) =>
  phrase`${count ?? 0}${isSpecification ? '' : goodsUnit}`

export const sizeOf = ({ goodsCount, goodsTotalNum }: SortOrder) => phrase`共${goodsCount}种${goodsTotalNum}个商品`

/** Where in the warehouse the goods of an order lie. */
export function openLocationMap(sortId: number) {
  if (computedLocationMapCompanyId()) open('/pages/home/storageLocationMap', { sortId })
  else showToast('敬请期待')
}
