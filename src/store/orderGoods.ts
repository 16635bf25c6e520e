import type { SearchInfo } from './searchInfo'

export interface GoodsTag {
  id: number
  goodsPromoName: string
}

export interface GoodsFilter extends Pick<SearchInfo, 'goodsBrand'> {
  goodsPromoIdLis?: GoodsTag[]
  /** 0 all, 1 on the shelf, 2 off it; those on the shelf when there is none. */
  shelveType?: number
  classifyInfo?: { id?: number; name?: string }
  /** 1 the highest first, 2 the lowest. */
  sortBySaleNum?: 1 | 2
  sortByPrice?: 1 | 2
}

/** The filter of the goods lists. */
export interface GoodsSearch extends Pick<SearchInfo, 'goodsBrand' | 'supplierInfo' | 'branchInfo' | 'storeInfo'> {
  goodsPromoIdLis?: GoodsTag[]
  /** With a picture (1), without one (0). */
  isShowGoodsImg?: { value: number; label: string }[]
  /** Stopped (1), in use (0). */
  isStop?: { value: number; label: string }[]
}

interface OrderLine {
  /** Of the unit or specification. */
  packId?: number
  goodsNum: number | string
  goodsPrice: number | string
  /** 6 a gift; lines that have just been added have none. */
  goodsType?: number
  /** Taken out of the order. */
  hiddenItem?: boolean
}

export interface EditedOrder {
  orderInfo: { userId?: number; warehouseId?: number }
  goodsInfo: { goodsId: number; orderGoodsInfoResDTOS: OrderLine[] }[]
}

export interface EditedRefund extends Pick<EditedOrder, 'orderInfo'> {
  goodsInfo: { goodsId: number; zqRefundGoodsList: OrderLine[] }[]
}
