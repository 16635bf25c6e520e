/** Stock-in orders: goods that have come into a warehouse of a standalone company, or are about to. */
import { computedLimitCompanyId } from '@/store/companySwitches'
import type { EditedStockIn } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import type { Status } from './documents'

/** Why goods come in. Some companies have a name of their own for the last reason. */
export const stockInTypes = (): Record<number, string> => ({
  1: '采购入库',
  2: '退货入库',
  3: '盘点入库',
  4: '调拨入库',
  5: computedLimitCompanyId() ? '报溢入库' : '其他入库',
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
  /** The purchase that it belongs to. */
  associatedNo?: string
  gmtInWarehouse: string
  allInNum: number | string
  totalAmount?: number | string
  goodsInfoList: {
    goodsId: number
    goodsName: string
    goodsImgUrl?: string
    barcode?: string
    inNum: number | string
    inWarehousePrice?: number | string
    goodsUnit: string
    /** What else there is to say about the quantity. */
    mediumStr?: string
    unitFactor: number
    subAmount?: number | string
  }[]
}

export const readStockIn = (sheetNo: string) =>
  ask<StockInOrder>('getInWarehouseOrderDetailInfoAlone', { companyId: userInfo().companyId, sheetNo })
