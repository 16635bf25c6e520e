/** What has left the warehouse waits to be shipped. */
import { userInfo } from '@/store/user'
import { askList } from '@/utils/ask'

export interface WaitingOrder {
  id: number
  sheetNo: string
  warehouseName: string
  gmtOutWarehouse: string
  goodsInfoList: {
    goodsName: string
    goodsCode?: string
    barcode?: string
    goodsImgUrl?: string
    outNum: number
    goodsUnit: string
  }[]
  /** Whether its goods are unfolded. */
  showGoods?: boolean
}

/** All of a sales order (`fromType` 1, `orderNo`), or the one with this number (2, `sheetNo`). */
export const readWaiting = (which: object) =>
  askList<WaitingOrder>('getOutOrderToDeliveryInfoAlone', { companyId: userInfo().companyId, ...which })
