/** Returns that a salesman enters for a customer. */
import { open, returnTo } from '@/shell/stack'
import { write } from '@/store/storage'
import { useMode, userInfo } from '@/store/user'
import { type EntryOptions, type OrderEntry, useParties } from '@/trade/entry/entry'
import { ownWarehouse, usableRefundWarehouse } from '@/trade/entry/warehouse'
import { aloneReturnCart, aloneReturnGoods } from './returnAlone'
import { dockReturnCart, dockReturnGoods } from './returnDock'
import { type ReturnSettlement, useAloneReturnSettlement, useDockReturnSettlement } from './settlement'

interface ReturnOrder extends OrderEntry<ReturnSettlement> {
  folder: '/pages/order/saleReturnGoods' | '/pages/order/saleReturnGoods_alone'
}

/** The parts that both modes share. */
function createEntry(folder: ReturnOrder['folder'], options: Partial<EntryOptions>) {
  const settlementOptions: EntryOptions = {
    partner: 'selectCustomerReturn',
    warehouse: 'selectBranch',
    emptyCartError: '请选择退货商品',
    zeroTotalError: '总价格不能为0',
    openSettlement: () => returnTo(`${folder}/returnSettlementDetail`),
    ...options,
  }
  return {
    folder,
    useParties: (reloadCart: () => void) => useParties(settlementOptions, reloadCart),
    openGoods() {
      write('refundGoodsOperType', 1)
      open(`${folder}/chooseReturnGoodsList`)
    },
    settlementOptions,
  }
}

const dock: ReturnOrder = {
  ...createEntry('/pages/order/saleReturnGoods', {
    /** The return also needs the `id` of the warehouse. */
    ownWarehouse() {
      const own = ownWarehouse('dock')
      return own.branchNo ? { ...own, id: userInfo().branchId } : own
    },
  }),
  cart: dockReturnCart,
  cartList: dockReturnCart,
  goods: dockReturnGoods,
  useSettlement: useDockReturnSettlement,
}

const alone: ReturnOrder = {
  ...createEntry('/pages/order/saleReturnGoods_alone', { usableWarehouse: usableRefundWarehouse }),
  cart: aloneReturnCart,
  cartList: aloneReturnCart,
  goods: aloneReturnGoods,
  useSettlement: useAloneReturnSettlement,
}

export const useReturnOrder = () => ({ dock, alone })[useMode()]
