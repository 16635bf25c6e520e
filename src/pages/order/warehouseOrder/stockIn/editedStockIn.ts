/** A stock-in order that is being edited: it stays on the phone until the settlement saves it. */
import { computed, reactive } from 'vue'
import { onShow } from '@/shell/screen'
import { back, relaunch } from '@/shell/stack'
import { useKept } from '@/store/kept'
import { userInfo } from '@/store/user'
import { readStockIn } from '@/trade/stockIn'
import { editedCart, heldIn, remarkOf, totalsOf } from '@/trade/supplierCart'
import { billOf, entriesOf } from '@/trade/supplierOrder'
import { linesOf } from '@/trade/units'
import { ask, NoAnswer } from '@/utils/ask'
import { toYuan } from '@/utils/money'
import { arrived, editing, type StockIn, settle, stockInCart } from './stockIn'

/** Whether the answer to the last edit was lost: it may have arrived. */
let isUnsure = false

export function useEditedStockIn(): StockIn {
  const order = useKept('warehouseOrderDetail', { type: 1, editList: [] })
  const type = computed(() => order.value.type)
  const names = () => [order.value.supplierName, order.value.warehouseName]

  /** Lines that the service has added meanwhile have ids, without which it would add them again. */
  async function takeIds() {
    const stored = (await readStockIn(order.value.sheetNo!)).editList.flatMap(linesOf)
    for (const line of order.value.editList.flatMap(linesOf)) {
      line.id ??= stored.find(({ packId }) => packId === line.packId)?.id
    }
  }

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
          if (isUnsure) await takeIds()
          const { id, sheetNo, supplierId, warehouseId, editList } = order.value
          const { companyId, id: sysUserId } = userInfo()
          const goodsInfoList = entriesOf(editList, (line, goods) => ({ ...arrived(line, goods), id: line.id }))
          const key = { id, companyId, sysUserId, supplierId, warehouseId, type: type.value }
          const params = { ...key, remark, totalAmount: toYuan(bill.total), goodsInfoList }
          const answer = ask('editInWarehouseOrderAlone', params, { errAlert: false })
          isUnsure = await answer.then(
            () => false,
            (error) => error instanceof NoAnswer,
          )
          await answer
          return () => relaunch('/pages/order/orderList_alone/stockInList', { keyWord: sheetNo })
        },
      }
    },
  }
}
