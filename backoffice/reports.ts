/** What reports are made of: lines of documents, chosen, and added up by what they have in common. */
import type { Goods } from './model/goods.ts'
import { amountOf, type Line } from './model/orders.ts'
import { cents } from './model/random.ts'
import { daysAgo } from './model/time.ts'
import type { Model } from './model.ts'
import type { Params } from './reply.ts'

interface Document {
  time: string
  warehouseId: number
  customerId?: number
  salesmanId?: number
  lines: Line[]
  discount?: number
}

export interface Entry<D extends Document = Document> {
  document: D
  /** None for what was taken off a whole document. */
  goods?: Goods
  packId?: number
  /** In smallest units. */
  num: number
  amount: number
  profit: number
}

/** The documents that count: what is void doesn't. */
export const sales = ({ orders }: Model) => orders.filter(({ status }) => status !== 8)
export const returns = ({ refunds }: Model) => refunds.filter(({ status }) => status !== 3)
export const deliveries = ({ outbounds }: Model) =>
  outbounds.filter(({ status }) => status !== 3).map((one) => ({ ...one, salesmanId: one.operatorId }))
export const bought = ({ purchases }: Model) => purchases.filter(({ status }) => status !== 5)
export const sentBack = ({ purchaseReturns }: Model) => purchaseReturns.filter(({ status }) => status !== 3)

/** The figures of a day, which several screens show. */
export function dayFigures(model: Model, day: string) {
  const isThen = ({ time }: { time: string }) => time.startsWith(day)
  const total = (amounts: number[]) => cents(amounts.reduce((sum, amount) => sum + amount, 0))
  const sold = sales(model).filter(isThen)
  const payments = model.orders.flatMap((order) => order.payments).filter(isThen)
  return {
    sold: total(sold.map(amountOf)),
    buyers: new Set(sold.map((order) => order.customerId)).size,
    paid: total(payments.map((payment) => payment.amount)),
    returned: total(returns(model).filter(isThen).map(amountOf)),
  }
}

/** The lines of those documents that the request wants: of a time, a warehouse, a salesman, a customer. */
export function choose<D extends Document>(documents: D[], params: Params, { goods, staff, warehouses }: Model) {
  const { startTime = '', endTime = '9' } = params
  const warehouse = warehouses.find(({ no }) => no === params.branchNo)?.id ?? params.warehouseId
  const { orderMan = params.businessCode } = params
  const salesman = staff.find(({ businessCode }) => businessCode === orderMan)?.id ?? params.searchSysUserId
  const isAny = (id: unknown, wanted: unknown) => !wanted || id === Number(wanted)
  const byId = new Map(goods.map((one) => [one.id, one]))
  return documents
    .filter(
      ({ time, warehouseId, salesmanId, customerId }) =>
        time >= startTime &&
        time <= endTime &&
        isAny(warehouseId, warehouse) &&
        isAny(salesmanId, salesman) &&
        isAny(customerId, params.userId),
    )
    .flatMap((document): Entry<D>[] => {
      const { lines, discount = 0 } = document
      const entries = lines.map(({ goodsId, packId, num, price }) => {
        const goods = byId.get(goodsId)!
        const { factor, inPrice } = goods.packs.find(({ id }) => id === packId)!
        return { document, goods, packId, num: num * factor, amount: num * price, profit: num * (price - inPrice) }
      })
      return discount ? [...entries, { document, num: 0, amount: -discount, profit: -discount }] : entries
    })
}

export const percent = (part: number, whole: number) => (whole ? cents((part / whole) * 100) : 0)

/** What lines come to, and how many documents and customers they belong to. */
export function totalsOf(entries: Entry[]) {
  const sum = (field: 'num' | 'amount' | 'profit') => cents(entries.reduce((total, entry) => total + entry[field], 0))
  return {
    num: sum('num'),
    amount: sum('amount'),
    profit: sum('profit'),
    documents: new Set(entries.map(({ document }) => document)).size,
    customers: new Set(entries.map(({ document }) => document.customerId)).size,
  }
}
type Totals = ReturnType<typeof totalsOf>

/** Lines by what they have in common. Those without a key are in no group. */
export function group<E extends Entry, Key>(entries: E[], keyOf: (entry: E) => Key) {
  const groups = new Map<NonNullable<Key>, E[]>()
  for (const entry of entries) {
    const key = keyOf(entry)
    if (key == null) continue
    const found = groups.get(key)
    if (found) found.push(entry)
    else groups.set(key, [entry])
  }
  return [...groups]
}

/** What each group comes to, the most first. */
export const rank = <E extends Entry, Key>(entries: E[], keyOf: (entry: E) => Key, by: keyof Totals = 'amount') =>
  group(entries, keyOf)
    .map(([key, group]) => ({ key, ...totalsOf(group) }))
    .sort((one, other) => other[by] - one[by])

/** What each customer bought in a time, the most first. */
export const customersOf = (model: Model, period: Params) =>
  rank(choose(sales(model), period, model), ({ document }) => document.customerId)

/** Customers who have bought nothing for so many days, with the time since which they haven't. */
export function lostFor(days: number, model: Model) {
  const last = new Map(sales(model).map(({ customerId, time }) => [customerId, time]))
  return model.customers
    .map((customer) => ({
      customer,
      lastTime: last.get(customer.id),
      since: last.get(customer.id) ?? customer.gmtCreate,
    }))
    .filter(({ since }) => since < daysAgo(days))
}
