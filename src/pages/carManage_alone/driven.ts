/** What drivers have delivered, how far they drove and how long it took. */
import { userInfo } from '@/store/user'
import { ask, rowsOf } from '@/utils/ask'
import type { Asked } from '@/utils/lists'
import { type Period, wholeDays } from '@/utils/util'
import type { Driver } from './drivers'

/** The figures of a driver, or of one of his days. */
export interface Driven {
  name: string
  carNumber?: string
  /** The day, of which there is one. */
  gmtCreate?: string
  /** Kilometres. */
  distanceTotal?: number
  orderNum?: number
  outAmount?: number | string
  userNum?: number
  goodsNum?: number
  minDate?: string
  maxDate?: string
  spendTimeStr?: string
}

/** What is chosen above such a list. */
export interface DrivenChoice {
  period: Period
  driver?: Driver
}

export async function readDriven(
  api: 'getDriverDistributionList' | 'getHistoricalTrackInfoList',
  { driver, period, pageNum, pageSize }: Asked<DrivenChoice>,
) {
  const { companyId } = userInfo()
  const search = { companyId, sysUserId: driver?.sysUserId, pageNum, pageSize, ...wholeDays(period) }
  return rowsOf<Driven>((await ask(api, search)).zqDriverInfoAloneList)
}
