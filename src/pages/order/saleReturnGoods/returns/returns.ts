/** Returns that a salesman enters for a customer: everything that differs between the two modes. */

import type { Data } from '@/service/http'
import { open, returnTo } from '@/shell/stack'
import { write } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import type { EntryOptions } from '@/trade/entry'
import { ownWarehouse, usableRefundWarehouse } from '@/trade/warehouse'
import { aloneReturnCart, aloneReturnGoods } from './returnAlone'
import { dockReturnCart, dockReturnGoods } from './returnDock'

interface Returns {
  folder: '/pages/order/saleReturnGoods' | '/pages/order/saleReturnGoods_alone'
  entry: EntryOptions
  cart: CartFlow<CartGoods, Data>
  goods: ChooserFlow<CartGoods, Data>
}

const entryIn = (folder: Returns['folder']): EntryOptions => ({
  partner: 'selectCustomerReturn',
  warehouse: 'selectBranch',
  emptyCartError: '请选择退货商品',
  zeroTotalError: '总价格不能为0',
  openSettlement: () => returnTo(`${folder}/returnSettlementDetail`),
})

const dock: Returns = {
  folder: '/pages/order/saleReturnGoods',
  entry: {
    ...entryIn('/pages/order/saleReturnGoods'),
    /** The refund order also needs the `id` of the warehouse. */
    ownWarehouse() {
      const own = ownWarehouse('dock')
      return own.branchNo ? { ...own, id: userInfo().branchId } : own
    },
  },
  cart: dockReturnCart,
  goods: dockReturnGoods,
}

const alone: Returns = {
  folder: '/pages/order/saleReturnGoods_alone',
  entry: { ...entryIn('/pages/order/saleReturnGoods_alone'), usableWarehouse: usableRefundWarehouse },
  cart: aloneReturnCart,
  goods: aloneReturnGoods,
}

export const returnsOf: Record<Mode, Returns> = { dock, alone }

export function toGoods({ folder }: Returns) {
  write('refundGoodsOperType', 1)
  open(`${folder}/chooseReturnGoodsList`)
}
