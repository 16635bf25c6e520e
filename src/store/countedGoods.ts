/** Goods as they are counted in the warehouse. */
import type { SearchInfo } from './searchInfo'

export interface CountedUnit {
  goodsId: number
  packId: number
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number | string
  inPrice?: number | string
  stockNum?: number | string
  /** What is being counted; in a document all that was counted. */
  number: number | string
  /** What was counted before. */
  hadInventoryNumber?: number
}

/** Of goods with specifications each is counted by itself. */
export interface CountedGoods {
  goodsId: number
  packId: number
  isSpecification?: boolean
  /** True: a new count adds to the last one. False: it takes its place. */
  isAddMode?: boolean
  goodsName: string
  goodsCode?: string
  barcode?: string
  goodsImgUrl?: string
  goodsSize?: string
  /** The smallest unit. `stockNum`, `inPrice` and `number` are told in it. */
  goodsUnit: string
  stockNum?: number | string
  inPrice?: number | string
  /** The smallest one first. */
  childMap: CountedUnit[]
  /** All that was counted, also spelled out in its units. */
  number: number | string
  assistStr?: string
}

/** What is counted for: a sheet of some kind, or for an entry the planned sheet that it belongs to. */
export interface CountedFor {
  /** 1 a sheet with goods of its own, 2 a planned one, which is made of entries. */
  value?: 1 | 2
  label?: string
  inventorySheetNo?: string
  inventoryOrderName?: string
  warehouseId?: number
  warehouseName?: string
  operName?: string
}

/** A document that is being counted, as far as the user has come. */
export interface CountDraft {
  /** Those of a document that the service holds already. */
  id?: number | string
  sheetNo?: string
  selectOrder?: CountedFor
  inventoryGoodsList?: CountedGoods[]
  /** Goods that have just been counted, on their way into the list. */
  submitGoods?: CountedGoods
  /** Of a sheet. */
  inventoryOrderName?: string
  remark?: string
  inventoryParties?: Pick<SearchInfo, 'branchInfo' | 'businessList'>
  /** Of an entry. By its flag the service knows it when it comes twice. */
  inventoryOrderRemark?: string
  uniqueFlagId?: number | string
}
