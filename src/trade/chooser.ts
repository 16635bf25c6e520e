/** Goods to choose from for a cart: each shows what the cart holds of it. */
import { reactive, shallowReactive } from 'vue'
import type { SearchInfo } from '@/store/searchInfo'
import { rowsOf } from '@/utils/ask'
import { usePagedList } from '@/utils/lists'
import { amountOf, type CartGoods, type GoodsFlow, type Totals, useLines } from './cart'
import { annotate } from './remarks'

/** What the user looks for. */
export interface Search {
  keyWord: string
  /** One of the quick choices; '' or 0 all goods. */
  secondSelect: number | ''
  /** An empty record for all classes. */
  goodsClass: { id?: number; name?: string }
  /** Whose goods. */
  supplier?: SearchInfo['supplierInfo']
}

export type QuickChoice = [label: string, value: Search['secondSelect']]

export interface ChooserFlow<Goods extends CartGoods, Line> extends GoodsFlow<Goods, Line> {
  find(search: Search & { pageNum: number; pageSize: number }): Promise<Goods[]>
  /** The whole cart, whose goods have the same units. Without one, what is chosen stays on the phone. */
  read?(): Promise<Totals & { list: CartGoods[] }>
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
  { units, none }: Pick<ChooserFlow<Goods, Line>, 'units' | 'none'>,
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
  const search = reactive<Search>({ keyWord: '', secondSelect: 0, goodsClass: {} })
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })
  const pageSize = 20

  const list = usePagedList(load, pageSize, 'goodsId')
  async function load(pageNum: number): Promise<Goods[]> {
    const find = () => flow.find({ ...search, pageNum, pageSize })
    const found = await (pageNum === 1 ? lines.upToDate(find) : find()) // goods of later pages haven't been shown yet
    return found.map((goods) => reactive(goods) as Goods)
  }

  const lines = useLines(flow, (goods) => {
    if (!goods || !list.rows.includes(goods)) void refresh()
  })

  /** Brings all goods to what the cart holds now: other screens change it too. */
  async function refresh() {
    const { read } = flow
    if (!read) return
    showHeld(flow, list.rows, rowsOf(await lines.upToDate(() => lines.takeTotals(read()))))
  }

  /** Whether nothing in the cart costs anything, as far as one knows. */
  const isFree = () =>
    !Number(lines.totals?.totalAmount) &&
    (lines.counted() || !list.rows.some((goods) => Number(amountOf(flow.units(goods)))))

  return {
    flow,
    search,
    list,
    lines,
    refresh,
    isFree,
    isEmpty: () => !lines.totals?.typeCount && (lines.counted() || isFree()),
    sheet,
    unfold: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    annotate: (goods: Goods) => annotate(flow.remarks!, goods),
  }
}

export type Chooser<Goods extends CartGoods, Line extends object> = ReturnType<typeof useChooser<Goods, Line>>
