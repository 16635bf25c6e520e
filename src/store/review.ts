type Quantity = number | string

/** Goods of the order under review. */
export interface ReviewLine {
  id: number
  sheetNo: string
  goodsId: number
  packId: number
  goodsName: string
  barcode?: string
  goodsImgUrl?: string
  /** The same of goods that were scanned. */
  goodsImageUrl?: string
  isSpecification: boolean
  goodsUnit: string
  conversionRules?: string
  unitFactor: number
  isLarge: boolean
  unitPrice?: Quantity
  orderMaxNumStr?: string
  pickNum?: Quantity
  /** What is packed. */
  hasReviewNum?: Quantity
  /** Also what is packed. Of goods that were scanned, what one scan counts; on the card, what is about to be packed. */
  reviewNum?: Quantity
  differenceNum?: Quantity
  /** 1 not reviewed, 2 reviewed with a difference, 3 reviewed. */
  reviewStatus: 1 | 2 | 3
  containerNo?: string
  pickerName?: string
}
