/** Goods, or a specification of them, that are watched in a warehouse. */
export interface AlertGoods {
  /** Of an alert that the service holds. */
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
  /** More than the one is too much, less than the other too little. Either may be missing. */
  maxInventoryAlert?: number | string
  minInventoryAlert?: number | string
  /** 1 too little, 2 too much, 3 neither. */
  inventoryAlertStatus?: number
  inventoryAlertStatusStr?: string
}
