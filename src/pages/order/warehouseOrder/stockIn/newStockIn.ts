/** New stock-in orders. The service stores their goods in a cart. */
import { showToast } from 'vant'
import type { Ref } from 'vue'
import { requestList } from '@/service/api'
import { redirect, switchTab } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { summaryOf } from '@/trade/cart/summary'
import { type EntryOptions, useParties } from '@/trade/entry/entry'
import { createDocument, entriesOf, partyNames } from '@/trade/entry/supplierOrder'
import { usableWarehouse } from '@/trade/entry/warehouse'
import {
  findMissingParty,
  folder,
  newOrderTexts,
  openGoods,
  openSettlement,
  type StockIn,
  type StockInInput,
  stockInCart,
  stockInGoods,
  toLineParams,
} from './stockIn'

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

  async function loadBill() {
    const response = await cart.page(cart.key())
    return {
      ...summaryOf(response, cart.picture),
      async submit({ remark, investLabel }: StockInInput) {
        const lines = entriesOf(response.list, (line, goods) => ({
          ...toLineParams(line, goods),
          bucketId: line.bucketId,
        }))
        const order = await createDocument('createInWarehouseOrderAlone', {
          ...cart.key(),
          remark,
          totalAmount: response.totalAmount,
          goodsInfoList: lines.sort((a, b) => Number(a.bucketId) - Number(b.bucketId)),
        })
        const supplierOrderInfo = JSON.stringify({ ...order, goodsListLength: lines.length, investLabel })
        const openNext = () => redirect(`${folder}/successWarehouseOrder`, { supplierOrderInfo })
        return { message: newOrderTexts.done, openNext }
      },
    }
  }

  return {
    texts: newOrderTexts,
    type,
    useParties: (reloadCart) => useParties(entry, reloadCart),
    cart,
    cartList: cart,
    goods: stockInGoods(() => type.value),
    openGoods() {
      const error = findMissingParty()
      if (error) return showToast(error)
      write('outSupplierInfo', read('selectSupplier') ?? {})
      openGoods(type.value)
    },
    settlementOptions: entry,
    useSettlement: () => ({ loadBill, parties: partyNames() }),
    leave: () => switchTab('/pages/home/home'),
  }
}
