/** An order that has just been created, as the service answered it. */
export interface PlacedOrder {
  id: number
  sheetNo: string
  /** The customer: the first name is told by connected companies, the others by standalone ones. */
  userName: string
  receivingName: string
  businessName: string
  userId: number
  /** When it was placed. */
  gmtOrder: string
  gmtCreate: string
  totalAmount: number
  payAmount: number
  remark: string
}
