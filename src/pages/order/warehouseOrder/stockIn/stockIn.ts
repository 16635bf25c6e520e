/** Stock-in orders: the parts that new and edited ones share. */
import type { Ref } from 'vue'
import { requestList } from '@/service/api'
import { open } from '@/shell/stack'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import type { CartFlow } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import {
  marksPrices,
  type OfferedSupplierGoods,
  supplierCart,
  toChooserFlow,
  toSupplierGoods,
} from '@/trade/cart/supplierCart'
import { stockInTypes } from '@/trade/documents/stockIn'
import type { OrderEntry } from '@/trade/entry/entry'
import type { Bill } from '@/trade/entry/settlement'
import { supplierKey } from '@/trade/entry/supplierOrder'

export const folder = '/pages/order/warehouseOrder'

interface StockInSettlement {
  loadBill(): Promise<Bill<StockInInput>>
  /** Names of the supplier and the warehouse. */
  parties: (string | undefined)[]
  /** Only for an edited order. */
  remark?: Ref<string>
}

export interface StockInInput {
  remark: string
  /** The name of the type. */
  investLabel: string
}

export interface StockIn extends OrderEntry<StockInSettlement> {
  texts: typeof newOrderTexts | typeof editTexts
  /** A key of `stockInTypes`. */
  type: Readonly<Ref<number>>
  goods: ChooserFlow<OfferedSupplierGoods, SupplierLine>
  /** Called when the user leaves the entry screen without an order. */
  leave(): void
}

export const newOrderTexts = {
  cart: '新建入库单',
  checkOut: '下单',
  waiting: '创建中，请稍等...',
  done: '创建入库单成功!',
}

export const editTexts = {
  cart: '编辑入库单',
  checkOut: '确认',
  waiting: '编辑中，请稍等...',
  done: '编辑入库单成功!',
}

export const openGoods = (type: number) => open(`${folder}/chooseGoodsList`, { type })

export const openSettlement = (type: number) =>
  open(`${folder}/warehouseOrderInfo`, { type, investLabel: stockInTypes()[type] })

/** Returns a message if no supplier or no warehouse is chosen: the cart needs both. */
export function findMissingParty() {
  const { supplierId, warehouseId } = supplierKey()
  if (!supplierId) return '请选择供应商'
  if (!warehouseId) return '请选择仓库'
}

/** Every type has its own cart. */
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
      findMissingParty() ? { list: [], totalAmount: 0, totalNum: 0, typeCount: 0 } : await cart.page(params),
  }
}

export function stockInGoods(type: () => number): ChooserFlow<OfferedSupplierGoods, SupplierLine> {
  const cart = stockInCart(type)
  return { ...toChooserFlow(cart), find: (search) => findStockInGoods(cart.key(), search), commodityUnit: 1 }
}

export async function findStockInGoods(
  cart: object,
  {
    goodsClass,
    supplier,
    keyWord,
    pageNum,
    pageSize,
  }: Parameters<ChooserFlow<OfferedSupplierGoods, SupplierLine>['find']>[0],
) {
  const search = { keyWord, goodsTypeId: goodsClass.id, supplierId: supplier?.id, pageNum, pageSize }
  const list = await requestList('getInWarehouseGoodsInfoAlone', { ...cart, ...search })
  return list.map(toSupplierGoods('goodsNum'))
}

/** Parameters of a line. `inPrice` is the regular purchase price, `inWarehousePrice` the one of this order. */
export const toLineParams = ({ number, inPrice, goodsPrice }: SupplierLine, { goodsName }: SupplierGoods) => ({
  inNum: number,
  inPrice,
  inWarehousePrice: goodsPrice,
  goodsName,
})
