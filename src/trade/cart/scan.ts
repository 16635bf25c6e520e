/** Adds scanned goods to a cart. */
import { showSuccessToast } from 'vant'
import { type Ref, reactive, ref, shallowRef, watch } from 'vue'
import { useAction } from '@/composables/actions'
import type { PagedList } from '@/composables/lists'
import { scanCode } from '@/platform/scan'
import { hasStatus, rowsOf } from '@/service/api'
import type { Data, ServiceReply } from '@/service/http'
import { blurNumberInput, typingEnded } from '@/shell/keyboard'
import { until } from '@/shell/popups'
import { delay } from '@/utils/timing'
import type { Cart, CartGoods, CartRow } from './cart'
import { copyCartLines } from './chooser'
import type { Params } from './lineFlow'

/** One of several goods with the same barcode, and its selected unit. */
interface Match<Goods, Line> {
  goods: Goods
  row: CartRow<Line>
}

const scrollToTop = (target?: EventTarget | null) => (target as Element | null)?.closest('.screen')?.scrollTo(0, 0)

/** The cart to which codes are added, on the screen that shows it. */
interface ScannedCart {
  flow: { scan?(params: Params): Promise<ServiceReply> }
  key: Params
  lines: { invalidate(): void; inTurn(work: () => Promise<void>, barcode: string): Promise<boolean> }
  list: Pick<PagedList<unknown>, 'pullToRefresh'> & { reload(): Promise<void> }
}

/**
 * Adds the goods with a scanned code. `showMatches` opens the choice if there are several. Resolves when the next code can
 * be processed: the user sees the new goods, has chosen some or has read the error.
 */
export async function addScanned(
  barcode: string,
  { flow, key, lines, list }: ScannedCart,
  isChoosing: Ref<boolean>,
  showMatches: (items: Data[]) => unknown,
  target?: EventTarget | null,
) {
  // Until the reload, a change would send the quantity from before the scan, even if only a price is being typed.
  await typingEnded()
  blurNumberInput()
  lines.invalidate()
  const isDone = await lines.inTurn(async () => {
    try {
      const { msg } = await flow.scan!({ ...key, barcode })
      showSuccessToast(msg)
    } catch (error) {
      if (!hasStatus(error, 300) || !error.data?.length) throw error
      await showMatches(error.data)
    }
  }, barcode)
  if (isDone && !isChoosing.value) {
    void list.pullToRefresh()
    return scrollToTop(target)
  }
  await until(() => !isChoosing.value)
  lines.invalidate() // the chosen goods are still being added
  void list.reload()
  if (!isDone) await delay(2000) // the next toast would replace the error
}

/** `checked` is that of `useParties`. */
export function useScan<Goods extends CartGoods, Line extends object>(
  cart: Ref<Cart<Goods, Line>>,
  checked: () => Promise<boolean>,
) {
  const matches = shallowRef<Match<Goods, Line>[]>([])
  const isChoosing = ref(false)
  watch(cart, () => (isChoosing.value = false)) // the quantities belong to the previous cart

  /** Lets the user choose between goods with the same barcode. The prices of the cart replace the catalogue prices. */
  async function showMatches({ flow, key, lines }: Cart<Goods, Line>, items: Data[]) {
    const loaded = items.map((item) => {
      const goods = reactive(flow.goodsOf!(item)) as Goods
      const units = flow.units(goods)
      const row = units.find(({ id }) => String(id) === String(item.packId)) ?? units[0]
      // A scan returns the price of the scanned unit with the goods.
      Object.assign(row.line, { [row.price!]: item.goodsPrice ?? row.line[row.price!] })
      return reactive({ goods, row }) as Match<Goods, Line>
    })
    const cartGoods = rowsOf<CartGoods>(await flow.page(key))
    for (const { goods } of loaded) copyCartLines(flow, [goods], cartGoods)
    if (lines !== cart.value.lines) return // the user has chosen another customer or warehouse
    matches.value = loaded
    isChoosing.value = true
  }

  return reactive({
    matches,
    isChoosing,
    /** Click handler of the scan button. */
    async start({ target }: Event) {
      const code = await scanCode()
      if (!code) return
      const scannedFor = cart.value
      // The check may replace the warehouse. If the user has chosen another customer meanwhile, the code still belongs
      // to the first one.
      const scanned = (await checked()) ? cart.value : scannedFor
      const show = (items: Data[]) => showMatches(scanned, items)
      await scanned.scanInTurn(() => addScanned(code.text, scanned, isChoosing, show, target))
    },
    /** Adds the goods that the user has chosen to the cart. */
    choose: useAction(async ({ goods, row }: Match<Goods, Line>, { target }: Event) => {
      if (!cart.value.lines.step(goods, row.line, row.count, 'up').accepted) return
      isChoosing.value = false
      scrollToTop(target)
    }),
  })
}

export type Scan<Goods extends CartGoods, Line extends object> = ReturnType<typeof useScan<Goods, Line>>
