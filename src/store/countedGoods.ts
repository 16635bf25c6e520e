/** Goods and documents of stock-taking. */
import type { SearchInfo } from './searchInfo'

export interface CountedUnit {
  goodsId: number
  packId: number
  goodsUnit: string
  /** How many of the smallest unit it contains. */
  unitFactor: number | string
  inPrice?: number | string
  stockNum?: number | string
  /** The current count; in a document the total. */
  number: number | string
  /** The previous count, if the current one is added to it. */
  hadInventoryNumber?: number
}

/** Counted goods. Each variant is a separate record. */
export interface CountedGoods {
  goodsId: number
  packId: number
  isSpecification?: boolean
  /** True if a new count is added to the previous one, false if it replaces it. */
  isAddMode?: boolean
  goodsName: string
  goodsCode?: string
  barcode?: string
  goodsImgUrl?: string
  goodsSize?: string
  /** The smallest unit. `stockNum`, `inPrice` and `number` refer to it. */
  goodsUnit: string
  stockNum?: number | string
  inPrice?: number | string
  /** All units, the smallest first. */
  childMap: CountedUnit[]
  /** The total count. */
  number: number | string
  /** The same as text, in all units. */
  assistStr?: string
  /** The flag of the entry with which the goods were sent to the service. */
  flagId?: number | string
}

/** The type of a new sheet, or the planned sheet that an entry belongs to. */
export interface SheetSelection {
  /** 1: a sheet with its own goods. 2: a planned sheet, which consists of the entries of several users. */
  value?: 1 | 2
  label?: string
  inventorySheetNo?: string
  inventoryOrderName?: string
  warehouseId?: number
  warehouseName?: string
  operName?: string
}

/** The saved state of a sheet or entry that the user is working on. */
export interface CountDraft {
  /** Set if the service already has the document. */
  id?: number | string
  sheetNo?: string
  selectOrder?: SheetSelection
  inventoryGoodsList?: CountedGoods[]
  /** Goods that have just been counted. The editor adds them to the list. */
  submitGoods?: CountedGoods
  /** Only for sheets. */
  inventoryOrderName?: string
  remark?: string
  inventoryParties?: Pick<SearchInfo, 'branchInfo' | 'businessList'>
  /** Only for entries. */
  inventoryOrderRemark?: string
  /** The flag of the next new entry. The service uses it to detect duplicates. */
  uniqueFlagId?: number | string
}
