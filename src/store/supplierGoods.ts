/** Goods as a standalone company buys them, sends them back or takes them into stock. */

export interface SupplierLine {
  /** Of the line in a cart. */
  bucketId?: number
  /** Of the line in an order; one that has just been added has none. */
  id?: number
  goodsId: number
  /** Of the unit or specification. */
  packId: number
  /** The values of a specification. */
  smallNameList?: string[]
  goodsUnit: string
  /** Smallest units in this one. */
  unitFactor: number
  number: number | string
  goodsPrice: number | string
  inPrice?: number | string
  /** What was paid for it the last time. */
  configOriginalInPrice?: number | string
  isSpecification?: boolean
  /** Of a specification, where goods are offered. */
  goodsStock?: number
}

export interface SupplierGoods {
  goodsId: number
  goodsName: string
  goodsCode: string
  barcode: string
  goodsImageUrl?: string
  goodsRemark?: string
  unitStr?: string
  subAmount: number | string
  isSpecification?: boolean
  goodsPackInfoList?: SupplierLine[]
  goodsSpecInfoList?: SupplierLine[]
}

/** A purchase that is being edited. It stays on the phone until it is saved. */
export interface EditedPurchase {
  id?: number
  sheetNo?: string
  supplierId?: number
  supplierName?: string
  warehouseId?: number
  warehouseName?: string
  remark?: string
  goodsInfoList?: unknown[]
  editList: SupplierGoods[]
}

/** A stock-in order that is being edited, likewise. */
export interface EditedStockIn extends EditedPurchase {
  type: number
}
