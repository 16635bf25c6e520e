/** Orders of which less was picked than ordered: the customer gets the money for the rest back. */
import { showSuccessToast } from 'vant'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'
import { askReply, whileLoading } from '@/utils/ask'
import { submitPop } from '@/utils/submitPop'

export interface Variance extends SortOrder {
  /** Kinds of goods that are short, and what they cost. */
  outOfStockCount: number
  outOfTotalAmount: number | string
}

/** Gives true once the money is on its way. */
export async function refund(orderId: number) {
  if (!(await submitPop({ content: '是否确定确认退款？' }))) return false
  const { companyId, id: reviewId } = userInfo()
  const answer = askReply('sortingRefundAlone', { orderId, reviewId, companyId }, { errAlert: false })
  const { msg } = await whileLoading('退款中，请稍等...', answer)
  showSuccessToast(msg)
  return true
}
