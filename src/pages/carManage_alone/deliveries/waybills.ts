/** Goods that a driver brings to a customer. */
import { showToast } from 'vant'
import { userInfo } from '@/store/user'
import { askReply } from '@/utils/ask'
import { submitPop } from '@/utils/submitPop'
import type { Packed } from './packed'

export interface Waybill extends Packed {
  sheetNo: string
  /** 1 waits, 2 under way, 3 signed for. */
  waybillStatus: 1 | 2 | 3
  /** Whether it is in the car. */
  isEntrucking: 0 | 1
  receivingName: string
  deliveryTime?: string
  userPositioningLongitudeAndLatitude?: string
  /** The driver, also as a user. */
  name?: string
  sysUserId?: number
  carNumber?: string
}

/** Puts it in the car, if the user confirms that. */
export async function load(id: number, containerInfo?: string) {
  if (!(await submitPop({ containerInfo, content: '是否确认装车？' }))) return false
  const { msg } = await askReply('entruckingWaybillInfoAlone', { companyId: userInfo().companyId, id })
  showToast(msg)
  return true
}
