import type { Goods } from './goods.ts'
import type { Line } from './orders.ts'
import { cents, roundQuantity } from './random.ts'

/** A unit of goods in a cart: `num` at the normal price, `activityNum` at the special price, `donateNum` for free. */
export interface CartLine extends Line {
  activityNum: number
  activityPrice: number
  donateNum: number
}

/** What a user collects for a customer or supplier before submitting it as an order. */
export interface Cart {
  /** 1 sales order, 2 sales return, 3 purchase, 4 purchase return, 5 goods added to a picking order. */
  type: 1 | 2 | 3 | 4 | 5
  sortingSheetNo?: string
  /** Only for stock-in orders, which also use type 3: their reason. */
  stockInType?: number
  companyId: string
  userId: number
  partnerId: number
  warehouseId: number
  lines: CartLine[]
}

export function getCart(carts: Cart[], key: Omit<Cart, 'lines'>) {
  const existing = carts.find((cart) => Object.entries(key).every(([name, value]) => cart[name as 'type'] === value))
  if (existing) return existing
  const cart: Cart = { ...key, lines: [] }
  carts.push(cart)
  return cart
}

/** Returns the cart line of a unit, or a new line with quantity 0 that isn't in the cart yet. */
export function findLine(cart: Cart, goodsId: number, packId: number, price: number, activityPrice = 0): CartLine {
  const existing = cart.lines.find((line) => line.packId === packId)
  return existing ?? { goodsId, packId, num: 0, price, activityNum: 0, activityPrice, donateNum: 0 }
}

/** Cart lines have ids of their own, different from `packId`. */
export const bucketIdOf = ({ packId }: { packId: number }) => 100_000 + packId

/** Lines with quantity 0 stay in the cart, for their price. */
const isInCart = (line: CartLine) => line.num + line.activityNum + line.donateNum > 0

/** Ids of the goods in a cart, in the order they were added. */
export const goodsIn = ({ lines }: Cart) => [...new Set(lines.filter(isInCart).map((line) => line.goodsId))]

export const subAmountOf = (lines: CartLine[]) =>
  cents(lines.reduce((sum, line) => sum + line.num * line.price + line.activityNum * line.activityPrice, 0))

export const totalsOf = (cart: Cart) => ({
  totalAmount: subAmountOf(cart.lines).toFixed(2),
  totalNum: roundQuantity(cart.lines.reduce((sum, line) => sum + line.num + line.activityNum + line.donateNum, 0)),
  typeCount: goodsIn(cart).length,
})

/** Fields that goods have in all carts and goods lists. */
export const describeGoods = (goods: Goods, cart: Cart) => ({
  goodsId: goods.id,
  goodsName: goods.goodsName,
  goodsCode: goods.goodsCode,
  barcode: goods.barcode,
  unitStr: goods.isSpecification
    ? null
    : goods.packs.map((pack) => `${pack.factor}${goods.unit}/${pack.unit}`).join('，'),
  subAmount: subAmountOf(cart.lines.filter((line) => line.goodsId === goods.id)),
})
