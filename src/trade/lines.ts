/** How the user changes the figures of a line: it is the same for all carts, and for orders that he edits on the phone. */
import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, ref, shallowReactive } from 'vue'
import { askReply, NoAnswer, tell } from '@/utils/ask'
import type { Data } from '@/utils/request'
import type { ApiName } from '@/utils/serverice'
import { joined } from '@/utils/util'
import type { Move } from './quantity'
import { cartOf, createCart, type Totals } from './serviceCart'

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
  /** Where lines come from the service, which may send them anew: the lines of some goods, and what it knows each by. */
  units?(goods: Goods): { line: Line; id: number }[]
  /** What the cart comes to, asked after every change. */
  totals?(key: Params): Promise<Totals>
  /** As in Totals, where the cart doesn't tell it. */
  commodityUnit?: number
  mayPrice(): Promise<boolean>
}

/** For lines that live on the phone: any figure will do, and everybody may change it, unless the flow says otherwise. */
export const onPhone = { key: () => ({}), fit() {}, mayPrice: async () => true }

/** A change that the user sees already and the cart doesn't have yet. */
interface Wish<Line> {
  line(): Line
  field: Field<Line>
  move: Move
  figure: string
  /** While it waits its turn, more taps on the same button join it: they go out together. */
  taps: number
  isWaiting: boolean
  isDone?: Promise<boolean>
}

/** `changed` is told which goods have changed; without goods, nobody knows what the cart holds now. */
export function useLines<Goods, Line extends object>(
  flow: LineFlow<Goods, Line>,
  changed: (goods?: Goods) => void = () => {},
) {
  const key = flow.key()
  const cart = flow.kind ? cartOf(flow.kind, key) : createCart()
  const mayPrice = ref(false)
  const lastTap = { up: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }

  /** The version of the cart that the screen shows. */
  const seen = ref(flow.kind ? undefined : cart.version.value)
  const isOld = computed(() => seen.value !== cart.version.value)
  /** The last look at the cart. Only its answer is shown. */
  let last = { isUnderWay: false, again: (): unknown => undefined }

  const wishes = shallowReactive<Wish<Line>[]>([])
  const wishFor = (line: Line, field: Field<Line>) =>
    wishes.filter((wish) => wish.field === field && wish.line() === line).pop()
  /** A line is what the cart holds; what the user sees may be on its way there. */
  const shown = (line: Line, field: Field<Line>) => wishFor(line, field)?.figure ?? line[field]

  /** Works on the cart in the order in which the user did. Tells whether it worked; if not, he has read why. */
  async function inTurn(work: () => Promise<void>) {
    const wasOld = isOld.value
    const done = cart.change(work)
    if (!wasOld) seen.value = cart.version.value // what a screen changes itself it knows
    const error = await done
    if (error instanceof NoAnswer) {
      cart.forget()
      changed()
    }
    if (error instanceof Stop) error.message && showToast(error.message)
    else if (error) tell(error)
    return !error
  }

  const later = joined(async (run: () => unknown) => {
    await cart.idle()
    void run()
  })

  const showSum = () => flow.totals && void cart.sum(() => flow.totals!(key)).catch(() => {})

  function change(
    goods: Goods,
    line: Line,
    field: Field<Line>,
    move: Move,
    typed?: number | string,
    isPrice = false,
  ): Promise<boolean> {
    const id = flow.units?.(goods).find((unit) => unit.line === line)?.id
    /** The line as it is now: the service may have sent the goods anew. */
    const now = () => flow.units?.(goods).find((unit) => unit.id === id)?.line ?? line
    function changeFrom(figure: unknown, taps = 1): Change<Goods, Line> {
      const was = now()
      const change = { goods, field, isPrice, move, was, line: { ...was, [field]: figure } }
      for (let tap = 0; tap < taps && !isPrice; tap++) flow.fit(change)
      return change
    }

    const figure = String(typed ?? changeFrom(shown(line, field)).line[field])
    const last = wishFor(line, field)
    if (last?.isWaiting && last.move === move && move !== 'typed') {
      last.taps++
      last.figure = figure
      return last.isDone!
    }

    const wish = shallowReactive<Wish<Line>>({ line: now, field, move, figure, taps: 1, isWaiting: true })
    wishes.push(wish)
    wish.isDone = inTurn(async () => {
      wish.isWaiting = false
      const change = changeFrom(typed ?? now()[field], wish.taps)
      const checks = flow.check?.(change)
      if (checks) await checks // on the phone a change is made at once: who leaves may be asked whether there is one
      const [api, params] = flow.write?.(change) ?? []
      const reply = api && (await askReply(api, { ...key, ...params }))
      if (!isPrice && !Number(change.line[field])) Object.assign(change.line, { [field]: 0 }) // "0.00" would keep its row
      Object.assign(now(), change.line)
      if (!reply) return
      showSuccessToast(reply.msg)
      flow.answer?.(change, reply.data)
    }).then((isDone) => {
      wishes.splice(wishes.indexOf(wish), 1)
      if (isDone) {
        changed(goods)
        showSum()
      }
      return isDone
    })
    return wish.isDone
  }

  /** Takes what was typed into a box. */
  function take(goods: Goods, line: Line, field: Field<Line>, typed?: number | string, isPrice = false) {
    const figure = typed === '' ? flow.emptied?.(isPrice) : Number(typed)
    if (figure !== undefined) void change(goods, line, field, 'typed', isPrice ? figure.toFixed(2) : figure, isPrice)
  }

  return reactive({
    ...cart,
    /** Others have changed the cart: until the figures have been read again nobody changes them. */
    isOld,
    /** The decimals of quantities, as a mode of changeNum. */
    mode: computed(() => flow.commodityUnit ?? cart.decimals.value),
    mayPrice,
    shown,
    inTurn,
    showSum,
    /**
     * Reads what the screen shows. Figures that it knows stay until all changes have arrived. One that shows old figures, or
     * none, asks at once, since a change may hang, and `again` after all of them.
     */
    async load<T>(ask: () => Promise<T>, again: () => unknown): Promise<T> {
      const look = { isUnderWay: true, again }
      last = look
      try {
        const { found, isSure } = isOld.value ? await cart.look(ask) : { found: await cart.read(ask), isSure: true }
        if (look !== last) return found
        if (isSure) seen.value = cart.version.value
        else void later(again)
        return found
      } finally {
        look.isUnderWay = false
      }
    },
    /** A tap on figures that stayed old, since the look failed. */
    touchOld: () => isOld.value && !last.isUnderWay && void last.again(),
    async askRights() {
      mayPrice.value = await flow.mayPrice()
    },
    /** "+" or "-". Taps in quick succession count as one: false is what this one doesn't count. Else it tells whether it worked. */
    step(goods: Goods, line: Line, field: Field<Line>, move: 'up' | 'down') {
      const now = performance.now()
      if (now - lastTap[move] <= 300) return false
      lastTap[move] = now
      return change(goods, line, field, move)
    },
    setCount: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed),
    setPrice: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      take(goods, line, field, typed, true),
  })
}

export type Lines<Goods, Line extends object> = ReturnType<typeof useLines<Goods, Line>>
