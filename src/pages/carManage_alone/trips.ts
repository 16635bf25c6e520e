/** How cars left: each trip of a driver with its waybills. */
import { userInfo } from '@/store/user'
import { askList } from '@/utils/ask'

/** What tells trips apart. */
export interface TripKey {
  driverId: number
  trainNumber: number | string
  dateDay: string
}

export interface Trip extends TripKey {
  driverName: string
  carNumber: string
  gmtCreate: string
  orderNum: number
  totalAmount: number | string
  allGoodsNum: number
  /** Only of a trip that is asked for by itself. */
  list?: {
    sheetNo: string
    userName: string
    totalAmount: number | string
    signForTime?: string
    allGoodsNum: number
  }[]
}

export const nameOf = ({ driverId, trainNumber, dateDay }: TripKey) => [driverId, trainNumber, dateDay].join('_')

export const readTrips = (params: object) =>
  askList<Trip>('getDispatchCarDetailsStatistics', { companyId: userInfo().companyId, ...params })
