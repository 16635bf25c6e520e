/**
 * Carts that the service keeps. Each flow describes its own in a CartFlow. How a line is changed, what the user reads, and
 * what happens when an answer is late, refused or lost, is the same for all and stands here.
 */
import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, ref, shallowReactive } from 'vue'
import { useScreen } from '@/shell/screen'
import { top } from '@/shell/stack'
import { askReply, NoAnswer, rowsOf, tell, whileLoading } from '@/utils/ask'
import { usePagedList } from '@/utils/lists'
import { costOf } from '@/utils/money'
import type { Data, ServiceReply } from '@/utils/request'
import type { ApiName } from '@/utils/serverice'
import { submitPop } from '@/utils/submitPop'
import type { Move } from './quantity'
import { annotate, type Remarks, saveRemark } from './remarks'

type Params = Record<string, unknown>
type Field<Line> = keyof Line & string

/** Thrown by a check: the change may not be. The old figure returns, and the user reads the reason, if there is one. */
export class Stop extends Error {}

/** A figure of a line on its way to the service. */
export interface Change<Goods, Line> {
  goods: Goods
  field: Field<Line>
  isPrice: boolean
  move: Move
  was: Readonly<Line>
  /** The line as it is to be. */
  line: Line
}

/** The check of "-" where nothing is left to take away. */
export function checkDown<Line>({ was, field, move }: Change<unknown, Line>) {
  if (move === 'down' && !(Number(was[field]) > 0)) throw new Stop('商品不能在减了')
}

export interface Totals {
  totalAmount: number | string
  totalNum: number | string
  typeCount: number
  /** The decimals of the cart's quantities, as a mode of changeNum. */
  commodityUnit?: number
}

/** How the lines of a cart change. */
export interface LineFlow<Goods, Line> {
  /** What names the cart in every request. */
  key(): Params
  /** Steps a quantity, or brings a typed one to what the goods allow. */
  fit(change: Change<Goods, Line>): void
  /** What an emptied box counts as: its old figure returns unless the flow says otherwise. */
  emptied?(isPrice: boolean): number | undefined
  /** Throws a Stop when the change may not be. It may ask the service and the user first. */
  check?(change: Change<Goods, Line>): void | Promise<void>
  /** What the service is told, besides the key. Nothing when this change stays on the phone; a cart without it lives there. */
  write?(change: Change<Goods, Line>): [api: ApiName, params: Params] | undefined
  /** Brings the goods to what the service answered. */
  answer?(change: Change<Goods, Line>, data: Data): void
  /** Read after every change. */
  totals?(key: Params): Promise<Totals>
  /** What the user reads who has to wait for the service. */
  cover?: string
  /** As in Totals, where the cart doesn't tell it: whole numbers if nobody does. */
  commodityUnit?: number
  mayPrice(): Promise<boolean>
}

/** For lines that live on the phone: any figure will do, and everybody may change it, unless the flow says otherwise. */
export const onPhone = { key: () => ({}), fit() {}, mayPrice: async () => true }

/** By their screens: what tells each that a cart has changed. */
const screens = new WeakMap<object, () => void>()

/** The changes under way, also those begun on a screen that is covered or closed by now, and the end of the last one. */
const underWay = ref(0)
let latest = Promise.resolve()
let lastFailure = Number.NEGATIVE_INFINITY

/** Whether the touch under way has left a box in which something was typed. */
let isLeaving = false
addEventListener('pointerdown', () => (isLeaving = false), true)

/**
 * Changes lines, on the screens that show a cart and on those that fill it. `changed` is told which goods have changed;
 * without goods, nobody knows what the cart holds now.
 */
