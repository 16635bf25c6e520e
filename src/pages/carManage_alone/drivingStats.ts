/** Statistics of drivers: deliveries, distance and time. */

import type { ListQuery } from '@/composables/lists'
import { request, rowsOf } from '@/service/api'
import { userInfo } from '@/store/user'
import { type Period, wholeDays } from '@/utils/dates'
import type { Driver } from './drivers'

/** Figures of a driver, for the whole period or for a single day. */
export interface DrivingStats {
  name: string
  carNumber?: string
  /** The day, if the figures are for a single one. */
  gmtCreate?: string
  /** In kilometres. */
  distanceTotal?: number
  orderNum?: number
  outAmount?: number | string
  userNum?: number
  goodsNum?: number
  minDate?: string
  maxDate?: string
  spendTimeStr?: string
}

export interface DrivingCriteria {
  period: Period
  driver?: Driver
}

export async function loadDrivingStats(
  api: 'getDriverDistributionList' | 'getHistoricalTrackInfoList',
  { driver, period, pageNum, pageSize }: ListQuery<DrivingCriteria>,
) {
  const { companyId } = userInfo()
  const search = { companyId, sysUserId: driver?.sysUserId, pageNum, pageSize, ...wholeDays(period) }
  return rowsOf<DrivingStats>((await request(api, search)).zqDriverInfoAloneList)
}
