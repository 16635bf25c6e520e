/** Returns to suppliers, in standalone companies. */

import { request, requestList, requestReply } from '@/service/api'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { summaryOf } from '@/trade/cart/summary'
import { type OfferedSupplierGoods, supplierCart, toChooserFlow, toSupplierGoods } from '@/trade/cart/supplierCart'
import { linesOf } from '@/trade/cart/units'
import { createDocument, entriesOf, partyNames, supplierKey } from '@/trade/entry/supplierOrder'
import { usableRefundWarehouse } from '@/trade/entry/warehouse'
import { headOf } from './orderAlone'
import { createEntry, type Purchase, type PurchaseBill, placed, returnTexts } from './purchase'
import { toListCart } from './purchaseAlone'

const cart: CartFlow<SupplierGoods, SupplierLine> = {
  ...supplierCart(
    {
      page: 'getRefundPurchaseBucketInfoAlone',
      totals: 'getNewRefundPurchaseWarehousingBucketListSumm',
      write: 'changeRefundPurchaseGoodsBucketInfoAlone',
      remove: 'deleteRefundPurchaseBucketInfoAlone',
    },
    4,
    supplierKey,
  ),
  scan: (params) => requestReply('scanAddRefundPurchaseGoodsInfoAlone', params),
  /** A scan returns the quantity of the scanned unit (`packId`) with the goods, not with the unit. */
  goodsOf(item) {
    const goods = toSupplierGoods('purchaseNum')(item as OfferedSupplierGoods)
    for (const line of linesOf(goods)) {
      line.isSpecification = item.isSpecification
      if (String(line.packId) === String(item.packId)) line.number = item.number ?? line.number
    }
    return goods
  },
}

const goods: ChooserFlow<OfferedSupplierGoods, SupplierLine> = {
  ...toChooserFlow(cart),
  async find({ goodsClass, keyWord, pageNum, pageSize }) {
    const params = { ...supplierKey(), keyWord, goodsTypeId: goodsClass.id, pageNum, pageSize }
    const list = await requestList('getRefundPurchaseGoodsInfoAlone', params)
    return list.map(toSupplierGoods('purchaseNum'))
  },
  totals: (params) => request('getRefundPurchaseBucketTotalDataInfoAlone', params),
  units: cart.units,
  stock: undefined,
  size: undefined,
  mark: undefined,
}

const folder = '/pages/order/purchaseRefundOrder_alone'

async function loadBill(): Promise<PurchaseBill> {
  const response = await cart.page(supplierKey())
  const summary = summaryOf(response, cart.picture)
  return {
    ...summary,
    async submit(agreement) {
      const order = await createDocument('createRefundPurchaseOrderAlone', {
        ...headOf(summary.total, agreement),
        totalAmount: response.totalAmount,
        refundPurchaseGoodsInfoList: entriesOf(response.list, ({ number, goodsPrice }) => ({
          refundNum: number,
          refundPrice: goodsPrice,
        })),
      })
      return placed(folder, returnTexts.done, order)
    },
  }
}

export const refund: Purchase = {
  kind: 'refund',
  ...createEntry(folder, usableRefundWarehouse),
  orders: '/pages/order/orderList_alone/refundPurchaseOrder',
  texts: returnTexts,
  cart,
  cartList: toListCart(cart),
  goods,
  settlesFromChooser: true,
  useSettlement: () => ({ loadBill, parties: partyNames() }),
}
