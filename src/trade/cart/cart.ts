/**
 * The cart of an order, return or purchase, as its screens show it. Each flow describes its own cart in a `CartFlow`.
 * The state shared by all screens is in serviceCart.ts, the editing of quantities and prices in lines.ts. A screen shows
 * the last response of the service, with the changes that aren't saved yet on top.
 */
import { showSuccessToast } from 'vant'
import { reactive, shallowReactive } from 'vue'
import { useList } from '@/composables/lists'
import { requestReply, rowsOf } from '@/service/api'
import type { ApiName } from '@/service/endpoints'
import type { Data, ServiceReply } from '@/service/http'
import { askToConfirm } from '@/shell/dialogs'
import { isNumberFocused } from '@/shell/keyboard'
import { createQueue } from '@/shell/queue'
import { costOf } from '@/utils/money'
import type { Field, LineFlow, Params } from './lineFlow'
import { useLines } from './lines'
import { editRemark, type Remarks, saveRemark } from './remarks'
import { getServiceCart, type Totals } from './serviceCart'

/** A product in a cart, with the fields that its card shows. */
export interface CartGoods {
  goodsId: number
  goodsName: string
  goodsCode: string
  barcode: string
  /** How many pieces each unit contains, as text. */
  unitStr?: string
  /** The goods are sold in variants, such as colours, instead of units. */
  isSpecification?: boolean
  subAmount: number | string
  goodsRemark?: string
}

/** A row of a card: one quantity of a line, with its price. */
export interface CartRow<Line> {
  line: Line
  /** Of the unit or variant. */
  id: number
  unit: string
  /** How many pieces the unit contains, as text. */
  pack?: string
  stock?: number | string
  /** The field of the line that contains the quantity. */
  count: Field<Line>
  /** The field with the price. Free gifts have none. */
  price?: Field<Line>
  /** The price is higher than that of the last purchase. */
  isPriceIncreased?: boolean
  /** The field with the quantity that is given free with this one. */
  gift?: Field<Line>
  /** Label for the kind of price. */
  tag?: { text: string; look?: 'sale' }
}

/** Describes goods with quantities that the user can change, in a cart or in the goods chooser. */
export interface GoodsFlow<Goods extends CartGoods, Line> extends LineFlow<Goods, Line> {
  /** Label of the quantity. */
  countName: string
  remarks?: Remarks
  picture(goods: Goods): string | undefined
  /** The stock as text. */
  stock?(goods: Goods): string
  /** The size, shown above the units. */
  size?(goods: Goods): string | undefined
  /** All units of the goods, including those with quantity 0. */
  units(goods: Goods): CartRow<Line>[]
}

/** Describes a cart: how it is loaded and changed, and what its cards show. */
export interface CartFlow<Goods extends CartGoods, Line> extends GoodsFlow<Goods, Line> {
  page(params: Params): Promise<Totals & { list: Goods[] }>
  /** Removes the goods with all their lines. Returns a message for the user, if there is one. */
  remove(params: Params): Promise<string | undefined>
  /** Adds the goods with a barcode. If several match, the service replies with status 300 and a list of them. */
  scan?(params: Params): Promise<ServiceReply>
  /** Converts an item of that list to goods of the cart. */
  goodsOf?(item: Data): Goods
  /** The rows of a card. Default: all units with a quantity. */
  rows?(goods: Goods): CartRow<Line>[]
  /** Goods without a quantity or a remark have no card. Default: they have one, so that the user can delete them. */
  hidesEmpty?: true
}

/** Loads a cart or a page of it. For an empty cart, the service may send null. */
export async function requestCart(api: ApiName, params: Params): Promise<Data> {
  const { data } = await requestReply(api, params, { errAlert: false })
  return { list: [], ...data }
}

export const amountOf = <Line>(rows: Pick<CartRow<Line>, 'line' | 'count' | 'price'>[]) =>
  costOf(rows.map(({ line, count, price }) => ({ num: line[count] as number, price: line[price!] as number })))

