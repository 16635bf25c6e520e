import { showFailToast, showToast } from 'vant'
import { ref, shallowRef, watch } from 'vue'
import { scanCode } from '@/platform/scan'
import { handleVoicePlay } from '@/platform/speech'
import { until } from '@/shell/popups'
import { onKey, useScreen } from '@/shell/screen'
import { top } from '@/shell/stack'
import type { ReviewLine } from '@/store/review'
import { userInfo } from '@/store/user'
import { ask, askList, Refusal, useAction } from '@/utils/ask'
import { submitPop } from '@/utils/submitPop'
import { accepted, aloud, type Card, leftOf, scanned, settled, type Turn, tooCheap, unitOf } from './card'
import type { OpenReview } from './useReview'

export const sayPacked = (line: ReviewLine, num: number) => handleVoicePlay(aloud(num, unitOf(line)))

interface Stage {
  /** Brings the card into sight. */
  show(): void
  /** Lets the reviewer choose when several goods have a code. */
  choose(found: ReviewLine[]): Promise<ReviewLine | 'again' | undefined>
}

/** The goods that are scanned, counted and packed, one kind after the other. */
export function useScanCard(open: OpenReview, stage: Stage) {
  const { isQuick, review, inTurn } = open
  const { companyId } = userInfo()
  const screen = useScreen()
  const isShown = () => screen === top.value
  const card = shallowRef<Card>({})
  const barcode = ref('')
  /** Codes that have not become anything yet. */
  const pending = ref(0)

  watch(
    () => review.data,
    (data) => data && follow(settled(card.value, data.goodsInfo, isQuick)),
    { flush: 'sync' },
  )

  async function follow({ card: next, say, speak, check, choose, warn, asksToSwitch }: Turn): Promise<unknown> {
    card.value = next
    if (say) showToast(say)
    if (speak) handleVoicePlay(speak)
    if (check) return checkPrice(check)
    if (choose || warn || asksToSwitch) await until(isShown)
    if (choose) {
      const chosen = await stage.choose(choose)
      if (chosen === 'again') void scan()
      else if (chosen) return checkPrice(chosen)
    }
    if (warn) {
      const question = { content: '商品订货价低于进货价', cancleText: '取消复核', confirmText: '确定复核' }
      if (await submitPop(question)) return follow(accepted(card.value, warn, isQuick))
    }
    if (asksToSwitch) {
      const question = { content: '扫描商品与复核商品不一致', cancleText: '切换商品', confirmText: '装箱并切换' }
      const packs = await submitPop({ ...question, mayWait: true })
      if (packs) await packAndSwitch()
      else if (packs === false) card.value = { current: card.value.waiting }
    }
  }

  async function checkPrice(line: ReviewLine) {
    const { goodsId, packId, unitPrice, isSpecification, goodsName, hasReviewNum } = line
    const goodsInfoList = [{ goodsId, packId, unitPrice, isSpecification, goodsName, hasReviewNum }]
    try {
      await ask('checkGoodsPriceInfo', { companyId, goodsInfoList })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      return follow(tooCheap(card.value, line))
    }
    return follow(accepted(card.value, line, isQuick))
  }

  /** Looks for the code in the box, which is free for the next one at once. */
  function find() {
    const code = barcode.value.replace('+', '').trim()
    barcode.value = ''
    if (!code) return
    stage.show()
    pending.value++
    return inTurn(async () => {
      await until(isShown) // who has left the review scans nothing more
      const { sheetNo } = open.order!
      const search = { barcode: code, sheetNo, companyId, searchType: 2 }
      await follow(scanned(card.value, await askList('scanReviewSortingGoodsAlone', search), isQuick))
    }).finally(() => pending.value--)
  }

  onKey((key) => {
    if (key === 'Enter') void find()
    else if (key.length === 1) barcode.value += key
  })

  async function scan() {
    const code = await scanCode()
    if (!code) return
    if (code.isQrCode) return showToast('请扫描条形码')
    barcode.value = code.text
    return find()
  }

  /** How much of the goods on the card is to be packed. */
  function countOf({ current }: Card) {
    const num = Number(current?.reviewNum ?? 0)
    if (!(num > 0)) showFailToast('请输入复核数量')
    else if (num > leftOf(current!)) showToast('复核数量超出拣货数量请检查！')
    else return num
  }

  const packAndSwitch = useAction(async () => {
    const num = countOf(card.value)
    if (!num) return
    const line = card.value.current!
    await open.pack(line, num)
    sayPacked(line, num)
    await review.reload()
  })

  /** What was on the card when the button was tapped may have been packed meanwhile. */
  const pack = open.useChange(async ({ id }: ReviewLine) => {
    const line = card.value.current
    const num = line?.id === id && countOf(card.value)
    if (!num) return
    const { goodsId, packId, isSpecification, sheetNo: sortSheetNo } = line
    const key = { companyId, goodsId, packId, isSpecification, sortSheetNo, id }
    let isAddOldContainer: boolean | undefined
    if (await ask('getPackedContainerInfoByGoodsInfo', key)) {
      const question = { content: '该商品已装入其他容器，请选择本次装箱的容器', cancleText: '当前容器' }
      isAddOldContainer = await submitPop({ ...question, confirmText: '原容器', mayWait: true })
      if (isAddOldContainer === undefined) return
    }
    await open.pack(line, num, isAddOldContainer ? { isAddOldContainer } : {})
    await review.reload()
  })

  return { card, barcode, pending, find, scan, pack }
}
