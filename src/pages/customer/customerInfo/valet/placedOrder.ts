/** A new order, as returned by the service. */
export interface PlacedOrder {
  id: number
  sheetNo: string
  /** The customer's name in connected companies. The next two are used in standalone ones. */
  userName: string
  receivingName: string
  businessName: string
  userId: number
  gmtOrder: string
  gmtCreate: string
  totalAmount: number
  payAmount: number
  remark: string
}
