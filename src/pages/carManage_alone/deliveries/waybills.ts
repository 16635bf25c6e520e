/** Waybills: deliveries that have a driver. */
import { showToast } from 'vant'
import { requestReply } from '@/service/api'
import { submitPop } from '@/shell/dialogs'
import { userInfo } from '@/store/user'
import type { Packed } from './packedGoods'

export interface Waybill extends Packed {
  sheetNo: string
  /** 1 to be delivered, 2 on the way, 3 signed for. */
  waybillStatus: 1 | 2 | 3
  /** 1: loaded into the car. */
  isEntrucking: 0 | 1
  receivingName: string
  deliveryTime?: string
  userPositioningLongitudeAndLatitude?: string
  /** The driver's name and user id. */
  name?: string
  sysUserId?: number
  carNumber?: string
}

/** Marks the goods as loaded after a confirmation. Returns false if the user cancels. */
export async function loadIntoCar(id: number, containerInfo?: string) {
  if (!(await submitPop({ containerInfo, content: '是否确认装车？' }))) return false
  const { msg } = await requestReply('entruckingWaybillInfoAlone', { companyId: userInfo().companyId, id })
  showToast(msg)
  return true
}
