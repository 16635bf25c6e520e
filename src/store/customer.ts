/** A row of the customer lists. */
export interface CustomerRow {
  id: number
  custNo: string
  businessName: string
  realName: string
  mobile: string
  /** 1 normal, 2 disabled, 3 awaiting activation. */
  status: number
  /** 1 wholesale, 2 chain. */
  custType: number
  owedAmount?: number
  paymentDays?: number
  recentOrderTime?: string
  /** "longitude,latitude" */
  positioningLongitudeAndLatitude?: string
  positioningAddress?: string
  /** Metres from the phone. Only some lists contain it. */
  distance?: number
}

/** The service sends the status as number or text. A customer without one is awaiting activation. */
export const statusOf = (status: unknown) => ([1, 2].includes(Number(status)) ? Number(status) : 3)

/** Price levels of connected companies. */
export const custLevels = [
  { value: 'A', label: '参考进价' },
  { value: 1, label: '一级批发价' },
  { value: 2, label: '二级批发价' },
  { value: 3, label: '三级批发价' },
  { value: 4, label: '四级批发价' },
  { value: 5, label: '五级批发价' },
  { value: 6, label: '零售价' },
  { value: 7, label: '一级会员价' },
  { value: 8, label: '二级会员价' },
  { value: 9, label: '三级会员价' },
]

export const custLevelName = (code?: number | string) =>
  custLevels.find((level) => String(level.value) === String(code))?.label

/** Label beside the name of a customer, for connected companies. */
export const custLevelTag = (code?: number | string) => (code === 'A' ? 'A-' : '') + (custLevelName(code) ?? '')
