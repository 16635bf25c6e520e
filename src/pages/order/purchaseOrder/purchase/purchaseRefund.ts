/** What a standalone company sends back to a supplier. */
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { type OfferedGoods, offered, offers, supplierCart } from '@/trade/supplierCart'
import { billOf, create, entriesOf, names, supplierKey } from '@/trade/supplierOrder'
import { linesOf } from '@/trade/units'
import { usableRefundWarehouse } from '@/trade/warehouse'
import { ask, askList, askReply } from '@/utils/ask'
import { headOf } from './orderAlone'
import { entryIn, type Purchase, placed, returning } from './purchase'
import { listOf } from './purchaseAlone'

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
  scan: (params) => askReply('scanAddRefundPurchaseGoodsInfoAlone', params),
  /** What was scanned knows itself how many there are of its unit. */
  goodsOf(found) {
    const goods = offered('purchaseNum')(found as OfferedGoods)
    const line = linesOf(goods).find(({ packId }) => String(packId) === String(found.packId))
    if (line) line.number = found.number ?? line.number
    return goods
  },
}

const goods: ChooserFlow<OfferedGoods, SupplierLine> = {
  ...offers(cart),
  async find({ goodsClass, keyWord, pageNum, pageSize }) {
    const params = { ...supplierKey(), keyWord, goodsTypeId: goodsClass.id, pageNum, pageSize }
    const list = await askList('getRefundPurchaseGoodsInfoAlone', params)
    return list.map(offered('purchaseNum'))
  },
  totals: (params) => ask('getRefundPurchaseBucketTotalDataInfoAlone', params),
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
  list: listOf(cart),
  goods,
  settlesGoods: true,
  names,

  async read() {
    const { list, ...totals } = await cart.page(supplierKey())
    const bill = billOf(list, totals)
    return {
      ...bill,
      async order(agreement) {
        const order = await create('createRefundPurchaseOrderAlone', {
          ...headOf(bill.total, agreement),
          totalAmount: totals.totalAmount,
          refundPurchaseGoodsInfoList: entriesOf(list, ({ number, goodsPrice }) => ({
            refundNum: number,
            refundPrice: goodsPrice,
          })),
        })
        return placed(folder, order)
      },
    }
  },
}
