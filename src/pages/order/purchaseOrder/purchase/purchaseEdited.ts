/** Editing of a purchase in a standalone company. Changes stay on the phone until the settlement saves them. */
import { computed, reactive } from 'vue'
import { request } from '@/service/api'
import { onShow } from '@/shell/screen'
import { open, redirect, relaunch, returnTo } from '@/shell/stack'
import { pickers, usePicker } from '@/store/pickers'
import { useStoredRecord } from '@/store/storedRecord'
import type { EditedPurchase } from '@/store/supplierGoods'
import { editedCart, remarkOf, summaryOfEdited } from '@/trade/cart/supplierCart'
import { type PurchaseOrder, readPurchase } from '@/trade/documents/purchaseOrder'
import { entriesOf, saveEdit } from '@/trade/entry/supplierOrder'
import { toYuan } from '@/utils/money'
import { headOf, toPurchaseParams } from './orderAlone'
import { editTexts, type Purchase, type PurchaseBill } from './purchase'
import { alone, alonePurchaseCart } from './purchaseAlone'

const folder = '/pages/order/purchaseOrder_alone'
const detail = '/pages/order/orderList_alone/purseOrderInfo'

export function useEditedPurchase(): Purchase {
  const order = useStoredRecord('purchaseOrderDetailInfo', { editList: [] })
  const pick = usePicker()
  const cart = editedCart(alonePurchaseCart, order)

  async function choosePartner() {
    const { supplierId: id, supplierName } = order.value
    const chosen = { supplierInfo: { id, supplierName } }
    const { supplierInfo } = await pick(`${pickers.alone}/supplierInfoList`, chosen, { require: true })
    Object.assign(order.value, { supplierId: supplierInfo?.id, supplierName: supplierInfo?.supplierName })
  }

  async function loadBill(): Promise<PurchaseBill> {
    const summary = summaryOfEdited(order.value)
    return {
      ...summary,
      async submit(agreement) {
        const { id, sheetNo, supplierId, warehouseId, editList } = order.value
        const save = () => {
          const params = {
            ...headOf(summary.total, agreement),
            id,
            supplierId,
            warehouseId,
            totalAmount: toYuan(summary.total),
            purchaseGoodsInfoList: entriesOf(editList, (line) => ({ ...toPurchaseParams(line), id: line.id })),
          }
          return request('updatePurchaseOrderAlone', params, { errAlert: false })
        }
        await saveEdit(editList, () => readPurchase<PurchaseOrder & EditedPurchase>('alone', sheetNo!), save)
        const openNext = () => redirect(detail, { sheetNo, goodsTypeNum: summary.kinds })
        return { message: editTexts.done, openNext }
      },
    }
  }

  return {
    ...alone,
    texts: editTexts,
    settlementOptions: { emptyCartError: '请选择商品', openSettlement: () => returnTo(`${folder}/supplierSettlement`) },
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
    cartList: cart,
    openGoods: () => open(`${folder}/chooseSupplierGoodsList`),
    leave() {
      const { sheetNo, goodsInfoList } = order.value
      relaunch(detail, { sheetNo, goodsTypeNum: goodsInfoList?.length })
    },
    useSettlement: () => ({
      loadBill,
      parties: [order.value.supplierName, order.value.warehouseName],
      remark: remarkOf(order),
    }),
  }
}
