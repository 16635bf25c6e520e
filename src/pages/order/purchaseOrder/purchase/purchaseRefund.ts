/** Returns to suppliers, in standalone companies. */

import { request, requestList, requestReply } from '@/service/api'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { type OfferedSupplierGoods, supplierCart, toChooserFlow, toSupplierGoods } from '@/trade/supplierCart'
import { billOf, createDocument, entriesOf, partyNames, supplierKey } from '@/trade/supplierOrder'
import { linesOf } from '@/trade/units'
import { usableRefundWarehouse } from '@/trade/warehouse'
import { headOf } from './orderAlone'
import { entryIn, type Purchase, returning, successScreen } from './purchase'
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
    const line = linesOf(goods).find(({ packId }) => String(packId) === String(item.packId))
    if (line) line.number = item.number ?? line.number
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

export const refund: Purchase = {
  kind: 'refund',
  ...entryIn(folder, usableRefundWarehouse),
  orders: '/pages/order/orderList_alone/refundPurchaseOrder',
  words: returning,
  cart,
  list: toListCart(cart),
  goods,
  settlesFromChooser: true,
  names: partyNames,

  async loadBill() {
    const { list, ...totals } = await cart.page(supplierKey())
    const bill = billOf(list, totals)
    return {
      ...bill,
      async submit(agreement) {
        const order = await createDocument('createRefundPurchaseOrderAlone', {
          ...headOf(bill.total, agreement),
          totalAmount: totals.totalAmount,
          refundPurchaseGoodsInfoList: entriesOf(list, ({ number, goodsPrice }) => ({
            refundNum: number,
            refundPrice: goodsPrice,
          })),
        })
        return successScreen(folder, order)
      },
    }
  },
}
