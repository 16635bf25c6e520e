import type { SearchInfo } from './searchInfo'

export interface GoodsTag {
  id: number
  goodsPromoName: string
}

export interface GoodsFilter extends Pick<SearchInfo, 'goodsBrand' | 'supplierInfo'> {
  goodsPromoIdLis?: GoodsTag[]
  /** 0 all, 1 on the shelf, 2 off it; those on the shelf when there is none. */
  shelveType?: number
  classifyInfo?: { id?: number; name?: string }
  /** 1 the highest first, 2 the lowest. */
  sortBySaleNum?: 1 | 2
  sortByPrice?: 1 | 2
  /** Of goods to count: on the shelf (1), off it (0). */
  isShelve?: { value: number; label: string }[]
  /** Likewise: stopped (1), in use (0). */
  isStop?: { value: number; label: string }[]
}

/** The filter of the goods lists. */
export interface GoodsSearch extends Pick<SearchInfo, 'goodsBrand' | 'supplierInfo' | 'branchInfo' | 'storeInfo'> {
  goodsPromoIdLis?: GoodsTag[]
  /** With a picture (1), without one (0). */
  isShowGoodsImg?: { value: number; label: string }[]
  /** Stopped (1), in use (0). */
  isStop?: { value: number; label: string }[]
}

/** Goods of an order that is being edited. */
export interface EditedGoods {
  goodsId: number
  goodsName: string
  goodsCode?: string
  barcode?: string
  goodsImgUrl?: string
  /** The name of the smallest unit. */
  minUnit?: string
  isSpecification?: boolean
}

export interface EditedLine {
  goodsId: number
  /** Of the unit or specification. */
  packId: number
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number
  isSpecification?: boolean
  goodsNum: number | string
  goodsPrice: number | string
  /** 6 a gift; lines that have just been added have none. */
  goodsType?: number
  /** Taken out of the order. */
  hiddenItem?: boolean
}

interface OrderGoods extends EditedGoods {
  /** In smallest units. */
  goodsStock?: number
  orderGoodsInfoResDTOS: (EditedLine & {
    /** Lines that have just been added have none. */
    childId?: number
    /** Of a specification, which has a stock of its own. */
    goodsStock?: number
    /** What is given with it. */
    donateNum?: number | string
  })[]
}

interface RefundGoods extends EditedGoods {
  isRefund?: boolean
  goodsRemark?: string
  zqRefundGoodsList: (EditedLine & { id?: number })[]
}

/** An order under edit: whose it is, and what it holds. */
export interface Edited<Goods> {
  orderInfo: { id?: number; userId?: number; warehouseId?: number }
  goodsInfo: Goods[]
}

export type EditedOrder = Edited<OrderGoods>
export type EditedRefund = Edited<RefundGoods>
