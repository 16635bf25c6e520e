/** Purchases of standalone companies. */
import { showToast } from 'vant'
import { requestList, showError } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import { relaunch, stack, switchTab } from '@/shell/stack'
import { read, write } from '@/store/storage'
import { store } from '@/store/store'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { checkDown, RefusedChange } from '@/trade/cart/lineFlow'
import { summaryOf } from '@/trade/cart/summary'
import {
  isPriceIncreased,
  marksPrices,
  type OfferedSupplierGoods,
  supplierCart,
  toChooserFlow,
  toSupplierGoods,
} from '@/trade/cart/supplierCart'
import { linesOf, unitOf } from '@/trade/cart/units'
import { createDocument, entriesOf, partyNames, supplierKey } from '@/trade/entry/supplierOrder'
import { usableWarehouse } from '@/trade/entry/warehouse'
import { headOf, toPurchaseParams } from './orderAlone'
import { createEntry, type Purchase, type PurchaseBill, placed, purchaseTexts } from './purchase'

/** For the screen with the whole cart: the unit of a variant is always sent as its values. */
export const toListCart = (cart: CartFlow<SupplierGoods, SupplierLine>): typeof cart => ({
  ...cart,
  write(change) {
    const request = cart.write!(change)
    return request && [request[0], { ...request[1], goodsUnit: unitOf(change.line) }]
  },
})

const noPrice = '价格不能为空！'

export const alonePurchaseCart: CartFlow<SupplierGoods, SupplierLine> = {
  ...supplierCart(
    {
      page: 'getPurchaseBucketInfoAlone',
      totals: 'getPurchaseBucketTotalDataInfoAlone',
      write: 'changePurchaseGoodsBucketInfoAlone',
      remove: 'deletePurchaseBucketInfoAlone',
    },
    3,
    supplierKey,
  ),
  ...marksPrices,
  emptied(field) {
    if (field === 'goodsPrice') showToast(noPrice)
    return undefined
  },
  check(change) {
    if (!change.isPrice && !Number(change.line.goodsPrice)) throw new RefusedChange(noPrice)
    checkDown(change)
  },
}

/** Key of the cart that the goods chooser fills. Its filter may show goods of other suppliers. */
const chooserKey = () => ({ ...supplierKey(), supplierId: read('outSupplierInfo')?.id })

/** The first parameter is the key of a cart: the goods come with their quantities in it. */
export async function findPurchaseGoods(
  { supplierId: outSupplierId, ...cart }: { supplierId?: number; warehouseId?: number },
  {
    goodsClass,
    supplier,
    keyWord,
    pageNum,
    pageSize,
  }: Parameters<ChooserFlow<OfferedSupplierGoods, SupplierLine>['find']>[0],
) {
  const search = { keyWord, goodsTypeId: goodsClass.id, supplierId: supplier?.id, pageNum, pageSize }
  const list = await requestList('getPurchaseGoodsInfoAlone', { ...cart, outSupplierId, ...search })
  return list.map(toSupplierGoods('purchaseNum'))
}

export const alonePurchaseGoods: ChooserFlow<OfferedSupplierGoods, SupplierLine> = {
  ...toChooserFlow({ ...alonePurchaseCart, key: chooserKey }),
  find: (search) => findPurchaseGoods(chooserKey(), search),
  commodityUnit: 1,
}

const folder = '/pages/order/purchaseOrder_alone'

const newEntry = createEntry(folder, usableWarehouse)

async function loadBill(): Promise<PurchaseBill> {
  const cart = alonePurchaseCart.page(supplierKey())
  const [response] = await Promise.all([cart, getCompanyConfiguration().catch(showError)])
  const { list, totalAmount } = response
  const summary = summaryOf(response, alonePurchaseCart.picture)
  return {
    ...summary,
    increasedPrices: store.companyConfig.isPurchaseSetLastInPrice
      ? list.flatMap(linesOf).filter(isPriceIncreased).length
      : 0,
    async submit(agreement) {
      const lines = entriesOf(list, (line) => ({ ...toPurchaseParams(line), bucketId: line.bucketId }))
      const order = await createDocument('createPurchaseOrderAlone', {
        ...headOf(summary.total, agreement),
        totalAmount,
        purchaseGoodsInfoList: lines.sort((a, b) => Number(a.bucketId) - Number(b.bucketId)),
      })
      return placed(folder, purchaseTexts.done, { ...order, goodsListLength: lines.length })
    },
  }
}

export const alone: Purchase = {
  kind: 'alone',
  ...newEntry,
  orders: '/pages/order/orderList_alone/purchaseOrder',
  texts: purchaseTexts,
  cart: alonePurchaseCart,
  cartList: toListCart(alonePurchaseCart),
  goods: alonePurchaseGoods,
  hasSupplierFilter: true,
  openGoods() {
    write('outSupplierInfo', read('selectSupplier') ?? {})
    newEntry.openGoods()
  },
  leave: () => (stack.value.length > 1 ? relaunch(`${folder}/selectSupplierInfoList`) : switchTab('/pages/home/home')),
  useSettlement: () => ({ loadBill, parties: partyNames() }),
}
