/** Waybills: deliveries that have a driver. */
import { showToast } from 'vant'
import { hasStatus, requestReply } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import { userInfo, userParams } from '@/store/user'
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

/** Asks for confirmation, sends a change and shows the service's message. Returns false if the user cancels. */
async function change(question: Parameters<typeof askToConfirm>[0], ...request: Parameters<typeof requestReply>) {
  if (!(await askToConfirm(question))) return false
  const { msg } = await requestReply(...request)
  showToast(msg)
  return true
}

export const loadIntoCar = (id: number, containerInfo?: string) =>
  change({ containerInfo, content: '是否确认装车？' }, 'entruckingWaybillInfoAlone', {
    companyId: userInfo().companyId,
    id,
  })

export const unloadFromCar = (id: number) =>
  change({ content: '是否确认取消装车？' }, 'cancelEntruckingWaybillInfoAlone', { ...userParams(), id })

export const loadAllIntoCar = () =>
  change({ content: '是否确认全部装车？' }, 'batchEntruckingWaybillInfoAlone', userParams())

/** The goods become a delivery task again, without a driver. */
export const cancelDelivery = (id: number) =>
  change({ content: '取消配送会将此单据归为未派车状态，是否取消？' }, 'batchCancelWaybillOrderInfoList', {
    ...userParams(),
    waybillIdList: [id],
  })

/** Starts the trip with all loaded waybills. The service may ask for further confirmations, with status 300. */
export async function startTrip(content = '是否确认发车？', isReconfirm = 0): Promise<boolean> {
  try {
    return await change({ content }, 'batchDeliveryWaybillInfoAlone', { ...userParams(), isReconfirm })
  } catch (error) {
    if (!hasStatus(error, 300)) throw error
    return startTrip(error.message, 1)
  }
}
