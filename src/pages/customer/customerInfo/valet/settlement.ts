/** What the settlement of a valet order shows and does, in the words of neither kind of company. Amounts are in cents. */
import { Refusal, tell } from '@/utils/ask'
import type { ServiceReply } from '@/utils/request'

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

/** What the salesman decides. */
export interface Choice {
  /** What the customer is to pay. */
  price: number
  address?: Address
  remark: string
}

/** What the service is told of an order, besides whose it is. */
export interface Order {
  goodsInfoList: object[]
  donateGoodsList?: object[]
  [name: string]: unknown
}

/** The cart with what the company's promotions make of it. */
export interface Bill {
  kinds: number
  pieces: number
  pictures: (string | undefined)[]
  gifts: Gift[]
  /** Whether the salesman has put some of them into the cart. */
  hasOwnGifts: boolean
  /** Where the gifts come from. */
  giftNote?: string
  total: number
  /** What is left of the total after the promotions. */
  standard: number
  /** The price is one for chain customers, which nobody changes. */
  isFixed?: boolean
  /** Whether the user may change the price. Where it isn't told everybody may. */
  mayPrice?: boolean
  /** Why there can be no order, whatever the user chooses. */
  refusal?: string
  orderOf: (choice: Choice) => Order
}

export interface Settlement {
  readAddresses: () => Promise<Address[]>
  read: () => Promise<Bill>
  order: (order: Order) => Promise<ServiceReply>
  question: { header?: string; content: string }
  /** The price can be lowered, but not to 0. */
  isBounded?: true
  needsAddress?: true
}

/** For what an order can do without when the service refuses it. What got lost is asked for again. */
export const unlessRefused = <T>(answer: Promise<T>) =>
  answer.catch((error) => {
    if (!(error instanceof Refusal)) throw error
    tell(error)
  })
