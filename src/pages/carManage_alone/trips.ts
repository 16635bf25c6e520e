/** Trips of drivers with their waybills. */

import { requestList } from '@/service/api'
import { userInfo } from '@/store/user'

/** Identifies a trip. */
interface TripKey {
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
  /** The waybills, only in the response for a single trip. */
  list?: {
    sheetNo: string
    userName: string
    totalAmount: number | string
    signForTime?: string
    allGoodsNum: number
  }[]
}

export const toTripId = ({ driverId, trainNumber, dateDay }: TripKey) => [driverId, trainNumber, dateDay].join('_')

export const loadTrips = (params: object) =>
  requestList<Trip>('getDispatchCarDetailsStatistics', { companyId: userInfo().companyId, ...params })
