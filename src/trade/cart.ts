/**
 * Carts that the service keeps, as the screens show them. Each flow describes its own in a CartFlow; what is the same for all
 * stands here, in lines.ts and in serviceCart.ts.
 */
import { showSuccessToast } from 'vant'
import { reactive, shallowReactive, shallowRef } from 'vue'
import { rowsOf } from '@/utils/ask'
import { useList } from '@/utils/lists'
import { costOf } from '@/utils/money'
import type { Data, ServiceReply } from '@/utils/request'
import { submitPop } from '@/utils/submitPop'
import { type Field, type LineFlow, type Params, useLines } from './lines'
import { annotate, type Remarks, saveRemark } from './remarks'
import { cartOf, type Totals } from './serviceCart'

export * from './lines'
export type { Totals }

/** What the card of goods in a cart shows, besides its rows. */
export interface CartGoods {
  goodsId: number
  goodsName: string
  goodsCode: string
  barcode: string
  /** What its units hold. */
  unitStr?: string
  /** Sold in specifications, such as colours, in place of units. */
  isSpecification?: boolean
  subAmount: number | string
  goodsRemark?: string
}

/** A quantity of a line, with its price. */
export interface CartRow<Line> {
  line: Line
  /** Of the unit or specification. */
  id: number
  unit: string
  /** How much one unit holds. */
  pack?: string
  /** How much there is of it. */
  stock?: number | string
  count: Field<Line>
  /** A gift has none. */
  price?: Field<Line>
  /** It is above the last one. */
  isDear?: boolean
  /** Where the quantity stands that is given with it. */
  gift?: Field<Line>
  /** Says what kind of price it is. */
  tag?: { text: string; look?: 'sale' }
}

/** Goods of which some can be ordered. */
export interface GoodsFlow<Goods extends CartGoods, Line> extends LineFlow<Goods, Line> {
  /** What the quantity is called. */
  countName: string
  remarks?: Remarks
  picture(goods: Goods): string | undefined
  /** What is left of the goods, as the user reads it. */
  stock?(goods: Goods): string
  /** Stands with their units. */
  size?(goods: Goods): string | undefined
  /** All lines of the goods, those without a quantity included. */
  units(goods: Goods): CartRow<Line>[]
}

/** A cart that is shown: its goods with their lines. */
export interface CartFlow<Goods extends CartGoods, Line> extends GoodsFlow<Goods, Line> {
  page(params: Params): Promise<Totals & { list: Goods[] }>
  /** Takes goods with all their lines away. Gives what the user reads, if anything. */
  remove(params: Params): Promise<string | undefined>
  /** Adds the goods with a bar code. Where several share it, a refusal with status 300 brings them. */
  scan?(params: Params): Promise<ServiceReply>
  /** Such goods, in the form that the cart has. */
  goodsOf?(found: Data): Goods
  /** What the card shows: the units with a quantity, unless the flow says otherwise. */
  rows?(goods: Goods): CartRow<Line>[]
}

export const amountOf = <Line>(rows: Pick<CartRow<Line>, 'line' | 'count' | 'price'>[]) =>
  costOf(rows.map(({ line, count, price }) => ({ num: line[count] as number, price: line[price!] as number })))

/** One cart, as the home of an order shows it, where the order is put together, or as the list of the whole cart does. */
export function useCart<Goods extends CartGoods, Line extends object>(flow: CartFlow<Goods, Line>, isHome = false) {
  const key = flow.key()
  const rows = flow.rows ?? ((goods: Goods) => flow.units(goods).filter(({ line, count }) => Number(line[count])))
  const pageSize = isHome ? 5 : 10
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })
  /** What the user has taken out of it, until the service knows. */
  const leaving = shallowReactive(new Set<Goods>())

  const list = useList({
    async page({ pageNum }): Promise<Goods[]> {
      const found = await flow.page({ ...key, pageNum, pageSize })
      if (pageNum === 1) lines.takeTotals(found)
      return rowsOf(found).map((goods) => reactive(goods) as Goods)
    },
    read: (ask) => lines.load(ask, renew),
    pageSize,
    by: 'goodsId',
  })
  const renew = (): Promise<void> => list.renew()

  // The list of the whole cart shows no totals.
  const lines = useLines(isHome ? flow : { ...flow, totals: undefined }, (goods) => {
    if (!goods || !list.rows.includes(goods)) {
      lines.forget()
      return void renew()
    }
    if (!flow.answer) goods.subAmount = amountOf(flow.units(goods))
    leaveIfEmpty(goods)
  })

  function leaveIfEmpty(goods: Goods) {
    if (goods !== sheet.goods && !rows(goods).length) list.drop(goods)
  }

  return {
    key,
    flow,
    rows,
    lines,
    list,
    reload() {
      void lines.askRights()
      return renew()
    },
    sum: () => lines.sum(() => flow.page({ ...key, pageNum: 1, pageSize })),
    /** As far as one knows. */
    isEmpty: () => !list.rows.length && list.state === 'done',

    /** All units of some goods, those without a quantity included. */
    sheet,
    unfold: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    fold() {
      const goods = sheet.goods!
      sheet.goods = undefined
      leaveIfEmpty(goods)
    },

    leaving,
    async remove(goods: Goods) {
      if (leaving.has(goods) || !(await submitPop({ content: `确定要删除${goods.goodsName}?` }))) return
      leaving.add(goods)
      await lines.inTurn(async () => {
        const message = await flow.remove({ ...key, goodsId: goods.goodsId })
        if (message) showSuccessToast(message)
        list.drop(goods)
      })
      leaving.delete(goods)
      lines.showSum()
    },
    annotate: (goods: Goods) => annotate(flow.remarks!, goods, lines.inTurn, isHome),
    saveRemark: (goods: Goods, remark: string) => lines.inTurn(() => saveRemark(flow.remarks!, goods, remark)),
  }
}

export type Cart<Goods extends CartGoods, Line extends object> = ReturnType<typeof useCart<Goods, Line>>

/** The home of an order: it shows another cart as soon as the key is another one. */
export function useHome<Goods extends CartGoods, Line extends object>(flow: CartFlow<Goods, Line>) {
  const cart = shallowRef(useCart(flow, true))
  function reload() {
    if (JSON.stringify(flow.key()) !== JSON.stringify(cart.value.key)) cart.value = useCart(flow, true)
    void cart.value.reload()
  }
  return { cart, reload }
}

type CartName = Pick<LineFlow<never, never>, 'kind' | 'key'>

/** What is in a cart after every change, for who makes an order of it. */
export function readCart<T>(flow: CartName, ask: (key: Params) => Promise<T>) {
  const key = flow.key() // now: the customer may be another one by the time that the changes have arrived
  return flow.kind ? cartOf(flow.kind, key).read(() => ask(key)) : ask(key)
}

/** Comes before the order: the cart will be empty, and nobody puts what another screen still shows into the next one. */
export function sellCart({ kind, key }: CartName) {
  if (kind) cartOf(kind, key()).forget()
}
