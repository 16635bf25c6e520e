/** A valet order, which a salesman enters for a customer: what its screens need of the two kinds of company. */
import { open, type Query, reach } from '@/shell/stack'
import type { Mode } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import type { Entry } from '@/trade/entry'
import { usableWarehouse } from '@/trade/warehouse'
import { whileLoading } from '@/utils/ask'
import type { Data } from '@/utils/request'
import { aloneGoods } from './goodsAlone'
import { dockGoods } from './goodsDock'
import { aloneCart, aloneCartList } from './valetAlone'
import { dockCart } from './valetDock'

interface Valet {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  entry: Entry
  cart: CartFlow<CartGoods, Data>
  /** The same, as the list of the whole cart has it. */
  cartList: CartFlow<CartGoods, Data>
  goods: ChooserFlow<CartGoods, Data>
  /** Connected companies choose the class of goods in their filter. */
  hasClasses?: boolean
  /** Tells the goods chooser of standalone companies that it fills a cart. */
  goodsQuery?: Query
}

const entryIn = (folder: Valet['folder']): Entry => ({
  partner: 'selectCustomer',
  warehouse: 'selectBranchOrder',
  empty: '请选择下单商品',
  free: '总价格不能为0',
  settle: () => reach(`${folder}/settlementDetail`),
})

const dock: Valet = {
  folder: '/pages/customer/customerInfo',
  entry: entryIn('/pages/customer/customerInfo'),
  cart: dockCart,
  cartList: dockCart,
  goods: dockGoods,
}

const alone: Valet = {
  folder: '/pages/customer/customerInfo_alone',
  entry: {
    ...entryIn('/pages/customer/customerInfo_alone'),
    usableWarehouse,
    prepare: () => whileLoading('加载中...', new Promise((done) => setTimeout(done, 500))),
  },
  cart: aloneCart,
  cartList: aloneCartList,
  goods: aloneGoods,
  hasClasses: true,
  goodsQuery: { orderGoodsOperType: 1 },
}

export const valetOf: Record<Mode, Valet> = { dock, alone }

export const toGoods = ({ folder, goodsQuery }: Valet) => open(`${folder}/chooseGoodsList`, goodsQuery)
