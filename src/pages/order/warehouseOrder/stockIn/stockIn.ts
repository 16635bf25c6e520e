/** Goods that are to come into stock: what the screens of an entry need, for a new order and for one under edit. */
import type { Ref } from 'vue'
import { open } from '@/shell/stack'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import type { Parties, Way } from '@/trade/entry'
import { stockInTypes } from '@/trade/stockIn'
import { marksPrices, type OfferedGoods, offered, offers, supplierCart } from '@/trade/supplierCart'
import { type Bill, supplierKey } from '@/trade/supplierOrder'
import { askList } from '@/utils/ask'

export const folder = '/pages/order/warehouseOrder'

export interface StockIn {
  words: typeof creating | typeof editing
  /** Why the goods come in. */
  type: Readonly<Ref<number>>
  /** From the cart to the settlement. */
  way: Way
  useParties(readCart: () => void): Partial<Parties> & Pick<Parties, 'checked'>
  cart: CartFlow<SupplierGoods, SupplierLine>
  /** Comes before the goods are chosen. Gives what the user reads when he can't choose any yet. */
  toGoods?(): string | undefined
  /** Ends the entry. */
  leave(): void
  /** Of supplier and warehouse. */
  names(): (string | undefined)[]
  /** An order under edit has one. */
  remark?: Ref<string>
  read(): Promise<StockInBill>
}

export interface StockInBill extends Bill {
  /** Gives what opens the screen that follows. `investLabel` is the name of the type. */
  submit(remark: string, investLabel: string): Promise<() => void>
}

export const creating = {
  cart: '新建入库单',
  toSettlement: '下单',
  waiting: '创建中，请稍等...',
  done: '创建入库单成功!',
}

export const editing = {
  cart: '编辑入库单',
  toSettlement: '确认',
  waiting: '编辑中，请稍等...',
  done: '编辑入库单成功!',
}

export const settle = (type: number) =>
  open(`${folder}/warehouseOrderInfo`, { type, investLabel: stockInTypes()[type] })

/** Without a supplier or a warehouse there is no cart. */
export function missing() {
  const { supplierId, warehouseId } = supplierKey()
  if (!supplierId) return '请选择供应商'
  if (!warehouseId) return '请选择仓库'
}

/** Each type has a cart of its own. */
export function stockInCart(type: () => number): CartFlow<SupplierGoods, SupplierLine> {
  const cart = supplierCart(
    {
      page: 'getInWarehouseBucketInfoAlone',
      totals: 'getInWarehouseBucketInfoAloneSummary',
      write: 'changeInWarehouseGoodsBucketInfoAlone',
      remove: 'deleteInWarehouseBucketInfoAlone',
    },
    3,
    () => ({ ...supplierKey(), type: type() }),
  )
  return {
    ...cart,
    ...marksPrices,
    page: async (params) =>
      missing() ? { list: [], totalAmount: 0, totalNum: 0, typeCount: 0 } : await cart.page(params),
  }
}

/** What can be put into it: the goods of its supplier, unless the user looks for those of another one, or of all. */
export function stockInGoods(type: () => number): ChooserFlow<OfferedGoods, SupplierLine> {
  const cart = stockInCart(type)
  return { ...offers(cart), find: (search) => findGoods(cart.key(), search), commodityUnit: 1 }
}

export async function findGoods(
  cart: object,
  { goodsClass, supplier, keyWord, pageNum, pageSize }: Parameters<ChooserFlow<OfferedGoods, SupplierLine>['find']>[0],
) {
  const search = { keyWord, goodsTypeId: goodsClass.id, supplierId: supplier?.id, pageNum, pageSize }
  const list = await askList('getInWarehouseGoodsInfoAlone', { ...cart, ...search })
  return list.map(offered('goodsNum'))
}

/** The figures of a line. `inPrice` is the price that the goods have, whatever they cost this time. */
export const arrived = ({ number, inPrice, goodsPrice }: SupplierLine, { goodsName }: SupplierGoods) => ({
  inNum: number,
  inPrice,
  inWarehousePrice: goodsPrice,
  goodsName,
})
