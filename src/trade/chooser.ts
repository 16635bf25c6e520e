/** Goods to choose from for a cart: each shows what the cart holds of it. */
import { reactive, shallowReactive } from 'vue'
import type { SearchInfo } from '@/store/searchInfo'
import { rowsOf } from '@/utils/ask'
import { type Asked, useList } from '@/utils/lists'
import { type CartGoods, type GoodsFlow, type Params, type Totals, useLines } from './cart'
import { annotate } from './remarks'

/** What the user chooses above the goods. */
export interface Choice {
  /** One of the quick choices; '' or 0 all goods. */
  secondSelect: number | ''
  /** An empty record for all classes. */
  goodsClass: { id?: number; name?: string }
  /** Whose goods. */
  supplier?: SearchInfo['supplierInfo']
}
export type Search = Asked<Choice, 'chooseGoodsSearchInfo'>

export type QuickChoice = [label: string, value: Choice['secondSelect']]

export interface ChooserFlow<Goods extends CartGoods, Line> extends GoodsFlow<Goods, Line> {
  find(search: Search): Promise<Goods[]>
  /** Without paging the whole cart, whose goods have the same units. Without one, what is chosen stays on the phone. */
  page?(key: Params): Promise<Totals & { list: CartGoods[] }>
  /** The quantities of a line that the cart doesn't hold. */
  none: Partial<Line>
  /** Size, and what else there is to know. */
  note?(goods: Goods): string
  /** Of goods whose units stand on a sheet of their own: those with several, unless the flow says otherwise. */
  price(goods: Goods): number | string
  hasSheet?(goods: Goods): boolean
  /** Stands on the picture. */
  mark?(goods: Goods): string | undefined
}

/** Brings goods to what a cart holds of them. */
export function showHeld<Goods extends CartGoods, Line>(
  { units, none }: Pick<GoodsFlow<Goods, Line>, 'units'> & { none?: Partial<Line> },
  rows: Goods[],
  cart: CartGoods[],
) {
  for (const goods of rows) {
    const held = cart.find(({ goodsId }) => goodsId === goods.goodsId)
    const lines = held ? units(held as Goods) : []
    for (const { line, id } of units(goods)) {
      Object.assign(line as object, lines.find((unit) => unit.id === id)?.line ?? none)
    }
  }
}

export function useChooser<Goods extends CartGoods, Line extends object>(flow: ChooserFlow<Goods, Line>) {
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })
  const key = flow.key()

  /** What the cart holds, as far as this screen knows, and who waits to know. */
  let held: CartGoods[] = []
  let reading: Promise<unknown> | undefined

  const choice: Choice = { secondSelect: 0, goodsClass: {}, supplier: undefined }
  const list = useList<Goods[], Choice, 'chooseGoodsSearchInfo'>({
    choice,
    async page(asked) {
      const found = await flow.find(asked)
      await (reading ?? refresh())
      if (flow.page) showHeld(flow, found, held)
      return found.map((goods) => reactive(goods) as Goods)
    },
    pageSize: 20,
    by: 'goodsId',
  })

  const lines = useLines(flow, (goods) => {
    if (!goods) return void refresh()
    const isSame = ({ goodsId }: CartGoods) => goodsId === goods.goodsId
    held = [goods, ...held.filter((one) => !isSame(one))]
    showHeld(flow, list.rows.filter(isSame), held) // they may have been found once more
  })

  /** Brings all goods to what the cart holds now: other screens change it too. */
  function refresh() {
    reading = read().catch((error) => {
      reading = undefined
      throw error
    })
    return reading
  }
  async function read() {
    if (!flow.page) return
    held = rowsOf(lines.takeTotals(await lines.load(() => flow.page!(key), refresh)))
    showHeld(flow, list.rows, held)
  }

  return {
    flow,
    list,
    lines,
    refresh,
    sum: () => lines.sum(() => flow.page!(key)),
    isEmpty: () => !lines.totals?.typeCount,
    sheet,
    unfold: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    annotate: (goods: Goods) => annotate(flow.remarks!, goods, lines.inTurn),
  }
}

export type Chooser<Goods extends CartGoods, Line extends object> = ReturnType<typeof useChooser<Goods, Line>>
