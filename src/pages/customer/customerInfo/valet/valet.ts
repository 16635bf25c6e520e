/** Valet orders: orders that a salesman enters for a customer. */
import { whileLoading } from '@/composables/actions'
import { open, type Query, returnTo } from '@/shell/stack'
import { useMode } from '@/store/user'
import { type EntryOptions, type OrderEntry, useParties } from '@/trade/entry/entry'
import { usableWarehouse } from '@/trade/entry/warehouse'
import { delay } from '@/utils/timing'
import { aloneValetGoods } from './goodsAlone'
import { dockValetGoods } from './goodsDock'
import type { ValetSettlement } from './settlement'
import { useAloneValetSettlement } from './settlementAlone'
import { useDockValetSettlement } from './settlementDock'
import { aloneValetCart, aloneValetCartList } from './valetAlone'
import { dockValetCart } from './valetDock'

interface ValetOrder extends OrderEntry<ValetSettlement> {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  /** The goods chooser has a list of classes. Connected companies have it in the filter. */
  hasClasses?: boolean
}

/** The parts that both modes share. `goodsQuery` is the query of the goods chooser. */
function createEntry(folder: ValetOrder['folder'], goodsQuery?: Query, options?: Partial<EntryOptions>) {
  const settlementOptions: EntryOptions = {
    partner: 'selectCustomer',
    warehouse: 'selectBranchOrder',
    emptyCartError: '请选择下单商品',
    zeroTotalError: '总价格不能为0',
    openSettlement: () => returnTo(`${folder}/settlementDetail`),
    ...options,
  }
  return {
    folder,
    useParties: (reloadCart: () => void) => useParties(settlementOptions, reloadCart),
    openGoods: () => open(`${folder}/chooseGoodsList`, goodsQuery),
    settlementOptions,
  }
}

const dock: ValetOrder = {
  ...createEntry('/pages/customer/customerInfo'),
  cart: dockValetCart,
  cartList: dockValetCart,
  goods: dockValetGoods,
  useSettlement: useDockValetSettlement,
}

const alone: ValetOrder = {
  // Type 1: the goods are for a new order, not for an existing one.
  ...createEntry(
    '/pages/customer/customerInfo_alone',
    { orderGoodsOperType: 1 },
    {
      usableWarehouse,
      prepare: () => whileLoading('加载中...', delay(500)),
    },
  ),
  cart: aloneValetCart,
  cartList: aloneValetCartList,
  goods: aloneValetGoods,
  hasClasses: true,
  useSettlement: useAloneValetSettlement,
}

export const useValetOrder = () => ({ dock, alone })[useMode()]
