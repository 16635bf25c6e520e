/** A new order, as returned by the service. */
export interface PlacedOrder {
  id: number
  sheetNo: string
  /** The customer's name in connected companies. */
  userName: string
  /** The customer's name in standalone companies. */
  receivingName: string
  /** The same on their receipts. */
  businessName: string
  userId: number
  gmtOrder: string
  gmtCreate: string
  totalAmount: number
  payAmount: number
  remark: string
}
