/** Outbound orders that have left the warehouse but aren't shipped yet. */

import { requestList } from '@/service/api'
import { userInfo } from '@/store/user'

interface UnshippedOrder {
  id: number
  sheetNo: string
  warehouseName: string
  gmtOutWarehouse: string
  goodsInfoList?: {
    goodsName: string
    goodsCode?: string
    barcode?: string
    goodsImgUrl?: string
    outNum: number
    goodsUnit: string
  }[]
}

/** `filter` is a sales order (`fromType` 1, `orderNo`) or a single outbound order (`fromType` 2, `sheetNo`). */
export const loadUnshipped = (filter: object) =>
  requestList<UnshippedOrder>('getOutOrderToDeliveryInfoAlone', { companyId: userInfo().companyId, ...filter })
