/** Goods or a variant with a stock alert for one warehouse. */
export interface AlertGoods {
  /** Missing for a new alert. */
  id?: number
  warehouseId?: number
  goodsId: number
  specId?: number
  goodsName: string
  imageUrl?: string
  barcode?: string
  goodsCode?: string
  goodsSize?: string
  goodsUnit: string
  goodsPrice?: number | string
  stockNum?: number | string
  /** Limits of the stock. Either may be missing. */
  maxInventoryAlert?: number | string
  minInventoryAlert?: number | string
  /** 1 below the minimum, 2 above the maximum, 3 within the limits. */
  inventoryAlertStatus?: number
  inventoryAlertStatusStr?: string
}
