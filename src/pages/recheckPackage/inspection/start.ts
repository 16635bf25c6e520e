import { showToast } from 'vant'
import { open } from '@/shell/stack'
import { userInfo } from '@/store/user'
import { ask, Refusal } from '@/utils/ask'

/** The order whose review the user has open, if there is one. */
export async function openReview(): Promise<string | undefined> {
  const { companyId, id: reviewId } = userInfo()
  try {
    return (await ask('getReviewingSortOrderInfoAlone', { companyId, reviewId })).orderInfo.sheetNo
  } catch (error) {
    if (!(error instanceof Refusal && error.status === 300)) throw error
  }
}

/** Gives what opens the review of an order, for `useWay`. Whoever has another one open reads that. */
export async function wayToReview(sheetNo: string) {
  const other = await openReview()
  if (!other || other === sheetNo) return () => open('/pages/recheckPackage/packingInspection', { sheetNo })
  showToast('有正在复核的单子,请暂存后在继续复核！')
}
