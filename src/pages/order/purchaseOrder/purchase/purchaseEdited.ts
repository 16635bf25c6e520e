/** A purchase of a standalone company that is being edited: it stays on the phone until the settlement saves it. */
import { computed, reactive } from 'vue'
import { onShow } from '@/shell/screen'
import { reach, relaunch } from '@/shell/stack'
import { useKept } from '@/store/kept'
import { pickers, usePicker } from '@/store/pickers'
import type { EditedPurchase } from '@/store/supplierGoods'
import { type PurchaseOrder, readPurchase } from '@/trade/purchaseOrder'
import { editedCart, heldIn, remarkOf, totalsOf } from '@/trade/supplierCart'
import { billOf, entriesOf, saveEdit } from '@/trade/supplierOrder'
import { ask } from '@/utils/ask'
import { toYuan } from '@/utils/money'
import { bought, headOf } from './orderAlone'
import { editing, type Purchase } from './purchase'
import { alone, aloneCart } from './purchaseAlone'

const folder = '/pages/order/purchaseOrder_alone'
const detail = '/pages/order/orderList_alone/purseOrderInfo'

export function useEditedPurchase(): Purchase {
  const order = useKept('purchaseOrderDetailInfo', { editList: [] })
  const pick = usePicker()
  const cart = editedCart(aloneCart, order)

  async function choosePartner() {
    const { supplierId: id, supplierName } = order.value
    const chosen = { supplierInfo: { id, supplierName } }
    const { supplierInfo } = await pick(`${pickers.alone}/supplierInfoList`, chosen, { require: true })
    Object.assign(order.value, { supplierId: supplierInfo?.id, supplierName: supplierInfo?.supplierName })
  }

  return {
    ...alone,
    words: editing,
    way: { empty: '请选择商品', settle: () => reach(`${folder}/supplierSettlement`) },
    useParties(readCart) {
      onShow(readCart)
      return reactive({
        partnerName: computed(() => order.value.supplierName),
        warehouseName: computed(() => order.value.warehouseName),
        choosePartner,
        checked: async () => true,
      })
    },
    cart,
    list: cart,
    toGoods: undefined,
    leave() {
      const { sheetNo, goodsInfoList } = order.value
      relaunch(detail, { sheetNo, goodsTypeNum: goodsInfoList?.length })
    },
    names: () => [order.value.supplierName, order.value.warehouseName],
    remark: remarkOf(order),
    async read() {
      const bill = billOf(heldIn(order.value), totalsOf(order.value))
      return {
        ...bill,
        async order(agreement) {
          const { id, sheetNo, supplierId, warehouseId, editList } = order.value
          const save = () => {
            const params = {
              ...headOf(bill.total, agreement),
              id,
              supplierId,
              warehouseId,
              totalAmount: toYuan(bill.total),
              purchaseGoodsInfoList: entriesOf(editList, (line) => ({ ...bought(line), id: line.id })),
            }
            return ask('updatePurchaseOrderAlone', params, { errAlert: false })
          }
          await saveEdit(editList, () => readPurchase<PurchaseOrder & EditedPurchase>('alone', sheetNo!), save)
          return [detail, { sheetNo, goodsTypeNum: bill.kinds }]
        },
      }
    },
  }
}
