type Quantity = number | string

/** Goods of an order in the packing review. */
export interface ReviewLine {
  id: number
  sheetNo: string
  goodsId: number
  packId: number
  goodsName: string
  barcode?: string
  goodsImgUrl?: string
  /** The picture of scanned goods. */
  goodsImageUrl?: string
  isSpecification: boolean
  goodsUnit: string
  conversionRules?: string
  unitFactor: number
  isLarge: boolean
  unitPrice?: Quantity
  orderMaxNumStr?: string
  pickNum?: Quantity
  /** Packed quantity. */
  hasReviewNum?: Quantity
  /** Packed quantity, too. For scanned goods: quantity per scan. On the scan card: quantity to be packed next. */
  reviewNum?: Quantity
  differenceNum?: Quantity
  /** 1 not reviewed, 2 reviewed with a difference, 3 reviewed. */
  reviewStatus: 1 | 2 | 3
  containerNo?: string
  pickerName?: string
}
