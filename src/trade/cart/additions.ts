/** Adding goods to an order that is being edited. The selection stays on the phone until the user confirms it. */
import { showToast } from 'vant'
import { reactive } from 'vue'
import { useAction } from '@/composables/actions'
import { useUnsaved } from '@/composables/unsaved'
import { onShow } from '@/shell/screen'
import { blockDoubleTap } from '@/shell/taps'
import { costOf } from '@/utils/money'
import type { CartGoods } from './cart'
import { type ChooserFlow, useChooser } from './chooser'
import { sumOf } from './quantity'
import type { Totals } from './serviceCart'

/** Selected goods, with the units that have a quantity. */
interface Addition<Goods, Line> {
  goods: Goods
  lines: (Line & { packId: number; isSpecification?: boolean })[]
}

/** The order to which goods are added. */
export interface OpenOrder<Goods extends CartGoods, Line> {
  /** The goods chooser, with the prices of this order. */
  chooserFlow: ChooserFlow<Goods, Line>
  /** The current lines of the order. */
  getLines(): { num?: number | string; price: number | string }[]
  add(additions: Addition<Goods, Line>[]): void
}

const totalsOf = (lines: ReturnType<OpenOrder<CartGoods, unknown>['getLines']>): Totals => ({
  totalAmount: costOf(lines),
  totalNum: sumOf(...lines.map(({ num }) => num)),
  typeCount: lines.length,
})

export function useAdditions<Goods extends CartGoods, Line extends object>(order: OpenOrder<Goods, Line>) {
  const { chooserFlow } = order
  /** Selected goods by id. They stay selected when the user searches for others. */
  const selected = reactive(new Map()) as Map<number, Goods>

  const chooser = useChooser<Goods, Line>({
    ...chooserFlow,
    kind: undefined,
    page: async () => ({ list: [...selected.values()], ...totalsOf(order.getLines()) }),
    totals: undefined,
    canChangePrices: async () => false,
    write: ({ goods }) => void selected.set(goods.goodsId, goods),
  })
  onShow(() => void chooser.refresh())

  const additions = () =>
    [...selected.values()]
      .map((goods) => ({
        goods,
        lines: chooserFlow
          .units(goods)
          .filter(({ line, count }) => Number(line[count]))
          .map(({ line, id, count }) => ({
            ...line,
            packId: id,
            [count]: Number(line[count]),
            isSpecification: goods.isSpecification,
          })),
      }))
      .filter(({ lines }) => lines.length)
  useUnsaved(additions)

  /** Adds the selected goods to the order. Returns false if there are none, undefined if a typed value was refused. */
  async function add() {
    if (!(await chooser.lines.waitUntilSaved())) return
    const added = additions()
    if (!added.length) return false
    order.add(added)
    selected.clear()
    await chooser.refresh()
    showToast('添加成功')
    blockDoubleTap() // it would report that nothing is selected
    return true
  }

  return { chooser, add, confirm: useAction(async () => (await add()) === false && showToast('请先选择商品')) }
}

export type Additions<Goods extends CartGoods, Line extends object> = ReturnType<typeof useAdditions<Goods, Line>>

/**
 * Merges added goods into those of an order. Units that are already in the order get a higher quantity, all others a
 * new line. Lines for which `grows` returns false are left unchanged.
 */
export function mergeGoods<Goods extends { goodsId: number }, Line extends { packId?: number }>(
  orderGoods: Goods[],
  added: Goods[],
  linesOf: (goods: Goods) => Line[],
  count: keyof Line,
  grows: (line: Line) => boolean = () => true,
) {
  for (const goods of added) {
    const existingGoods = orderGoods.find(({ goodsId }) => goodsId === goods.goodsId)
    if (!existingGoods) {
      orderGoods.push(goods)
      continue
    }
    const lines = linesOf(existingGoods)
    for (const line of linesOf(goods)) {
      const existing = lines.find((candidate) => candidate.packId === line.packId && grows(candidate))
      if (existing) Object.assign(existing, { [count]: sumOf(existing[count] as number, line[count] as number) })
      else lines.push(line)
    }
  }
}
