/** Goods that are added to an order while it is edited. They stay on the phone until the user confirms them. */
import { showToast } from 'vant'
import { reactive, shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import { useAction } from '@/utils/ask'
import { costOf } from '@/utils/money'
import { useUnsaved } from '@/utils/unsaved'
import type { CartGoods, Totals } from './cart'
import { type ChooserFlow, useChooser } from './chooser'
import { exact } from './quantity'

/** Goods with the units of which the user wants some. */
export interface Addition<Goods, Line> {
  goods: Goods
  lines: (Line & { packId: number; isSpecification?: boolean })[]
}

/** An order that is being edited, as the screen sees it on which goods are added. */
export interface OpenOrder<Goods extends CartGoods, Line> {
  /** What can be added, at the prices at which it goes into the order. */
  offer: ChooserFlow<Goods, Line>
  /** What it holds now, line by line. */
  held(): { num: number | string; price: number | string }[]
  add(additions: Addition<Goods, Line>[]): void
}

function totalsOf(lines: ReturnType<OpenOrder<CartGoods, unknown>['held']>): Totals {
  const sum = (figure: (line: (typeof lines)[number]) => number) =>
    lines.reduce((total, line) => total + figure(line), 0)
  return {
    totalAmount: costOf(lines),
    totalNum: exact(sum(({ num }) => Number(num))),
    typeCount: lines.length,
  }
}

export function useAdditions<Goods extends CartGoods, Line extends object>(order: OpenOrder<Goods, Line>) {
  const { offer } = order
  /** By their id. What is chosen stays so while the user looks for other goods. */
  const chosen = reactive(new Map()) as Map<number, Goods>

  function empty(goods: Goods) {
    for (const { line } of offer.units(goods)) Object.assign(line, offer.none)
    return goods
  }

  const chooser = useChooser<Goods, Line>({
    ...offer,
    kind: undefined,
    async find(search) {
      const found = await offer.find(search)
      return found.map((goods) => chosen.get(goods.goodsId) ?? empty(goods))
    },
    page: undefined,
    totals: undefined,
    mayPrice: async () => false,
    write: ({ goods }) => void chosen.set(goods.goodsId, goods),
  })

  const additions = () =>
    [...chosen.values()]
      .map((goods) => ({
        goods,
        lines: offer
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

  const totals = shallowRef<Totals>()
  const count = () => (totals.value = totalsOf(order.held()))
  onShow(count)

  /** Puts what was chosen into the order. */
  async function add() {
    await chooser.lines.settled()
    const wanted = additions()
    if (!wanted.length) return false
    order.add(wanted)
    for (const goods of chosen.values()) empty(goods)
    chosen.clear()
    count()
    showToast('添加成功')
    return true
  }

  return { chooser, totals, add, confirm: useAction(async () => (await add()) || showToast('请先选择商品')) }
}

export type Additions<Goods extends CartGoods, Line extends object> = ReturnType<typeof useAdditions<Goods, Line>>

/** What the order holds already becomes more. Units that it lacks, or holds only in lines that don't grow, get new lines. */
export function mergeGoods<Goods extends { goodsId: number }, Line extends { packId?: number }>(
  held: Goods[],
  added: Goods[],
  linesOf: (goods: Goods) => Line[],
  count: keyof Line,
  grows: (line: Line) => boolean = () => true,
) {
  for (const goods of added) {
    const same = held.find(({ goodsId }) => goodsId === goods.goodsId)
    if (!same) {
      held.push(goods)
      continue
    }
    const lines = linesOf(same)
    for (const line of linesOf(goods)) {
      const old = lines.find((one) => one.packId === line.packId && grows(one))
      if (old) Object.assign(old, { [count]: exact(Number(old[count]) + Number(line[count])) })
      else lines.push(line)
    }
  }
}
