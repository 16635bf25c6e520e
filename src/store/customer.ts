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

/** The status as the service tells it: as a number or a text. Who has none awaits activation. */
export const statusOf = (told: unknown) => ([1, 2].includes(Number(told)) ? Number(told) : 3)

/** The price levels of connected companies. */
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

/** What stands beside the name of a connected customer. */
export const custLevelTag = (code?: number | string) => (code === 'A' ? 'A-' : '') + (custLevelName(code) ?? '')
