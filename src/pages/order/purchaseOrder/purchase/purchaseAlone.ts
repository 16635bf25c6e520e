/** What a standalone company buys. */
import { showToast } from 'vant'
import { relaunch, stack, switchTab } from '@/shell/stack'
import { read, write } from '@/store/storage'
import { getCompanyConfiguration, store } from '@/store/store'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { type CartFlow, checkDown, Stop } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { isDear, marksPrices, type OfferedGoods, offered, offers, supplierCart } from '@/trade/supplierCart'
import { billOf, create, entriesOf, names, supplierKey } from '@/trade/supplierOrder'
import { linesOf, unitOf } from '@/trade/units'
import { usableWarehouse } from '@/trade/warehouse'
import { askList, tell } from '@/utils/ask'
import { bought, headOf } from './orderAlone'
import { buying, entryIn, type Purchase, placed } from './purchase'

/** The list of a cart sends specifications under their values, where the cart itself sends the unit if there is one. */
export const listOf = (cart: CartFlow<SupplierGoods, SupplierLine>): typeof cart => ({
  ...cart,
  write(change) {
    const request = cart.write!(change)
    return request && [request[0], { ...request[1], goodsUnit: unitOf(change.line) }]
  },
})

const noPrice = '价格不能为空！'

export const aloneCart: CartFlow<SupplierGoods, SupplierLine> = {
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
  emptied(isPrice) {
    if (isPrice) showToast(noPrice)
    return undefined
  },
  check(change) {
    if (!change.isPrice && !Number(change.line.goodsPrice)) throw new Stop(noPrice)
    checkDown(change)
  },
}

/** The goods of all suppliers, or of one, go into the cart from which the buyer has come. */
const outKey = () => ({ ...supplierKey(), supplierId: read('outSupplierInfo')?.id })

/** `key` names the cart, whose quantities come with the goods. */
export async function findGoods(
  { supplierId: outSupplierId, ...cart }: { supplierId?: number; warehouseId?: number },
  { goodsClass, supplier, keyWord, pageNum, pageSize }: Parameters<ChooserFlow<OfferedGoods, SupplierLine>['find']>[0],
) {
  const search = { keyWord, goodsTypeId: goodsClass.id, supplierId: supplier?.id, pageNum, pageSize }
  const list = await askList('getPurchaseGoodsInfoAlone', { ...cart, outSupplierId, ...search })
  return list.map(offered('purchaseNum'))
}

export const aloneGoods: ChooserFlow<OfferedGoods, SupplierLine> = {
  ...offers({ ...aloneCart, key: outKey }),
  find: (search) => findGoods(outKey(), search),
  commodityUnit: 1,
}

const folder = '/pages/order/purchaseOrder_alone'

export const alone: Purchase = {
  kind: 'alone',
  ...entryIn(folder, usableWarehouse),
  orders: '/pages/order/orderList_alone/purchaseOrder',
  words: buying,
  cart: aloneCart,
  list: listOf(aloneCart),
  goods: aloneGoods,
  findsOthers: true,
  begin: () => write('operType', 1),
  toGoods: () => write('outSupplierInfo', read('selectSupplier') ?? {}),
  leave: () => (stack.value.length > 1 ? relaunch(`${folder}/selectSupplierInfoList`) : switchTab('/pages/home/home')),
  names,

  async read() {
    const cart = aloneCart.page(supplierKey())
    const [{ list, ...totals }] = await Promise.all([cart, getCompanyConfiguration().catch(tell)])
    const bill = billOf(list, totals)
    return {
      ...bill,
      dear: store.companyConfig.isPurchaseSetLastInPrice ? list.flatMap(linesOf).filter(isDear).length : 0,
      async order(agreement) {
        const lines = entriesOf(list, (line) => ({ ...bought(line), bucketId: Number(line.bucketId) }))
        const order = await create('createPurchaseOrderAlone', {
          ...headOf(bill.total, agreement),
          totalAmount: totals.totalAmount,
          purchaseGoodsInfoList: lines.sort((one, other) => one.bucketId - other.bucketId),
        })
        return placed(folder, { ...order, goodsListLength: lines.length })
      },
    }
  },
}
