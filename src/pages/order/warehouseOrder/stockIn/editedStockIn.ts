/** A stock-in order that is being edited: it stays on the phone until the settlement saves it. */
import { computed, reactive } from 'vue'
import { onShow } from '@/shell/screen'
import { back, relaunch } from '@/shell/stack'
import { useKept } from '@/store/kept'
import { userInfo } from '@/store/user'
import { readStockIn } from '@/trade/stockIn'
import { editedCart, heldIn, remarkOf, totalsOf } from '@/trade/supplierCart'
import { billOf, entriesOf, saveEdit } from '@/trade/supplierOrder'
import { ask } from '@/utils/ask'
import { toYuan } from '@/utils/money'
import { arrived, editing, type StockIn, settle, stockInCart } from './stockIn'

export function useEditedStockIn(): StockIn {
  const order = useKept('warehouseOrderDetail', { type: 1, editList: [] })
  const type = computed(() => order.value.type)
  const names = () => [order.value.supplierName, order.value.warehouseName]

  return {
    words: editing,
    type,
    way: { empty: '请选择商品', settle: () => settle(type.value) },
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

    async read() {
      const bill = billOf(heldIn(order.value), totalsOf(order.value))
      return {
        ...bill,
        async submit(remark) {
          const { id, sheetNo, supplierId, warehouseId, editList } = order.value
          const { companyId, id: sysUserId } = userInfo()
          const key = { id, companyId, sysUserId, supplierId, warehouseId, type: type.value }
          const save = () => {
            const goodsInfoList = entriesOf(editList, (line, goods) => ({ ...arrived(line, goods), id: line.id }))
            const params = { ...key, remark, totalAmount: toYuan(bill.total), goodsInfoList }
            return ask('editInWarehouseOrderAlone', params, { errAlert: false })
          }
          await saveEdit(editList, () => readStockIn(sheetNo!), save)
          return () => relaunch('/pages/order/orderList_alone/stockInList', { keyWord: sheetNo })
        },
      }
    },
  }
}
