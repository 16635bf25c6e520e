/** How the user changes the figures of a line: it is the same for all carts, and for orders that he edits on the phone. */
import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, ref, shallowRef } from 'vue'
import { askReply, NoAnswer, tell, whileLoading } from '@/utils/ask'
import type { Data } from '@/utils/request'
import type { ApiName } from '@/utils/serverice'
import type { Move } from './quantity'
import { cartOf, createCart } from './serviceCart'

export type Params = Record<string, unknown>
export type Field<Line> = keyof Line & string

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

/** How the lines of a cart change. */
export interface LineFlow<Goods, Line> {
  /** The kind of order that its cart becomes. Without one the lines live on the phone. */
  kind?: string
  /** What names the cart in every request. */
  key(): Params
  /** Steps a quantity, or brings a typed one to what the goods allow. */
  fit(change: Change<Goods, Line>): void
  /** What an emptied box counts as: its old figure returns unless the flow says otherwise. */
  emptied?(isPrice: boolean): number | undefined
  /** Throws a Stop when the change may not be. It may ask the service and the user first. */
  check?(change: Change<Goods, Line>): void | Promise<void>
  /** What the service is told, besides the key. Nothing when this change stays on the phone. */
  write?(change: Change<Goods, Line>): [api: ApiName, params: Params] | undefined
  /** Brings the goods to what the service answered. */
  answer?(change: Change<Goods, Line>, data: Data): void
  /** What the user reads who has to wait for the service. */
  cover?: string
  /** As in Totals, where the cart doesn't tell it. */
  commodityUnit?: number
  mayPrice(): Promise<boolean>
}

/** For lines that live on the phone: any figure will do, and everybody may change it, unless the flow says otherwise. */
export const onPhone = { key: () => ({}), fit() {}, mayPrice: async () => true }

/** `changed` is told which goods have changed; without goods, nobody knows what the cart holds now. */
export function useLines<Goods, Line extends object>(
  flow: LineFlow<Goods, Line>,
  changed: (goods?: Goods) => void = () => {},
) {
  const key = flow.key()
  const cart = flow.kind ? cartOf(flow.kind, key) : createCart()
  const mayPrice = ref(false)
  const renewing = shallowRef<Promise<unknown>>()
  const busy = computed(() => cart.busy.value || !!renewing.value)
  const lastTap = { up: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }
  let leftBox = Number.NEGATIVE_INFINITY

  /** A line is what the service holds. These are the figures that are on their way there, and typed ones that it has refused. */
  const wanted = reactive(new Map()) as Map<Line, { [field in Field<Line>]?: string }>
  const shown = (line: Line, field: Field<Line>) => wanted.get(line)?.[field] ?? line[field]
  const show = (line: Line, field: Field<Line>, figure?: unknown) =>
    void wanted.set(line, { ...wanted.get(line), [field]: figure === undefined ? undefined : String(figure) })

  /** Works on the cart in the order in which the user did. Tells whether it worked; if not, he has read why. */
  async function inTurn(work: () => Promise<void>) {
    const error = await cart.change(work)
    if (error instanceof NoAnswer) changed()
    if (!(error instanceof Stop)) error && tell(error)
    else if (error.message) showToast(error.message)
    return !error
  }

  async function change(
    goods: Goods,
    line: Line,
    field: Field<Line>,
    move: Move,
    typed?: number | string,
    isPrice = false,
  ) {
    if (typed !== undefined) show(line, field, typed)
    const isDone = await inTurn(async () => {
      const next = { ...line, [field]: typed ?? shown(line, field) }
      const change = { goods, field, isPrice, move, was: line, line: next }
      let stays: unknown
      try {
        if (!isPrice) flow.fit(change)
        const checks = flow.check?.(change)
        if (checks) await checks // on the phone a change is made at once: who leaves may be asked whether there is one
        show(line, field, next[field])
        if (move === 'typed') stays = next[field] // refused, it is to be mended
        const request = flow.write?.(change)
        if (request) {
          const answer = askReply(request[0], { ...key, ...request[1] })
          const { msg, data } = await (flow.cover ? whileLoading(flow.cover, answer) : answer)
          showSuccessToast(msg)
          Object.assign(line, next)
          flow.answer?.(change, data)
        } else Object.assign(line, next)
        stays = undefined
        if (!isPrice && !Number(next[field])) Object.assign(line, { [field]: 0 }) // "0.00" would keep its row
      } finally {
        show(line, field, stays)
      }
    })
    if (isDone) changed(goods)
  }

  /** Takes what was typed into a box. */
  function take(goods: Goods, line: Line, field: Field<Line>, typed?: number | string, isPrice = false) {
    leftBox = performance.now()
    const figure = typed === '' ? flow.emptied?.(isPrice) : Number(typed)
    if (figure !== undefined) void change(goods, line, field, 'typed', isPrice ? figure.toFixed(2) : figure, isPrice)
  }

  return reactive({
    ...cart,
    busy,
    /** The decimals of quantities, as a mode of changeNum. */
    mode: computed(() => flow.commodityUnit ?? cart.decimals.value),
    mayPrice,
    shown,
    inTurn,
    /** Reads again what is on screen. Until then it is old: one more or less of it would be a wrong figure. */
    async renew(read: () => Promise<unknown>) {
      cart.forget()
      const mine = read()
      renewing.value = mine
      await mine.finally(() => {
        if (renewing.value === mine) renewing.value = undefined
      })
      wanted.clear()
    },
    async settled() {
      await renewing.value?.catch(() => {}) // who has begun it is told
      return cart.settled()
    },
    async askRights() {
      mayPrice.value = await flow.mayPrice()
    },
    /**
     * "+" or "-", once at a time; taps in quick succession count as one. The tap by which a box is left waits for what was
     * typed there. Tells whether this one counts.
     */
    step(goods: Goods, line: Line, field: Field<Line>, move: 'up' | 'down') {
      const now = performance.now()
      if ((busy.value && now - leftBox > 300) || now - lastTap[move] <= 300) return false
      lastTap[move] = now
      void change(goods, line, field, move)
      return true
    },
    setCount: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed),
    setPrice: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed, true),
  })
}

export type Lines<Goods, Line extends object> = ReturnType<typeof useLines<Goods, Line>>
