/** Valet orders, which a salesman enters for a customer, in connected (`dock`) and standalone (`alone`) companies. */

import { whileLoading } from '@/composables/actions'
import type { Data } from '@/service/http'
import { open, type Query, returnTo } from '@/shell/stack'
import type { Mode } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import type { EntryOptions } from '@/trade/entry'
import { usableWarehouse } from '@/trade/warehouse'
import { aloneValetGoods } from './goodsAlone'
import { dockValetGoods } from './goodsDock'
import { aloneValetCart, aloneValetCartList } from './valetAlone'
import { dockValetCart } from './valetDock'

interface Valet {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  entry: EntryOptions
  cart: CartFlow<CartGoods, Data>
  /** The cart on the screen that shows all of it. */
  cartList: CartFlow<CartGoods, Data>
  goods: ChooserFlow<CartGoods, Data>
  /** The goods chooser has a list of classes. Connected companies have it in the filter. */
  hasClasses?: boolean
  /** Query of the goods chooser. Type 1: for the cart of a new order, not for an existing order. */
  goodsQuery?: Query
}

const createEntry = (folder: Valet['folder']): EntryOptions => ({
  partner: 'selectCustomer',
  warehouse: 'selectBranchOrder',
  emptyCartError: '请选择下单商品',
  zeroTotalError: '总价格不能为0',
  openSettlement: () => returnTo(`${folder}/settlementDetail`),
})

const dock: Valet = {
  folder: '/pages/customer/customerInfo',
  entry: createEntry('/pages/customer/customerInfo'),
  cart: dockValetCart,
  cartList: dockValetCart,
  goods: dockValetGoods,
}

const alone: Valet = {
  folder: '/pages/customer/customerInfo_alone',
  entry: {
    ...createEntry('/pages/customer/customerInfo_alone'),
    usableWarehouse,
    prepare: () => whileLoading('加载中...', new Promise((resolve) => setTimeout(resolve, 500))),
  },
  cart: aloneValetCart,
  cartList: aloneValetCartList,
  goods: aloneValetGoods,
  hasClasses: true,
  goodsQuery: { orderGoodsOperType: 1 },
}

export const valetOf: Record<Mode, Valet> = { dock, alone }

export const toGoods = ({ folder, goodsQuery }: Valet) => open(`${folder}/chooseGoodsList`, goodsQuery)