/**
 * The cart on one screen. `isEntry`: on the entry screen, where the order is put together, the cart also has totals.
 * The screen with the whole cart shows none.
 */
export function useCart<Goods extends CartGoods, Line extends object>(flow: CartFlow<Goods, Line>, isEntry = false) {
  const key = flow.key()
  const rows = flow.rows ?? ((goods: Goods) => flow.units(goods).filter(({ line, count }) => Number(line[count])))
  const pageSize = isEntry ? 5 : 10
  /** The sheet with all units of some goods, including those with quantity 0. */
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })
  /** Goods whose removal is pending. */
  const removing = shallowReactive(new Set<Goods>())

  const list = useList({
    async loadPage({ pageNum, pageSize }): Promise<Totals & { list: Goods[] }> {
      const page = await flow.page({ ...key, pageNum, pageSize })
      return { ...page, list: rowsOf(page).map((goods) => reactive(goods) as Goods) }
    },
    async aroundReload(load) {
      const pages = await lines.load(load, reloadList)
      if (pages) lines.setTotals(pages[0])
      return pages
    },
    pageSize,
    rowKey: 'goodsId',
  })
  list.keepRowsWhile(isNumberFocused)
  const reloadList = (): Promise<void> => list.reload()

  const lines = useLines(isEntry ? flow : { ...flow, totals: undefined }, (goods) => {
    if (!goods || !list.rows.includes(goods)) {
      lines.invalidate()
      return void reloadList()
    }
    if (!flow.answer) goods.subAmount = amountOf(flow.units(goods))
    removeIfEmpty(goods)
  })

  function removeIfEmpty(goods: Goods) {
    if (goods !== sheet.goods && !rows(goods).length) list.removeRow(goods)
  }

  return {
    key,
    flow,
    rows,
    lines,
    list,
    reload() {
      lines.loadRights()
      return reloadList()
    },
    loadTotals: () => lines.loadTotals(() => flow.page({ ...key, pageNum: 1, pageSize })),
    /** False while the list is loading. */
    isEmpty: () => !list.rows.length && list.state === 'done',
    /** Scanned codes are processed one after the other, including the selection if several goods match. */
    scanInTurn: createQueue(),

    sheet,
    openSheet: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    closeSheet() {
      const goods = sheet.goods!
      sheet.goods = undefined
      removeIfEmpty(goods)
    },

    removing,
    async remove(goods: Goods) {
      if (removing.has(goods) || !(await askToConfirm({ content: `确定要删除${goods.goodsName}?`, destroys: true })))
        return
      removing.add(goods)
      const { goodsId, goodsName } = goods
      await lines.inTurn(async () => {
        const message = await flow.remove({ ...key, goodsId })
        if (message) showSuccessToast(message)
        list.removeRow(goods)
        for (const [input, name] of lines.refusedInputs) if (name === goodsName) lines.refusedInputs.delete(input)
        lines.uncertainGoods.delete(goodsName)
      }, goodsName)
      removing.delete(goods)
      lines.updateTotals()
    },
    editRemark: (goods: Goods) => editRemark(flow.remarks!, goods, lines.inTurn, isEntry),
    saveRemark: (goods: Goods, remark: string) => saveRemark(flow.remarks!, goods, lines.inTurn, remark),
  }
}

export type Cart<Goods extends CartGoods, Line extends object> = ReturnType<typeof useCart<Goods, Line>>

export type CartId = Pick<LineFlow<never, never>, 'kind' | 'key'>

/** Loads cart data for the settlement, after all pending changes are saved. */
export function loadCart<T>(flow: CartId, load: (key: Params) => Promise<T>) {
  const key = flow.key() // read before waiting: the user may choose another customer in the meantime
  return flow.kind ? getServiceCart(flow.kind, key).loadWhenSaved(() => load(key)) : load(key)
}

/** Call before submitting the order, see `startNextOrder`. */
export function invalidateCart({ kind, key }: CartId) {
  if (kind) getServiceCart(kind, key()).startNextOrder()
}
