/** New stock-in orders. The service stores their goods in a cart. */
import type { Ref } from 'vue'
import { requestList } from '@/service/api'
import { redirect, switchTab } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type EntryOptions, useParties } from '@/trade/entry'
import { billOf, createDocument, entriesOf, partyNames } from '@/trade/supplierOrder'
import { usableWarehouse } from '@/trade/warehouse'
import { creating, findMissingParty, folder, openSettlement, type StockIn, stockInCart, toLineParams } from './stockIn'

/** The current data of the last used supplier, or the first supplier of the company if that one was deleted. */
async function usableSupplier(lastUsed: SearchInfo['supplierInfo']) {
  const suppliers = await requestList<{ id: number }>('getSupplierInfoAlone', { companyId: userInfo().companyId })
  return suppliers.find(({ id }) => id === lastUsed?.id) ?? suppliers[0]
}

export function newStockIn(type: Ref<number>): StockIn {
  const cart = stockInCart(() => type.value)

  const entry: EntryOptions = {
    partner: 'selectSupplier',
    warehouse: 'selectBranchSupplier',
    usablePartner: usableSupplier,
    ownWarehouse: () => ({}),
    usableWarehouse,
    get emptyCartError() {
      return findMissingParty() ?? '请选择商品'
    },
    openSettlement: () => openSettlement(type.value),
  }

  return {
    words: creating,
    type,
    settlementOptions: entry,
    useParties: (readCart) => useParties(entry, readCart),
    cart,
    prepareChooser() {
      write('outSupplierInfo', read('selectSupplier') ?? {})
      return findMissingParty()
    },
    leave: () => switchTab('/pages/home/home'),
    names: partyNames,

    async loadBill() {
      const { list, ...totals } = await cart.page(cart.key())
      return {
        ...billOf(list, totals),
        async submit(remark, investLabel) {
          const lines = entriesOf(list, (line, goods) => ({
            ...toLineParams(line, goods),
            bucketId: Number(line.bucketId),
          }))
          const order = await createDocument('createInWarehouseOrderAlone', {
            ...cart.key(),
            remark,
            totalAmount: totals.totalAmount,
            goodsInfoList: lines.sort((a, b) => a.bucketId - b.bucketId),
          })
          const supplierOrderInfo = JSON.stringify({ ...order, goodsListLength: lines.length, investLabel })
          return () => redirect(`${folder}/successWarehouseOrder`, { supplierOrderInfo })
        },
      }
    },
  }
}
