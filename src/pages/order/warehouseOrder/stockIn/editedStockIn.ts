/** Editing of a stock-in order. Changes stay on the phone until the settlement saves them. */
import { computed, reactive } from 'vue'
import { request } from '@/service/api'
import { onShow } from '@/shell/screen'
import { back, relaunch } from '@/shell/stack'
import { useStoredRecord } from '@/store/storedRecord'
import { userInfo } from '@/store/user'
import { readStockIn } from '@/trade/stockIn'
import { editedCart, remarkOf, totalsOf, withoutEmptyGoods } from '@/trade/supplierCart'
import { billOf, entriesOf, saveEdit } from '@/trade/supplierOrder'
import { toYuan } from '@/utils/money'
import { editing, openSettlement, type StockIn, stockInCart, toLineParams } from './stockIn'

export function useEditedStockIn(): StockIn {
  const order = useStoredRecord('warehouseOrderDetail', { type: 1, editList: [] })
  const type = computed(() => order.value.type)
  const names = () => [order.value.supplierName, order.value.warehouseName]

  return {
    words: editing,
    type,
    settlementOptions: { emptyCartError: '请选择商品', openSettlement: () => openSettlement(type.value) },
    useParties(readCart) {
      onShow(readCart)
      return reactive({
        partnerName: computed(() => names()[0]),
        warehouseName: computed(() => names()[1]),
        checked: async () => true,
      })
    },
    cart: editedCart(
      stockInCart(() => type.value),
      order,
    ),
    leave: back,
    names,
    remark: remarkOf(order),

    async loadBill() {
      const bill = billOf(withoutEmptyGoods(order.value), totalsOf(order.value))
      return {
        ...bill,
        async submit(remark) {
          const { id, sheetNo, supplierId, warehouseId, editList } = order.value
          const { companyId, id: sysUserId } = userInfo()
          const key = { id, companyId, sysUserId, supplierId, warehouseId, type: type.value }
          const save = () => {
            const goodsInfoList = entriesOf(editList, (line, goods) => ({ ...toLineParams(line, goods), id: line.id }))
            const params = { ...key, remark, totalAmount: toYuan(bill.total), goodsInfoList }
            return request('editInWarehouseOrderAlone', params, { errAlert: false })
          }
          await saveEdit(editList, () => readStockIn(sheetNo!), save)
          return () => relaunch('/pages/order/orderList_alone/stockInList', { keyWord: sheetNo })
        },
      }
    },
  }
}
