import type { Customer } from './customers.ts'
import { type Goods, priceFor, stockOf } from './goods.ts'
import { cents, createRandom, roundQuantity } from './random.ts'
import { documentNumber, formatTime, timeOnDay } from './time.ts'

export interface Line {
  goodsId: number
  packId: number
  num: number
  price: number
}

export interface OrderLine extends Line {
  id: number
  isGift: boolean
  /** Quantity that has left the warehouse. */
  outNum: number
}

export interface Payment {
  time: string
  /** Negative if money was paid back. */
  amount: number
  /** What the customer needn't pay. */
  deduction?: number
  rebate?: number
  payWay: number
  accountId: number
  operatorId: number
}

export const withIds = (orderId: number, lines: Omit<OrderLine, 'id'>[]): OrderLine[] =>
  lines.map((line, index) => ({ ...line, id: orderId * 100 + index }))

/** Number of different goods. */
export const countKinds = (lines: { goodsId: number }[]) => new Set(lines.map(({ goodsId }) => goodsId)).size

/** Total quantity. */
export const countPieces = (lines: { num: number }[]) => roundQuantity(lines.reduce((sum, { num }) => sum + num, 0))

export const amountOf = ({ lines, discount = 0 }: { lines: Line[]; discount?: number }) =>
  cents(lines.reduce((sum, line) => sum + line.num * line.price, -discount))
/** Value of the goods that were ordered but not delivered. */
export const missingAmount = ({ lines }: { lines: OrderLine[] }) =>
  cents(lines.reduce((sum, { num, outNum, price }) => sum + Math.max(0, num - outNum) * price, 0))
/** What the customer has to pay for the order in all. */
export const receivableOf = (order: Order) => (order.status === 8 ? 0 : cents(amountOf(order) - order.refunded))
export const paidOf = (order: Order) => cents(order.payments.reduce((sum, { amount }) => sum + amount, 0))
/** Unpaid amount. */
export const dueOf = (order: Order) =>
  order.payments.reduce(
    (due, { amount, deduction = 0, rebate = 0 }) => cents(due - amount - deduction - rebate),
    receivableOf(order),
  )

/** Books a payment. Way 3 uses the customer's prepaid balance. */
export function pay(order: Order, payment: Omit<Payment, 'time'>, customers: Customer[], time = formatTime()) {
  const customer = customers.find(({ id }) => id === order.customerId)!
  if (payment.payWay === 3) customer.balance = cents(customer.balance - payment.amount)
  return order.payments.push({ time, ...payment })
}

/** Returns the money if the customer has paid more than the order costs now. */
export function payBack(order: Order, operatorId: number, customers: Customer[]) {
  const amount = dueOf(order)
  if (amount >= 0) return
  const { payWay, accountId } = order.payments.at(-1)!
  pay(order, { amount, payWay, accountId, operatorId }, customers)
}

/** Possible statuses of orders from today, yesterday and so on. The last row is for all older ones. */
const statuses = [
  [1, 1, 1, 2, 2, 4, 8],
  [1, 2, 2, 4, 4, 5, 4],
  [2, 2, 4, 4, 4, 5, 7],
  [2, 2, 4, 4, 5, 7, 7],
  [2, 4, 5, 7, 7, 7, 7],
  [7, 7, 7, 7, 7, 7, 7, 7, 7, 8],
]

