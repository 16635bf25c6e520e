/** Stock-in orders of standalone companies: goods that arrive in a warehouse. */

import { request } from '@/service/api'
import { hasWarehouseExtras } from '@/store/companySwitches'
import type { EditedStockIn } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import type { Status } from './documents'

/** Reasons for a stock-in order. Some companies use another name for the last one. */
export const stockInTypes = (): Record<number, string> => ({
  1: '采购入库',
  2: '退货入库',
  3: '盘点入库',
  4: '调拨入库',
  5: hasWarehouseExtras() ? '报溢入库' : '其他入库',
})

export const stockInStatuses: Record<number, Status> = {
  1: ['未审核', 'todo'],
  2: ['已审核', 'good'],
  3: ['已作废'],
}

export interface StockInOrder extends EditedStockIn {
  id: number
  sheetNo: string
  sheetStatus: number
  /** Number of the purchase. */
  associatedNo?: string
  gmtInWarehouse: string
  allInNum: number | string
  totalAmount?: number | string
  goodsInfoList?: {
    goodsId: number
    goodsName: string
    goodsImgUrl?: string
    barcode?: string
    inNum: number | string
    inWarehousePrice?: number | string
    goodsUnit: string
    /** Additional text for the quantity. */
    mediumStr?: string
    unitFactor: number
    subAmount?: number | string
  }[]
}

export const readStockIn = (sheetNo: string) =>
  request<StockInOrder>('getInWarehouseOrderDetailInfoAlone', { companyId: userInfo().companyId, sheetNo })
