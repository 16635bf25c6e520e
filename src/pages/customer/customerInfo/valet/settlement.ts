/** The settlement of a valet order, for both connected and standalone companies. Amounts are in cents. */
import { NoResponseError, showError } from '@/service/api'
import type { ServiceReply } from '@/service/http'
import { redirect } from '@/shell/stack'
import type { CartSummary } from '@/trade/cart/summary'
import type { Bill, SubmittedOrder } from '@/trade/entry/settlement'
import { toYuan } from '@/utils/money'

export interface Address {
  id: number
  name: string
  phone: string
  addr: string
  detailAddr: string
  isDefault: boolean
}

export interface Gift {
  picture?: string
  name: string
  unit: string
  num: number
  tag: '商品促销' | '订单促销' | '手动新增'
}

/** What the salesman enters. */
interface SettlementInput {
  /** The price of the whole order. */
  price: number
  address?: Address
  remark: string
}

/** Parameters of the order request, without the customer. */
export interface Order {
  goodsInfoList: object[]
  donateGoodsList?: object[]
  [name: string]: unknown
}

/** Summary of the cart, including promotions. */
export interface PricedCart extends CartSummary {
  gifts: Gift[]
  /** Some of the gifts were added by the salesman. */
  hasOwnGifts: boolean
  /** Says how many gifts the salesman and the promotions have added. */
  giftNote?: string
  /** The default price: the total minus promotion discounts. */
  standard: number
  toOrder(input: SettlementInput): Order
}

interface ValetBill extends PricedCart, Bill<SettlementInput> {
  /** Special prices aren't offered, because the prices for chain customers are fixed. */
  isFixed?: boolean
  /** Whether the user may set a special price. Default: true. */
  canChangePrice?: boolean
  /** Why this order can't be submitted at all. */
  error?: string
}

export interface ValetSettlement {
  loadAddresses(): Promise<Address[]>
  loadBill(): Promise<ValetBill>
  question: { header?: string; content: string }
  /** A special price must be above 0 and not above the default price. */
  isBounded?: true
  needsAddress?: true
}

/** The result of submitting an order. The success screen shows what the service has returned. */
export function toSubmitted(
  successScreen: '/pages/customer/customerInfo/successOrder' | '/pages/customer/customerInfo_alone/successOrder',
  price: number,
  order: Order,
  { msg, data }: ServiceReply,
): SubmittedOrder {
  const goodsListLength = order.goodsInfoList.length + (order.donateGoodsList?.length ?? 0)
  const orderInfo = { payAmount: toYuan(price), ...data.orderInfo, gmtOrder: data.gmtOrder, goodsListLength }
  return { message: msg, openNext: () => redirect(successScreen, { orderInfo: JSON.stringify(orderInfo) }) }
}

/** For data that an order can do without: if the service refuses it, shows the error and returns undefined. */
export const ignoreServiceError = <T>(response: Promise<T>) =>
  response.catch((error): undefined => {
    if (error instanceof NoResponseError) throw error
    showError(error)
  })