/** Sales orders and returns of the last three months. */
export function createOrders(customers: Customer[], goods: Goods[]) {
  const { next, between, chance, pick } = createRandom(23)
  const buyers = customers.filter((customer) => customer.status !== 3)
  const later = (share: number) => share + (1 - share) * next()
  /** All other goods haven't been sold for six weeks. */
  const popular = goods.filter(({ id }) => id % 15)

  /** An order line, sometimes with a second one for a free item. Goods of open orders are in stock. */
  function linesOf(customer: Customer, isOut: boolean, candidates: Goods[]) {
    const available = isOut ? candidates : candidates.filter((item) => stockOf(item, customer.warehouseId) > 250)
    const { id, packs, lessFlag, lessLimit, activity } = pick(available)
    const pack = pick(packs)
    const num = pack.factor > 1 ? between(1, 6) : between(1, 8) * (lessFlag === 1 ? 1 : lessLimit)
    const unit = { goodsId: id, packId: pack.id }
    const price = cents(priceFor(pack, customer.levelId) * (activity?.isValid ? activity.discount : 1))
    const hasGift = chance(0.05)
    const outNum = isOut ? Math.max(1, num - Number(chance(0.02))) : 0
    const sold = { ...unit, num, price, isGift: false, outNum }
    return hasGift ? [sold, { ...unit, num: 1, price: 0, isGift: true, outNum: Math.min(outNum, 1) }] : [sold]
  }

  function orderOf(id: number, daysAgo: number, share: number) {
    const customer = buyers[between(0, between(30, buyers.length - 1))] // customers at the top of the list buy most
    const time = timeOnDay(daysAgo, share)
    const status = pick(statuses[Math.min(daysAgo, 5)])
    const isOut = status >= 4 && status < 8
    const candidates = daysAgo > 42 ? goods : popular
    const lines = withIds(id, Array.from({ length: between(1, 11) }, () => linesOf(customer, isOut, candidates)).flat())
    const payWay = pick(customer.payWays)
    const { paymentDays, salesmanId } = customer
    const isPaid = status !== 8 && daysAgo >= paymentDays && chance(0.93)
    const refunded = daysAgo > 5 && isOut ? missingAmount({ lines }) : 0
    const payment: Payment = {
      time: timeOnDay(Math.max(0, daysAgo - paymentDays), paymentDays ? next() : later(share)),
      amount: cents((amountOf({ lines }) - refunded) * pick([1, 1, 1, 1, 1, 0.5])),
      payWay,
      accountId: between(501, 504),
      operatorId: salesmanId,
    }
    return {
      id,
      sheetNo: documentNumber('XS', time, id),
      time,
      customerId: customer.id,
      salesmanId,
      warehouseId: customer.warehouseId,
      /** 1 by a salesman, 2 on a computer, 3 on a phone. */
      source: pick([1, 1, 2, 3, 3]),
      /** 1 to be reviewed, 2 to leave the warehouse, 4 to be shipped, 5 under way, 7 completed, 8 closed. */
      status,
      /** Some companies accept orders before they review them. */
      isAccepted: status > 1,
      payWay,
      address: { ...customer.addresses[0] },
      remark: pick(['', '', '', '', '', '送后门', '请上午十点前送到', '要最近日期的货']),
      lines,
      /** Discount on the whole order, from promotions and the salesman. */
      discount: 0,
      payments: isPaid ? [payment] : [],
      /** Value of missing goods that the customer needn't pay. */
      refunded,
      /** The missing goods won't be delivered any more. */
      isStopped: isOut && lines.some(({ num, outNum }) => outNum < num),
    }
  }

  function refundOf(order: ReturnType<typeof orderOf>, id: number, daysAgo: number) {
    const { customerId, salesmanId, warehouseId, lines } = order
    const time = timeOnDay(daysAgo, next())
    const status = daysAgo < 2 ? 1 : pick([2, 2, 2, 3])
    return {
      id,
      refundOrderNo: documentNumber('TH', time, id),
      time,
      customerId,
      salesmanId,
      warehouseId,
      /** 1 to be reviewed, 2 approved, 3 rejected, 5 on hold. */
      status,
      gmtReview: status === 1 ? undefined : time,
      reviewerId: status === 1 ? undefined : salesmanId,
      remark: pick(['包装破损', '临近保质期', '送错规格', '']),
      lines: lines
        .filter(({ isGift, goodsId }) => !isGift && goods.find(({ id }) => id === goodsId)!.isRefund)
        .slice(0, 2)
        .map(({ goodsId, packId, num, price }): Line => ({ goodsId, packId, num: Math.ceil(num / 4), price })),
    }
  }

  const orders: ReturnType<typeof orderOf>[] = []
  const refunds: ReturnType<typeof refundOf>[] = []
  for (let daysAgo = 90; daysAgo >= 0; daysAgo--) {
    const count = between(8, 14)
    for (let index = 0; index < count; index++) {
      orders.push(orderOf(20001 + orders.length, daysAgo, (index + next()) / count))
    }
    const returned = orders.at(-60)
    if (returned?.status !== 7) continue
    const refund = refundOf(returned, 30001 + refunds.length, daysAgo)
    if (refund.lines.length) refunds.push(refund)
  }
  return { orders, refunds }
}
export type Order = ReturnType<typeof createOrders>['orders'][number]
