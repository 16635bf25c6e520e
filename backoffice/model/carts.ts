import type { Line } from './orders.ts'
import { cents } from './random.ts'

/** A unit of goods in a cart: `num` at its `price`, others at a special price, others for nothing. */
export interface CartLine extends Line {
  activityNum: number
  activityPrice: number
  donateNum: number
}

/** What a user puts together for a customer or a supplier, until it becomes a document. */
export interface Cart {
  /** 1 sales order, 2 sales return, 3 purchase, 4 purchase return, 5 more goods for a sort order. */
  type: 1 | 2 | 3 | 4 | 5
  sortingSheetNo?: string
  /** Of goods for stock-in, which count as bought: why they come in. */
  stockInType?: number
  companyId: string
  userId: number
  partnerId: number
  warehouseId: number
  lines: CartLine[]
}

export function cartOf(carts: Cart[], key: Omit<Cart, 'lines'>) {
  const found = carts.find((cart) => Object.entries(key).every(([name, value]) => cart[name as 'type'] === value))
  if (found) return found
  const cart: Cart = { ...key, lines: [] }
  carts.push(cart)
  return cart
}

/** A line of a cart has an id of its own, which is not that of the unit. */
export const bucketIdOf = ({ packId }: { packId: number }) => 100_000 + packId

/** A line that holds nothing still knows its price. */
const isHeld = (line: CartLine) => line.num + line.activityNum + line.donateNum > 0

/** The goods in a cart, in the order in which they came. */
export const goodsIn = ({ lines }: Cart) => [...new Set(lines.filter(isHeld).map((line) => line.goodsId))]

export const subAmountOf = (lines: CartLine[]) =>
  cents(lines.reduce((sum, line) => sum + line.num * line.price + line.activityNum * line.activityPrice, 0))

export const totalsOf = (cart: Cart) => ({
  totalAmount: subAmountOf(cart.lines).toFixed(2),
  totalNum: cart.lines.reduce((sum, line) => sum + line.num + line.activityNum + line.donateNum, 0),
  typeCount: goodsIn(cart).length,
})
