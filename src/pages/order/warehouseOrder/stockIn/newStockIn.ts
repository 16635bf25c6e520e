/** A new stock-in order: the service keeps its goods in a cart. */
import type { Ref } from 'vue'
import { redirect, switchTab } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type Entry, useParties } from '@/trade/entry'
import { billOf, create, entriesOf, names } from '@/trade/supplierOrder'
import { usableWarehouse } from '@/trade/warehouse'
import { askList } from '@/utils/ask'
import { arrived, creating, folder, missing, type StockIn, settle, stockInCart } from './stockIn'

/** The supplier as the company knows him now, or the first one when he is gone. */
async function usableSupplier(kept: SearchInfo['supplierInfo']) {
  const all = await askList<{ id: number }>('getSupplierInfoAlone', { companyId: userInfo().companyId })
  return all.find(({ id }) => id === kept?.id) ?? all[0]
}

export function newStockIn(type: Ref<number>): StockIn {
  const cart = stockInCart(() => type.value)

  const way: Entry = {
    partner: 'selectSupplier',
    warehouse: 'selectBranchSupplier',
    usablePartner: usableSupplier,
    ownWarehouse: () => ({}),
    usableWarehouse,
    get empty() {
      return missing() ?? '请选择商品'
    },
    settle: () => settle(type.value),
  }

  return {
    words: creating,
    type,
    way,
    useParties: (readCart) => useParties(way, readCart),
    cart,
    toGoods() {
      write('outSupplierInfo', read('selectSupplier') ?? {})
      return missing()
    },
    leave: () => switchTab('/pages/home/home'),
    names,

    async read() {
      const { list, ...totals } = await cart.page(cart.key())
      return {
        ...billOf(list, totals),
        async submit(remark, investLabel) {
          const lines = entriesOf(list, (line, goods) => ({ ...arrived(line, goods), bucketId: Number(line.bucketId) }))
          const order = await create('createInWarehouseOrderAlone', {
            ...cart.key(),
            remark,
            totalAmount: totals.totalAmount,
            goodsInfoList: lines.sort((one, other) => one.bucketId - other.bucketId),
          })
          const supplierOrderInfo = JSON.stringify({ ...order, goodsListLength: lines.length, investLabel })
          return () => redirect(`${folder}/successWarehouseOrder`, { supplierOrderInfo })
        },
      }
    },
  }
}
