import type { SearchInfo } from './searchInfo'

export interface GoodsTag {
  id: number
  goodsPromoName: string
}

export interface GoodsFilter extends Pick<SearchInfo, 'goodsBrand' | 'supplierInfo'> {
  goodsPromoIdLis?: GoodsTag[]
  /** 0 all, 1 on sale (default), 2 not on sale. */
  shelveType?: number
  classifyInfo?: { id?: number; name?: string }
  /** 1 descending, 2 ascending. */
  sortBySaleNum?: 1 | 2
  sortByPrice?: 1 | 2
  /** Only for stock-taking: on sale (1), not on sale (0). */
  isShelve?: { value: number; label: string }[]
  /** Only for stock-taking: disabled (1), active (0). */
  isStop?: { value: number; label: string }[]
}

/** The filter of the goods lists. */
export interface GoodsSearch extends Pick<SearchInfo, 'goodsBrand' | 'supplierInfo' | 'branchInfo' | 'storeInfo'> {
  goodsPromoIdLis?: GoodsTag[]
  /** With a picture (1), without one (0). */
  isShowGoodsImg?: { value: number; label: string }[]
  /** Disabled (1), active (0). */
  isStop?: { value: number; label: string }[]
}

/** Goods of an order that is being edited. */
export interface EditedGoods {
  goodsId: number
  goodsName: string
  goodsCode?: string
  barcode?: string
  goodsImgUrl?: string
  /** Name of the smallest unit. */
  minUnit?: string
  isSpecification?: boolean
  /** In smallest units. */
  goodsStock?: number
}

export interface EditedLine {
  goodsId: number
  /** Of the unit or variant. */
  packId: number
  goodsUnit: string
  /** How many of the smallest unit it contains. */
  unitFactor: number
  isSpecification?: boolean
  goodsNum?: number | string
  goodsPrice: number | string
  /** 6 is a gift. New lines have no type. */
  goodsType?: number
  /** Removed from the order. */
  hiddenItem?: boolean
  /** Only for variants, which have separate stocks. */
  goodsStock?: number
}

interface OrderGoods extends EditedGoods {
  orderGoodsInfoResDTOS: (EditedLine & {
    /** Missing for new lines. */
    childId?: number
    /** Quantity that is given free with this one. */
    donateNum?: number | string
  })[]
}

interface RefundGoods extends EditedGoods {
  isRefund?: boolean
  goodsRemark?: string
  zqRefundGoodsList: (EditedLine & { id?: number })[]
}

/** An order that is being edited, with its goods. */
export interface Edited<Goods> {
  orderInfo: { id?: number; userId?: number; warehouseId?: number }
  goodsInfo: Goods[]
}

export type EditedOrder = Edited<OrderGoods>
export type EditedRefund = Edited<RefundGoods>
