import { showSuccessToast } from 'vant'
import { computed, reactive, watch } from 'vue'
import { useQuery, useScreen } from '@/shell/screen'
import { back, switchTab, top } from '@/shell/stack'
import { createTurns } from '@/shell/turns'
import { computedSortingAndReviewingCompanyId } from '@/store/companySwitches'
import type { ReviewLine } from '@/store/review'
import { userInfo } from '@/store/user'
import { ask, askReply, Refusal, tell, useAction } from '@/utils/ask'
import { isDenied, useLoaded } from '@/utils/lists'
import { notify } from '@/utils/submitPop'

interface Review {
  orderInfo: {
    id: number
    sheetNo: string
    userId: number
    businessName: string
    /** The container that is being filled. */
    containerNo?: string
    driverName?: string
    routeName?: string
  }
  goodsInfo: ReviewLine[]
}

export const goHome = () => switchTab('/pages/home/home')

/** The review that the user has open: he has one at most, and the service keeps it until he stores, submits or cancels it. */
export function useReview() {
  const { sheetNo } = useQuery()
  const screen = useScreen()
  const { companyId, id: reviewId } = userInfo()
  /** All that is left of scanned goods counts at once, and is said aloud; containers have no remarks. */
  const isQuick = computedSortingAndReviewingCompanyId()

  /** The open review, or else that of the order that was asked for. */
  async function load(): Promise<Review | undefined> {
    const key = { companyId, reviewId, isShowAll: false }
    const sortId = review.data?.orderInfo.id
    try {
      return await ask('getReviewingSortOrderInfoAlone', { ...key, sortId })
    } catch (error) {
      if (!(error instanceof Refusal && error.status === 300)) throw error
    }
    if (sortId) {
      notify('该单据的复核已结束')
      goHome()
      return new Promise(() => {}) // whatever waits for it is not done
    }
    if (!sheetNo) return
    return ask('getReviewSortingGoodsInfoAlone', { ...key, sheetNo }).catch((error) => {
      if (!isDenied(error)) throw error
      tell(error)
      setTimeout(() => screen === top.value && back(), 1000)
      return new Promise(() => {})
    })
  }
  const review = useLoaded(load)
  const order = computed(() => review.data?.orderInfo)

  const contentNum = useLoaded(() =>
    ask<number>('getContainerNumAlone', { companyId, reviewId, sortSheetNo: order.value!.sheetNo }),
  )
  const printNum = useLoaded(() =>
    ask<number>('getStackedContainersNumber', { companyId, sysUserId: reviewId, sheetNo: order.value!.sheetNo }),
  )
  watch(order, (known) => {
    if (!known) return
    void contentNum.reload()
    if (isQuick) void printNum.reload()
  })

  const takeTurn = createTurns()
  void takeTurn(review.reload)
  /** Scans and changes wait for each other. When the review could not be read again after a change, that comes first. */
  const inTurn = (work: () => Promise<unknown>) =>
    takeTurn(async () => {
      if (review.state !== 'done') await review.reload()
      if (review.state === 'done') await work()
    })
  const useChange = <A extends unknown[]>(change: (...args: A) => Promise<unknown>) =>
    useAction((...args: A) => inTurn(() => change(...args)))

  /** Packs some of a line into the container that is being filled, or into an old one that holds it already. */
  async function pack(line: ReviewLine, reviewNum: number, more?: { changeNum?: number; isAddOldContainer?: true }) {
    const { id: sortChildId, goodsId, packId, goodsUnit, isSpecification, unitFactor, isLarge } = line
    const { msg } = await askReply('setSortingGoodsToContainerAlone', {
      companyId,
      reviewId,
      sortSheetNo: order.value!.sheetNo,
      sortChildId,
      goodsId,
      packId,
      reviewNum,
      goodsUnit,
      isSpecification,
      unitFactor,
      isLarge,
      fromTableChange: false,
      ...more,
    })
    showSuccessToast(msg)
  }

  return reactive({ isQuick, review, order, contentNum, printNum, inTurn, useChange, pack })
}

export type OpenReview = ReturnType<typeof useReview>
