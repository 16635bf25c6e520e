import { showFailToast, showToast } from 'vant'
import { ref, shallowRef, watch } from 'vue'
import { loadBeforeSubmit, useAction } from '@/composables/actions'
import { scanBarcode } from '@/platform/scan'
import { speak } from '@/platform/speech'
import { request, requestList, ServiceError } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import { typingEnded } from '@/shell/keyboard'
import { until } from '@/shell/popups'
import { useScreen } from '@/shell/screen'
import { top } from '@/shell/stack'
import { blockDoubleTap } from '@/shell/taps'
import type { ReviewLine } from '@/store/review'
import { userInfo } from '@/store/user'
import {
  applyAccepted,
  applyLowPrice,
  applyReload,
  applyScan,
  type Card,
  remainingOf,
  type ScanResult,
  spokenQuantity,
  spokenUnitOf,
} from './card'
import type { OpenReview } from './useReview'

export const announcePacked = (line: ReviewLine, num: number) => speak(spokenQuantity(num, spokenUnitOf(line)))

interface ScanScreen {
  /** Shows the tab with the card. */
  show(): void
  /** Lets the reviewer choose between goods with the same barcode. */
  choose(matches: ReviewLine[]): Promise<ReviewLine | 'again' | undefined>
}

/** The card on which scanned goods are counted and packed, one kind at a time. */
export function useScanCard(inspection: OpenReview, { show, choose }: ScanScreen) {
  const { isQuick, review, inTurn } = inspection
  const { companyId } = userInfo()
  const screen = useScreen()
  const isVisible = () => screen === top.value
  const card = shallowRef<Card>({})
  const barcode = ref('')
  /** Number of scans that are still being processed. */
  const pending = ref(0)

  watch(
    () => review.data,
    (data) => data && applyResult(applyReload(card.value, data.goodsInfo, isQuick)),
    { flush: 'sync' },
  )

  async function applyResult({
    card: next,
    message,
    spokenText,
    check,
    choose: matches,
    warn,
    asksToSwitch,
  }: ScanResult): Promise<unknown> {
    card.value = next
    if (message) showToast(message)
    if (spokenText) speak(spokenText)
    if (check) return checkPrice(check)
    if (matches || warn || asksToSwitch) {
      await typingEnded()
      await until(isVisible)
    }
    if (asksToSwitch) show() // the question is about the goods on the card
    if (matches) {
      const chosen = await choose(matches)
      if (chosen === 'again') void scan()
      else if (chosen) return checkPrice(chosen)
    }
    if (warn) {
      const question = { content: '商品订货价低于进货价', cancelText: '取消复核', confirmText: '确定复核' }
      if (await askToConfirm({ ...question, canDismiss: true }))
        return applyResult(applyAccepted(card.value, warn, isQuick))
    }
    if (asksToSwitch) {
      const question = { content: '扫描商品与复核商品不一致', cancelText: '切换商品', confirmText: '装箱并切换' }
      const shouldPack = await askToConfirm({ ...question, canDismiss: true })
      if (shouldPack) await packAndSwitch()
      else if (shouldPack === false) card.value = { current: card.value.waiting }
    }
  }

  async function checkPrice(line: ReviewLine) {
    const { goodsId, packId, unitPrice, isSpecification, goodsName, hasReviewNum } = line
    const goodsInfoList = [{ goodsId, packId, unitPrice, isSpecification, goodsName, hasReviewNum }]
    try {
      await request('checkGoodsPriceInfo', { companyId, goodsInfoList })
    } catch (error) {
      if (!(error instanceof ServiceError)) throw error
      return applyResult(applyLowPrice(card.value, line))
    }
    return applyResult(applyAccepted(card.value, line, isQuick))
  }

  /** Searches for the entered barcode. The input is cleared at once, ready for the next scan. */
  function search() {
    const code = barcode.value.replace('+', '').trim()
    barcode.value = ''
    if (!code) return
    show()
    pending.value++
    return inTurn(async () => {
      await until(isVisible) // pauses while another screen is open; ends if the user has left the review
      const { sheetNo } = inspection.order!
      const params = { barcode: code, sheetNo, companyId, searchType: 2 }
      const matches = await requestList<ReviewLine>('scanReviewSortingGoodsAlone', params)
      await applyResult(applyScan(card.value, matches, isQuick)) // the user may have changed the quantity meanwhile
    }).finally(() => pending.value--)
  }

  async function scan() {
    const scanned = await scanBarcode()
    if (!scanned) return
    barcode.value = scanned
    return search()
  }

  /** Returns the quantity to pack, or undefined after showing an error. */
  function validateCount({ current }: Card) {
    const num = Number(current?.reviewNum ?? 0)
    if (!(num > 0)) showFailToast('请输入复核数量')
    else if (num > remainingOf(current!)) showToast('复核数量超出拣货数量请检查！')
    else return num
  }

  const packAndSwitch = useAction(async () => {
    const num = validateCount(card.value)
    if (!num) return
    const line = card.value.current!
    await inspection.pack(line, num)
    announcePacked(line, num)
    await review.reload()
  })

  /** Packs the goods and the quantity that the user saw, unless pending scans have changed them since the tap. */
  const pack = inspection.useReviewAction(async ({ id, reviewNum }: ReviewLine) => {
    const line = card.value.current
    if (line?.id !== id || line.reviewNum !== reviewNum) {
      blockDoubleTap() // it would pack the new quantity
      return showToast('复核商品或数量已变化，请核对后再装箱')
    }
    const num = validateCount(card.value)
    if (!num) return
    const { goodsId, packId, isSpecification, sheetNo: sortSheetNo } = line
    const key = { companyId, goodsId, packId, isSpecification, sortSheetNo, id }
    let isAddOldContainer: boolean | undefined
    if (await loadBeforeSubmit(request('getPackedContainerInfoByGoodsInfo', key))) {
      const question = { content: '该商品已装入其他容器，请选择本次装箱的容器', cancelText: '当前容器' }
      isAddOldContainer = await askToConfirm({ ...question, confirmText: '原容器', canDismiss: true })
      if (isAddOldContainer === undefined) return
    }
    await inspection.pack(line, num, isAddOldContainer ? { isAddOldContainer } : {})
    await review.reload()
  })

  return { card, barcode, pending, search, scan, pack }
}
