/** Shared by the reports: selects, groups and adds up the lines of documents. */
import { type Goods, stockOf } from './model/goods.ts'
import { amountOf, type Line } from './model/orders.ts'
import { cents, roundQuantity } from './model/random.ts'
import { startOfDay } from './model/time.ts'
import type { Model } from './model.ts'
import { matchesId, type Params } from './reply.ts'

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
  /** Undefined for a discount on the whole document. */
  goods?: Goods
  packId?: number
  /** In smallest units. */
  num: number
  amount: number
  profit: number
}

/** Void documents don't count in reports. */
export const sales = ({ orders }: Model) => orders.filter(({ status }) => status !== 8)
export const returns = ({ refunds }: Model) => refunds.filter(({ status }) => status !== 3)
export const deliveries = ({ outbounds }: Model) => outbounds.filter(({ status }) => status !== 3)
export const validPurchases = ({ purchases }: Model) => purchases.filter(({ status }) => status !== 5)
export const validPurchaseReturns = ({ purchaseReturns }: Model) => purchaseReturns.filter(({ status }) => status !== 3)

export function dayFigures(model: Model, day: string) {
  const isOnDay = ({ time }: { time: string }) => time.startsWith(day)
  const total = (amounts: number[]) => cents(amounts.reduce((sum, amount) => sum + amount, 0))
  const sold = sales(model).filter(isOnDay)
  const payments = model.orders.flatMap((order) => order.payments).filter(isOnDay)
  return {
    sold: total(sold.map(amountOf)),
    buyers: new Set(sold.map((order) => order.customerId)).size,
    paid: total(payments.map((payment) => payment.amount)),
    returned: total(returns(model).filter(isOnDay).map(amountOf)),
  }
}

/** The lines of all documents that match the period, warehouse, salesman and customer of the request. */
export function selectEntries<D extends Document>(documents: D[], params: Params, { goods, staff, warehouses }: Model) {
  const { startTime = '', endTime = '9' } = params
  const warehouse = warehouses.find(({ no }) => no === params.branchNo)?.id ?? params.warehouseId
  const { orderMan = params.businessCode } = params
  const salesman = staff.find(({ businessCode }) => businessCode === orderMan)?.id ?? params.searchSysUserId
  const byId = new Map(goods.map((item) => [item.id, item]))
  return documents
    .filter(
      ({ time, warehouseId, salesmanId, customerId }) =>
        time >= startTime &&
        time <= endTime &&
        matchesId(warehouseId, warehouse) &&
        matchesId(salesmanId, salesman) &&
        matchesId(customerId, params.userId),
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

/** Stock that isn't needed for open orders, in smallest units. */
export function availableStock(goods: Goods, warehouseIds: number[], { orders }: Model) {
  const reserved = orders
    .filter(({ status, warehouseId }) => status < 4 && warehouseIds.includes(warehouseId))
    .flatMap(({ lines }) => lines.filter(({ goodsId }) => goodsId === goods.id))
    .map(({ packId, num, outNum }) => (num - outNum) * goods.packs.find(({ id }) => id === packId)!.factor)
  const stock = warehouseIds.map((id) => stockOf(goods, id))
  return roundQuantity([...stock, ...reserved.map((num) => -num)].reduce((sum, num) => sum + num, 0))
}

export const percent = (part: number, whole: number) => (whole ? cents((part / whole) * 100) : 0)

/** Totals of the lines, and the number of their documents and customers. */
export function totalsOf(entries: Entry[]) {
  const sum = (field: 'num' | 'amount' | 'profit') => entries.reduce((total, entry) => total + entry[field], 0)
  return {
    num: roundQuantity(sum('num')),
    amount: cents(sum('amount')),
    profit: cents(sum('profit')),
    documents: new Set(entries.map(({ document }) => document)).size,
    customers: new Set(entries.map(({ document }) => document.customerId)).size,
  }
}
type Totals = ReturnType<typeof totalsOf>

/** Groups lines by key. Lines without a key are left out. */
export function group<E extends Entry, Key>(entries: E[], keyOf: (entry: E) => Key) {
  const groups = new Map<NonNullable<Key>, E[]>()
  for (const entry of entries) {
    const key = keyOf(entry)
    if (key == null) continue
    const existing = groups.get(key)
    if (existing) existing.push(entry)
    else groups.set(key, [entry])
  }
  return [...groups]
}

/** Totals of each group, highest first. */
export const rank = <E extends Entry, Key>(entries: E[], keyOf: (entry: E) => Key, by: keyof Totals = 'amount') =>
  group(entries, keyOf)
    .map(([key, group]) => ({ key, ...totalsOf(group) }))
    .sort((a, b) => b[by] - a[by])

/** Sales of each customer in a period, highest first. */
export const customerTotals = (model: Model, period: Params) =>
  rank(selectEntries(sales(model), period, model), ({ document }) => document.customerId)

/** Customers without an order for this many days. `since` is the time of the last order, or of the registration. */
export function inactiveCustomers(days: number, model: Model) {
  const last = new Map(sales(model).map(({ customerId, time }) => [customerId, time]))
  return model.customers
    .map((customer) => ({
      customer,
      lastTime: last.get(customer.id),
      since: last.get(customer.id) ?? customer.gmtCreate,
    }))
    .filter(({ since }) => since < startOfDay(days))
}
