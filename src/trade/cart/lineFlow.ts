/** How the quantities and prices of a cart, or of an order that is edited on the phone, can be changed. */
import type { ApiName } from '@/service/endpoints'
import type { Data } from '@/service/http'
import type { Move } from './quantity'
import type { Totals } from './serviceCart'

export type Params = Record<string, unknown>
export type Field<Line> = keyof Line & string

/** Thrown by a check to refuse a change: the old value is shown again, and the message, if any, as a toast. */
export class RefusedChange extends Error {}

/** A change to a quantity or price of a line. */
export interface Change<Goods, Line> {
  /** The parameters that identify the cart. */
  key: Params
  goods: Goods
  field: Field<Line>
  isPrice: boolean
  move: Move
  was: Readonly<Line>
  /** The line after the change. */
  line: Line
}

/** Refuses "-" if the quantity is already 0. */
export function checkDown<Line>({ was, field, move }: Change<unknown, Line>) {
  if (move === 'down' && !(Number(was[field]) > 0)) throw new RefusedChange('商品不能在减了')
}

/** Describes how the lines of a cart or an order can be changed. */
export interface LineFlow<Goods, Line> {
  /** The kind of order that the cart is for. Without it, the lines exist only on the phone. */
  kind?: string
  /** The parameters that identify the cart in every request. */
  key(): Params
  /** Applies "+" or "-" to the quantity, or corrects a typed one to what the goods allow. */
  fit(change: Change<Goods, Line>): void
  /** The value of an emptied input. Default: the old value is shown again. */
  emptied?(field: Field<Line>): number | undefined
  /** Throws a `RefusedChange` if the change isn't allowed. May ask the service and the user first. */
  check?(change: Change<Goods, Line>): void | Promise<void>
  /** The request that saves the change, without the parameters of `key`. Undefined if the change stays on the phone. */
  write?(change: Change<Goods, Line>): [api: ApiName, params: Params] | undefined
  /** Updates the goods with the data of the reply. */
  answer?(change: Change<Goods, Line>, data: Data): void
  /** The lines of the goods with their ids. Needed if a reload may replace lines while a change is pending. */
  units?(goods: Goods): { line: Line; id: number }[]
  /** Loads the totals. Called after every change. */
  totals?(key: Params): Promise<Totals>
  /** Like `commodityUnit` in `Totals`, for carts whose replies don't contain it. */
  commodityUnit?: number
  /** Whether the user may change prices. */
  canChangePrices(): Promise<boolean>
}

/** Defaults for lines that exist only on the phone: any value is allowed, and all users may change prices. */
export const onPhone = { key: () => ({}), fit() {}, canChangePrices: async () => true }
