/** What the detail of a sales order shows, in words that both kinds of company share. */
import type { Page } from '@/shell/routes'
import type { Query } from '@/shell/stack'
import type { GoodsEntry } from '@/trade/documents'
import type { DocumentJob } from '@/trade/receipt'
import type { SalesOrder } from '@/trade/salesOrder'
import type { Rights } from '@/utils/rights'

export type Fact = [label: string, value?: string]

/** What can be done with the order. */
export interface Deed {
  text: string
  look?: 'danger' | 'primary'
  /** Gives true when the order has changed. */
  run(): unknown
}

export interface OrderView {
  origin?: string
  level?: string
  contact: string
  warehouse: string
  goods: GoodsEntry[]
  amounts: Fact[]
  paid: Fact[]
  payments: [page: Page, query: Query]
  /** How much of it is paid. */
  payState?: string
  signed?: { time: string; pictures: string[] }
  mayPrint: boolean
  receipt: Omit<DocumentJob, 'orderDetail' | 'sheetNo' | 'remark'>
  printed: SalesOrder['lines']
  /** On the picture that is shared. */
  showsPrices: boolean
  deeds: Deed[]
}

export interface OrderDetail<Order extends SalesOrder> {
  /** Rights, with what else decides on the deeds. */
  rights(): Promise<Rights>
  view(order: Order, rights: Rights): OrderView
}

/** Where it was placed. */
export const origins: Record<number, string> = { 1: '代客下单', 2: 'pc前台', 3: '手机前台' }

/** An amount that mostly is none. */
export const refund = (amount?: number | string) => (Number(amount) ? `￥${Number(amount).toFixed(2)}` : '￥0')
