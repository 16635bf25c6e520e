/** The goods chooser: a list of goods in which the user changes the quantities in a cart. */
import { reactive, shallowReactive, watch } from 'vue'
import { type ListQuery, useList } from '@/composables/lists'
import { rowsOf, showError } from '@/service/api'
import type { SearchInfo } from '@/store/searchInfo'
import type { CartGoods, GoodsFlow } from './cart'
import type { Params } from './lineFlow'
import { useLines } from './lines'
import { editRemark } from './remarks'
import type { Totals } from './serviceCart'

/** The criteria above the list, besides the search text. */
export interface GoodsCriteria {
  /** One of the quick choices. '' and 0 mean all goods. */
  secondSelect: number | ''
  /** Empty for all classes. */
  goodsClass: { id?: number; name?: string }
  /** Limits the list to the goods of this supplier. */
  supplier?: SearchInfo['supplierInfo']
}
export type GoodsQuery = ListQuery<GoodsCriteria, 'chooseGoodsSearchInfo'>

export type QuickChoice = [label: string, value: GoodsCriteria['secondSelect']]

export interface ChooserFlow<Goods extends CartGoods, Line> extends GoodsFlow<Goods, Line> {
  find(search: GoodsQuery): Promise<Goods[]>
  /** Loads the whole cart, whose goods also work with `units`. */
  page(key: Params): Promise<Totals & { list: CartGoods[] }>
  /** The quantities of a line that isn't in the cart. */
  none: Partial<Line>
  /** Additional text, such as the size. */
  note?(goods: Goods): string
  /** The price on the card of goods whose units are on a separate sheet. */
  price(goods: Goods): number | string
  /** Whether the units are on a separate sheet. Default: if there are several. */
  hasSheet?(goods: Goods): boolean
  /** Label on the picture. */
  mark?(goods: Goods): string | undefined
}

const prices = ['goodsPrice', 'activityPrice']

/**
 * Copies the quantities in a cart to the same goods in a list, and the prices of the units that are ordered. All other
 * prices stay: the user may have typed one that will be saved together with the quantity. The order rule and the
 * activity stay as well, because the cart may lack them. The service expects its last `isHave` back with every change.
 */
export function copyCartLines<Goods extends CartGoods, Line>(
  { units, none = {} }: Pick<GoodsFlow<Goods, Line>, 'units'> & { none?: Partial<Line> },
  rows: Goods[],
  cart: CartGoods[],
) {
  for (const goods of rows) {
    const inCart = cart.find(({ goodsId }) => goodsId === goods.goodsId)
    const cartUnits = inCart ? units(inCart as Goods) : []
    for (const { line, id, count } of units(goods)) {
      const saved = cartUnits.find((unit) => unit.id === id)?.line
      const isOrdered = Number(saved?.[count]) > 0
      const copied = Object.entries(saved ?? {}).filter(
        ([field]) => [count, 'isHave'].includes(field) || field in none || (isOrdered && prices.includes(field)),
      )
      Object.assign(line as object, none, Object.fromEntries(copied))
    }
  }
}

export function useChooser<Goods extends CartGoods, Line extends object>(flow: ChooserFlow<Goods, Line>) {
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })
  const key = flow.key()

  /** The cart as last loaded, with the changes made on this screen since. */
  let cartGoods: CartGoods[] = []
  /** All goods that were listed, by id, in JSON as the service has sent them. */
  const offers = new Map<number, string>()
  /** The latest load of the cart. Undefined if it has failed. */
  let cartLoad: Promise<unknown> | undefined

  const choice: GoodsCriteria = { secondSelect: 0, goodsClass: {}, supplier: undefined }
  const list = useList<Goods[], GoodsCriteria, 'chooseGoodsSearchInfo'>({
    initial: choice,
    async loadPage(query) {
      const { data: rows, isCurrent } = await lines.loadNow(() => flow.find(query))
      for (const goods of rows) offers.set(goods.goodsId, JSON.stringify(goods))
      try {
        await (cartLoad ?? refresh())
        copyCartLines(flow, rows, cartGoods)
      } catch (error) {
        showError(error)
        if (isCurrent) lines.enableWithoutCart() // the goods come with their quantities in the cart
      }
      return rows.map((goods) => reactive(goods) as Goods)
    },
    /** Queued quantities are sent first, with the prices that are shown. */
    aroundReload: (load): Promise<Goods[][]> => (list.rows.length ? lines.loadWhenSaved(load) : load()),
    pageSize: 20,
    rowKey: 'goodsId',
  })

  const lines = useLines(flow, (goods) => {
    if (goods) cartGoods = [goods, ...cartGoods.filter(({ goodsId }) => goodsId !== goods.goodsId)]
    else refresh()
  })

  /** Reloads the cart and updates the quantities in the list: other screens change the cart, too. */
  function refresh() {
    cartLoad = loadCartGoods().catch((error) => {
      cartLoad = undefined
      throw error
    })
    return cartLoad
  }
  async function loadCartGoods() {
    const cart = await lines.load(() => flow.page(key), refresh)
    if (cart === undefined) return
    lines.setTotals(cart)
    const previous = cartGoods
    cartGoods = rowsOf(cart)
    const contains = (goods: CartGoods[], id: number) => goods.some(({ goodsId }) => goodsId === id)
    resetPrices(list.rows.filter(({ goodsId: id }) => contains(previous, id) && !contains(cartGoods, id)))
    copyCartLines(flow, list.rows, cartGoods)
  }

  function resetPrices(rows: Goods[]) {
    for (const goods of rows) Object.assign(goods, JSON.parse(offers.get(goods.goodsId)!))
  }
  // Prices typed for goods that were never ordered don't count for the next order either.
  watch(
    () => lines.orderCount,
    () => {
      resetPrices(list.rows)
      copyCartLines(flow, list.rows, [])
    },
  )

  return {
    flow,
    list,
    lines,
    refresh,
    loadTotals: () => lines.loadTotals(() => flow.page(key)),
    isEmpty: () => !lines.totals?.typeCount,
    sheet,
    openSheet: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    editRemark: (goods: Goods) => editRemark(flow.remarks!, goods, lines.inTurn),
  }
}

export type Chooser<Goods extends CartGoods, Line extends object> = ReturnType<typeof useChooser<Goods, Line>>
