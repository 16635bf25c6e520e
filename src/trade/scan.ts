/** Goods that are scanned into a cart. */
import { showSuccessToast } from 'vant'
import { type Ref, reactive, ref, shallowRef, watch } from 'vue'
import { scanCode } from '@/platform/scan'
import { Refusal, rowsOf, useAction } from '@/utils/ask'
import type { Data } from '@/utils/request'
import type { Cart, CartGoods, CartRow } from './cart'
import { showHeld } from './chooser'

/** One of several goods with the same code, in the unit that the user wants. */
interface Choice<Goods, Line> {
  goods: Goods
  row: CartRow<Line>
}

/** `checked` as in useParties: it waits until the cart is the one that will be used. */
export function useScan<Goods extends CartGoods, Line extends object>(
  cart: Ref<Cart<Goods, Line>>,
  checked: () => Promise<boolean>,
) {
  const choices = shallowRef<Choice<Goods, Line>[]>([])
  const isChoosing = ref(false)
  watch(cart, () => (isChoosing.value = false)) // the quantities are those of the other cart

  /** Goods that share a code come like those in the catalogue, at its prices. */
  async function offer(found: Data[]) {
    const { flow, key, lines } = cart.value
    const all = found.map((one) => reactive(flow.goodsOf!(one)) as Goods)
    showHeld(flow, all, rowsOf(await flow.page(key)))
    if (lines !== cart.value.lines) return // nobody chooses for another customer
    choices.value = all.map((goods, index) => {
      const units = flow.units(goods)
      const row = units.find(({ id }) => String(id) === String(found[index].packId)) ?? units[0]
      return reactive({ goods, row }) as Choice<Goods, Line>
    })
    isChoosing.value = true
  }

  return reactive({
    choices,
    isChoosing,
    /** `@click` of a button. */
    async start({ target }: Event) {
      const code = await scanCode()
      if (!code || !(await checked())) return
      const { flow, key, lines, list } = cart.value
      const isDone = await lines.inTurn(async () => {
        try {
          const { msg } = await flow.scan!({ ...key, barcode: code.text })
          showSuccessToast(msg)
          lines.forget()
        } catch (error) {
          if (!(error instanceof Refusal && error.status === 300)) throw error
          if (lines === cart.value.lines) await offer(error.data)
        }
      })
      if (!isDone || isChoosing.value) return
      void list.pull()
      ;(target as Element).closest('.screen')?.scrollTo(0, 0)
    },
    /** One more of the chosen goods. */
    choose: useAction(async ({ goods, row }: Choice<Goods, Line>) => {
      if (cart.value.lines.step(goods, row.line, row.count, 'up')) isChoosing.value = false
    }),
  })
}

export type Scan<Goods extends CartGoods, Line extends object> = ReturnType<typeof useScan<Goods, Line>>
