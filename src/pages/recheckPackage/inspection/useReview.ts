import { showSuccessToast } from 'vant'
import { computed, reactive, watch } from 'vue'
import { useAction } from '@/composables/actions'
import { useAsyncData } from '@/composables/asyncData'
import { hasStatus, isAccessDenied, request, requestReply, showError } from '@/service/api'
import { notify } from '@/shell/dialogs'
import { createQueue } from '@/shell/queue'
import { useQuery, useScreen } from '@/shell/screen'
import { back, switchTab, top } from '@/shell/stack'
import { reviewsPickedOrders } from '@/store/companySwitches'
import type { ReviewLine } from '@/store/review'
import { userInfo } from '@/store/user'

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

/** The user's open review. There is at most one; it stays open until it is suspended, submitted or cancelled. */
export function useReview() {
  const { sheetNo } = useQuery()
  const screen = useScreen()
  const { companyId, id: reviewId } = userInfo()
  /** A scan enters the whole remaining quantity and reads it out; containers have no remarks. */
  const isQuick = reviewsPickedOrders()

  /** Loads the open review. If there is none, starts the one of the order `sheetNo`. */
  async function load(): Promise<Review | undefined> {
    const key = { companyId, reviewId, isShowAll: false }
    const sortId = review.data?.orderInfo.id
    try {
      const open = await request<Review | null>('getReviewingSortOrderInfoAlone', { ...key, sortId })
      if (open) return open
    } catch (error) {
      if (!hasStatus(error, 300)) throw error
    }
    if (sortId) {
      notify('该单据的复核已结束')
      goHome()
      return new Promise(() => {}) // never resolves: pending actions must not continue
    }
    if (!sheetNo) return
    return request('getReviewSortingGoodsInfoAlone', { ...key, sheetNo }).catch((error) => {
      if (!isAccessDenied(error)) throw error
      showError(error)
      setTimeout(() => screen === top.value && back(), 1000)
      return new Promise(() => {})
    })
  }
  const review = useAsyncData(load)
  const order = computed(() => review.data?.orderInfo)

  const contentNum = useAsyncData(() =>
    request<number>('getContainerNumAlone', { companyId, reviewId, sortSheetNo: order.value!.sheetNo }),
  )
  const printNum = useAsyncData(() =>
    request<number>('getStackedContainersNumber', { companyId, sysUserId: reviewId, sheetNo: order.value!.sheetNo }),
  )
  watch(order, (loaded) => {
    if (!loaded) return
    contentNum.reload()
    if (isQuick) printNum.reload()
  })

  const takeTurn = createQueue()
  takeTurn(review.reload)
  /** Runs scans and writes one after the other. If the last reload has failed, reloads the review first. */
  const inTurn = (work: () => Promise<unknown>) =>
    takeTurn(async () => {
      if (review.state !== 'done') await review.reload()
      if (review.state === 'done') await work()
    })
  const useReviewAction = <A extends unknown[]>(write: (...args: A) => Promise<unknown>) =>
    useAction((...args: A) => inTurn(() => write(...args)))

  /** Packs goods into the current container, or into an earlier one that already contains some of them. */
  async function pack(line: ReviewLine, reviewNum: number, options?: { changeNum?: number; isAddOldContainer?: true }) {
    const { id: sortChildId, goodsId, packId, goodsUnit, isSpecification, unitFactor, isLarge } = line
    const { msg } = await requestReply('setSortingGoodsToContainerAlone', {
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
      ...options,
    })
    showSuccessToast(msg)
  }

  return reactive({
    isQuick,
    review,
    order,
    contentNum,
    printNum,
    inTurn,
    useReviewAction,
    pack,
  })
}

export type OpenReview = ReturnType<typeof useReview>
