/** A customer as the customer lists give it. */
export interface CustomerRow {
  id: number
  custNo: string
  businessName: string
  realName: string
  mobile: string
  /** 1 normal, 2 stopped, 3 awaiting activation. */
  status: number
  /** 1 wholesale, 2 chain. */
  custType: number
  owedAmount?: number
  paymentDays?: number
  recentOrderTime?: string
  /** "longitude,latitude" */
  positioningLongitudeAndLatitude?: string
  positioningAddress?: string
  /** Metres from the phone, where the list was asked for it. */
  distance?: number
}
