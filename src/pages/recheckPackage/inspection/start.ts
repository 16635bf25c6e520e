import { showToast } from 'vant'
import { hasStatus, request } from '@/service/api'
import { open } from '@/shell/stack'
import { userInfo } from '@/store/user'

/** Returns the order number of the user's open review, if there is one. */
export async function findOpenReview(): Promise<string | undefined> {
  const { companyId, id: reviewId } = userInfo()
  try {
    return (await request('getReviewingSortOrderInfoAlone', { companyId, reviewId }))?.orderInfo.sheetNo
  } catch (error) {
    if (!hasStatus(error, 300)) throw error
  }
}

/** For `useAsyncNavigation`: returns a function that opens the review, or shows that another one is still open. */
export async function prepareReview(sheetNo: string) {
  const openSheetNo = await findOpenReview()
  if (!openSheetNo || openSheetNo === sheetNo) return () => open('/pages/recheckPackage/packingInspection', { sheetNo })
  showToast('有正在复核的单子,请暂存后在继续复核！')
}
