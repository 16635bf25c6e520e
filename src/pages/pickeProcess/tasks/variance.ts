/** Orders that were picked incompletely: the customer gets a refund for the missing goods. */
import { showSuccessToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { requestReply } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import type { PickingOrder } from '@/store/pickingOrder'
import { userInfo } from '@/store/user'

export interface Variance extends PickingOrder {
  /** Number of different goods that are missing, and their total price. */
  outOfStockCount: number
  outOfTotalAmount: number | string
}

/** Sends the refund after a confirmation. Returns false if the user cancels. */
export async function refundShortages(orderId: number) {
  if (!(await askToConfirm({ content: '是否确定确认退款？' }))) return false
  const { companyId, id: reviewId } = userInfo()
  const reply = requestReply('sortingRefundAlone', { orderId, reviewId, companyId }, { errAlert: false })
  const { msg } = await whileLoading('退款中，请稍等...', reply)
  showSuccessToast(msg)
  return true
}
