/** Editing of a stock-in order. Changes stay on the phone until the settlement saves them. */
import { computed, reactive } from 'vue'
import { request } from '@/service/api'
import { onShow } from '@/shell/screen'
import { back, relaunch } from '@/shell/stack'
import { useStoredRecord } from '@/store/storedRecord'
import { userParams } from '@/store/user'
import { editedCart, remarkOf, summaryOfEdited } from '@/trade/cart/supplierCart'
import { readStockIn } from '@/trade/documents/stockIn'
import { entriesOf, saveEdit } from '@/trade/entry/supplierOrder'
import { toYuan } from '@/utils/money'
import {
  editTexts,
  openGoods,
  openSettlement,
  type StockIn,
  type StockInInput,
  stockInCart,
  stockInGoods,
  toLineParams,
} from './stockIn'

export function useEditedStockIn(): StockIn {
  const order = useStoredRecord('warehouseOrderDetail', { editList: [] })
  const type = computed(() => order.value.type ?? 1)
  const names = () => [order.value.supplierName, order.value.warehouseName]

  const cart = editedCart(
    stockInCart(() => type.value),
    order,
  )

  async function loadBill() {
    const summary = summaryOfEdited(order.value)
    return {
      ...summary,
      async submit({ remark }: StockInInput) {
        const { id, sheetNo, supplierId, warehouseId, editList } = order.value
        const key = { id, ...userParams(), supplierId, warehouseId, type: type.value }
        const save = () => {
          const goodsInfoList = entriesOf(editList, (line, goods) => ({ ...toLineParams(line, goods), id: line.id }))
          const params = { ...key, remark, totalAmount: toYuan(summary.total), goodsInfoList }
          return request('editInWarehouseOrderAlone', params, { errAlert: false })
        }
        await saveEdit(editList, () => readStockIn(sheetNo!), save)
        const openNext = () => relaunch('/pages/order/orderList_alone/stockInList', { keyWord: sheetNo })
        return { message: editTexts.done, openNext }
      },
    }
  }

  return {
    texts: editTexts,
    type,
    useParties(reloadCart) {
      onShow(reloadCart)
      return reactive({
        partnerName: computed(() => names()[0]),
        warehouseName: computed(() => names()[1]),
        checked: async () => true,
      })
    },
    cart,
    cartList: cart,
    goods: stockInGoods(() => type.value),
    openGoods: () => openGoods(type.value),
    settlementOptions: { emptyCartError: '请选择商品', openSettlement: () => openSettlement(type.value) },
    useSettlement: () => ({ loadBill, parties: names(), remark: remarkOf(order) }),
    leave: back,
  }
}
