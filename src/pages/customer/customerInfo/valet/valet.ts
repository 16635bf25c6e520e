/** Valet orders, which a salesman enters for a customer, in connected (`dock`) and standalone (`alone`) companies. */

import { whileLoading } from '@/service/ask'
import type { Data } from '@/service/request'
import { open, type Query, returnTo } from '@/shell/stack'
import type { Mode } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import type { Entry } from '@/trade/entry'
import { usableWarehouse } from '@/trade/warehouse'
import { aloneGoods } from './goodsAlone'
import { dockGoods } from './goodsDock'
import { aloneCart, aloneCartList } from './valetAlone'
import { dockCart } from './valetDock'

interface Valet {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  entry: Entry
  cart: CartFlow<CartGoods, Data>
  /** The cart on the screen that shows all of it. */
  cartList: CartFlow<CartGoods, Data>
  goods: ChooserFlow<CartGoods, Data>
  /** The goods chooser has a list of classes. Connected companies have it in the filter. */
  hasClasses?: boolean
  /** Query of the goods chooser. Type 1: for the cart of a new order, not for an existing order. */
  goodsQuery?: Query
}

const createEntry = (folder: Valet['folder']): Entry => ({
  partner: 'selectCustomer',
  warehouse: 'selectBranchOrder',
  emptyCartError: '请选择下单商品',
  zeroTotalError: '总价格不能为0',
  openSettlement: () => returnTo(`${folder}/settlementDetail`),
})

const dock: Valet = {
  folder: '/pages/customer/customerInfo',
  entry: createEntry('/pages/customer/customerInfo'),
  cart: dockCart,
  cartList: dockCart,
  goods: dockGoods,
}

const alone: Valet = {
  folder: '/pages/customer/customerInfo_alone',
  entry: {
    ...createEntry('/pages/customer/customerInfo_alone'),
    usableWarehouse,
    prepare: () => whileLoading('加载中...', new Promise((resolve) => setTimeout(resolve, 500))),
  },
  cart: aloneCart,
  cartList: aloneCartList,
  goods: aloneGoods,
  hasClasses: true,
  goodsQuery: { orderGoodsOperType: 1 },
}

export const valetOf: Record<Mode, Valet> = { dock, alone }

export const toGoods = ({ folder, goodsQuery }: Valet) => open(`${folder}/chooseGoodsList`, goodsQuery)
