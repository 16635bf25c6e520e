/** Goods of purchases, returns to suppliers and stock-in orders, for standalone companies. */

export interface SupplierLine {
  /** Id of a cart line. */
  bucketId?: number | string
  /** Id of an order line. Missing for new lines. */
  id?: number
  goodsId: number
  /** Of the unit or variant. */
  packId: number
  /** Names of a variant, such as its colour and size. */
  smallNameList?: string[]
  goodsUnit: string
  /** How many of the smallest unit it contains. */
  unitFactor: number
  number?: number | string
  goodsPrice: number | string
  inPrice?: number | string
  /** Price of the last purchase. */
  configOriginalInPrice?: number | string
  isSpecification?: boolean
  /** Only for variants, in the goods chooser. */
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

/** A purchase that is being edited. It is only on the phone until the user saves it. */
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
  /** The decimals of the quantities, as in `Totals`. */
  commodityUnit?: number
}

/** A stock-in order that is being edited. */
export interface EditedStockIn extends EditedPurchase {
  /** Default: 1. */
  type?: number
}