export function useLines<Goods, Line extends object>(
  flow: LineFlow<Goods, Line>,
  changed: (goods?: Goods) => void = () => {},
) {
  const screen = useScreen()
  const totals = ref<Totals>()
  const mayPrice = ref(false)
  const lastTap = { up: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }
  let changes = 0
  let asked = 0
  let changesCounted = 0

  /** Works on the cart in the order in which the user did. */
  function inTurn(work: () => Promise<void>) {
    underWay.value++
    latest = latest
      .then(work)
      .catch((error) => {
        lastFailure = Date.now()
        if (!(error instanceof Stop)) tell(error)
        else if (error.message) showToast(error.message)
        if (error instanceof NoAnswer) hasChanged()
      })
      .finally(() => underWay.value--)
    return latest
  }

  function hasChanged(goods?: Goods) {
    changes++
    changed(goods)
    if (screen !== top.value) screens.get(top.value)?.() // it may have been read before the change arrived
  }
  screens.set(screen, hasChanged)

  /** Reads what the cart holds. What was read before a change may be older than the change. */
  async function upToDate<T>(read: () => Promise<T>): Promise<T> {
    const before = changes
    const found = await read()
    return changes === before ? found : upToDate(read)
  }

  /** Takes the totals of an answer, unless newer ones have been asked for. Of an empty cart nothing may come. */
  async function takeTotals<T extends Totals>(answer: Promise<T>) {
    const mine = ++asked
    const before = changes
    const found = await answer
    if (mine === asked) {
      totals.value = {
        totalAmount: found?.totalAmount ?? 0,
        totalNum: found?.totalNum ?? 0,
        typeCount: Number(found?.typeCount ?? 0),
        commodityUnit: found?.commodityUnit ?? totals.value?.commodityUnit,
      }
      changesCounted = before
    }
    return found
  }

  function change(goods: Goods, line: Line, field: Field<Line>, move: Move, typed?: number | string, isPrice = false) {
    const key = flow.key()
    const before = { ...line }
    if (typed !== undefined) Object.assign(line, { [field]: String(typed) })

    return inTurn(async () => {
      const was = typed === undefined ? { ...line } : before
      const next = { ...line, ...(typed !== undefined && { [field]: typed }) }
      const change = { goods, field, isPrice, move, was, line: next }
      let fallback: object = was
      try {
        if (!isPrice) flow.fit(change)
        await flow.check?.(change)
        const shown = { ...next, [field]: String(next[field]) } // as a number, a 0 would hide its row before the answer
        Object.assign(line, shown)
        if (move === 'typed') fallback = shown // refused, it stays to be mended
        const request = flow.write?.(change)
        const answer = request && askReply(request[0], { ...key, ...request[1] })
        const reply = await (answer && flow.cover ? whileLoading(flow.cover, answer) : answer)
        Object.assign(line, next)
        if (!isPrice && !Number(next[field])) Object.assign(line, { [field]: 0 }) // with decimals it would keep its row
        flow.answer?.(change, reply?.data)
        hasChanged(goods)
        if (reply) showSuccessToast(reply.msg)
        if (flow.totals && (reply || !flow.write)) takeTotals(flow.totals(key)).catch(() => {})
      } catch (error) {
        Object.assign(line, fallback)
        throw error
      }
    })
  }

  /** Takes what was typed into a box. */
  function take(goods: Goods, line: Line, field: Field<Line>, typed?: number | string, isPrice = false) {
    isLeaving = true
    const figure = typed === '' ? flow.emptied?.(isPrice) : Number(typed)
    if (figure !== undefined) void change(goods, line, field, 'typed', isPrice ? figure.toFixed(2) : figure, isPrice)
  }

  return reactive({
    busy: computed(() => underWay.value > 0),
    /** The decimals of quantities, as a mode of changeNum. */
    mode: computed(() => flow.commodityUnit ?? totals.value?.commodityUnit ?? 1),
    totals,
    mayPrice,
    inTurn,
    hasChanged,
    upToDate,
    takeTotals,
    /** Whether nothing has changed since the totals were read. */
    counted: () => !!totals.value && changes === changesCounted,
    async askRights() {
      mayPrice.value = await flow.mayPrice()
    },
    /**
     * "+" or "-", once at a time; taps in quick succession count as one. The tap by which a box is left waits for what was
     * typed there. Tells whether this one counts.
     */
    step(goods: Goods, line: Line, field: Field<Line>, move: 'up' | 'down') {
      const now = Date.now()
      if ((underWay.value && !isLeaving) || now - lastTap[move] <= 300) return false
      lastTap[move] = now
      void change(goods, line, field, move)
      return true
    },
    setCount: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed),
    setPrice: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed, true),
    /** Waits for the changes under way. False: the user has just read that one failed, and may not know yet. */
    async settled() {
      await latest
      return Date.now() - lastFailure > 300
    },
  })
}

export type Lines<Goods, Line extends object> = ReturnType<typeof useLines<Goods, Line>>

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

/** A cart as the home of an order shows it, where the order is put together, or as the list of the whole cart does. */
export function useCart<Goods extends CartGoods, Line extends object>(flow: CartFlow<Goods, Line>, isHome = false) {
  const rows = flow.rows ?? ((goods: Goods) => flow.units(goods).filter(({ line, count }) => line[count]))
  const pageSize = isHome ? 5 : 10
  const sheet = shallowReactive<{ isOpen: boolean; goods?: Goods }>({ isOpen: false })

  const list = usePagedList(load, pageSize, 'goodsId')
  async function load(pageNum: number): Promise<Goods[]> {
    const page = await lines.upToDate(() => lines.takeTotals(flow.page({ ...flow.key(), pageNum, pageSize })))
    return rowsOf(page).map((goods) => reactive(goods) as Goods)
  }

  const lines = useLines(isHome ? flow : { ...flow, totals: undefined }, (goods) => {
    if (!goods) sheet.isOpen = false
    if (!goods || !list.rows.includes(goods)) return void list.reload(true)
    if (!flow.answer) goods.subAmount = amountOf(flow.units(goods))
    leaveIfEmpty(goods)
  })

  function leaveIfEmpty(goods: Goods) {
    if (goods !== sheet.goods && !rows(goods).length) list.drop(goods)
  }

  let reading: Promise<void> | undefined

  return {
    flow,
    rows,
    lines,
    list,
    reload() {
      sheet.isOpen = false
      lines.totals = undefined
      reading = list.reload()
      void lines.askRights()
    },
    /** Waits until that is known. */
    async isEmpty() {
      await reading
      return !list.rows.length
    },
    /** Whether nothing in it costs anything, as far as one knows. */
    isFree: () =>
      !Number(lines.totals?.totalAmount) && (lines.counted() || !list.rows.some((goods) => Number(goods.subAmount))),

    /** All units of some goods, those without a quantity included. */
    sheet,
    unfold: (goods: Goods) => void Object.assign(sheet, { goods, isOpen: true }),
    fold() {
      const goods = sheet.goods!
      sheet.goods = undefined
      leaveIfEmpty(goods)
    },

    async remove(goods: Goods) {
      const key = flow.key()
      if (!(await submitPop({ content: `确定要删除${goods.goodsName}?` }))) return
      await lines.inTurn(async () => {
        const message = await flow.remove({ ...key, goodsId: goods.goodsId })
        if (message) showSuccessToast(message)
        lines.hasChanged(goods)
        list.drop(goods)
        if (isHome && flow.totals) lines.takeTotals(flow.totals(key)).catch(() => {})
      })
    },
    annotate: (goods: Goods) => annotate(flow.remarks!, goods, isHome),
    saveRemark: (goods: Goods, remark: string) => saveRemark(flow.remarks!, goods, remark),
  }
}

export type Cart<Goods extends CartGoods, Line extends object> = ReturnType<typeof useCart<Goods, Line>>
