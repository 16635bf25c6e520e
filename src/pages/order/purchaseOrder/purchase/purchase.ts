/** What is bought of a supplier, or sent back to him: what the screens of an entry need of its kind. */
import type { Ref } from 'vue'
import type { Page } from '@/shell/routes'
import { reach, type redirect } from '@/shell/stack'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { type Entry, type Parties, useParties, type Way } from '@/trade/entry'
import type { PurchaseKind } from '@/trade/purchaseOrder'
import type { Bill, PlacedOrder } from '@/trade/supplierOrder'
import type { Data } from '@/utils/request'

/** What the buyer has agreed on with the supplier. */
export interface Agreement {
  /** In cents. */
  actual: number
  remark: string
}

export interface PurchaseBill extends Bill {
  /** How many prices are above the last ones, where the company wants to be asked about them. */
  dear?: number
  /** Gives the screen that follows. */
  order(agreement: Agreement): Promise<Parameters<typeof redirect>>
}

/** The screen that shows a new order. */
export const placed = (folder: Folder, order: PlacedOrder): Parameters<typeof redirect> => [
  `${folder}/successSupplierOrder`,
  { supplierOrderInfo: JSON.stringify(order) },
]

type Folder = Extract<Page, `${string}/supplierBuck`> extends `${infer F}/supplierBuck` ? F : never

export interface Purchase {
  kind: PurchaseKind
  folder: Folder
  /** The list on which it stands from then on. */
  orders: Page
  words: typeof buying
  /** From the cart to the settlement. */
  way: Way
  useParties(readCart: () => void): Partial<Parties> & Pick<Parties, 'checked'>
  /** The cart as its own screen works on it, and as the list of the whole cart does. */
  cart: CartFlow<CartGoods, Data>
  list: CartFlow<CartGoods, Data>
  /** What can be put into it. */
  goods: ChooserFlow<CartGoods, Data>
  /** Goods of other suppliers can be. */
  findsOthers?: true
  /** Leads from the goods to the settlement, too. */
  settlesGoods?: true
  /** Comes before a new one. */
  begin?(): void
  /** Comes before the goods are chosen. */
  toGoods?(): void
  /** A way back from the cart leads here, once the buyer has agreed. */
  leave?(): void
  /** Whose order it is. */
  names(): (string | undefined)[]
  read(): Promise<PurchaseBill>
  /** An order under edit has one. */
  remark?: Ref<string>
}

/** Where a new one begins and how it goes on: supplier and warehouse are those of the last time. */
export function entryIn<F extends Folder>(folder: F, usableWarehouse?: Entry['usableWarehouse']) {
  const way: Entry = {
    partner: 'selectSupplier',
    warehouse: 'selectBranchSupplier',
    usableWarehouse,
    empty: '请选择商品',
    settle: () => reach(`${folder}/supplierSettlement`),
  }
  return { folder, way, useParties: (readCart: () => void) => useParties(way, readCart) }
}

export const buying = {
  cart: '采购入库',
  partner: '供应商名称',
  warehouse: '仓库',
  toSettlement: '下单',
  choose: '选择商品',
  list: '进货清单',
  fromList: '去下单',
  settlement: '填写订单',
  goods: '商品清单',
  total: '采购金额',
  actual: '实际采购',
  remark: '订单备注',
  submit: '下单',
  question: '是否确定提交采购单',
  waiting: '创建中，请稍等...',
  done: '创建采购单成功!',
  success: '采购成功',
  placed: '采购单提交成功',
  amount: '采购金额：',
  number: '采购单号：',
  toWarehouse: '采购仓库：',
  orders: '查看订单',
}

export const editing = {
  ...buying,
  toSettlement: '确认',
  fromList: '确认',
  waiting: '编辑中，请稍等...',
  done: '编辑采购单成功!',
}

export const returning = {
  cart: '采购退货',
  partner: '供应商',
  warehouse: '退货仓库',
  toSettlement: '提交退货单',
  choose: '添加商品',
  list: '退货清单',
  fromList: '提交退货单',
  settlement: '提交采购退货单',
  goods: '退货清单',
  total: '退款总额',
  actual: '实际退款',
  remark: '退货备注',
  submit: '确认提交',
  question: '是否确定提交采购退货单',
  waiting: '创建中，请稍等...',
  done: '创建采购退货单成功!',
  success: '提交成功',
  placed: '采购退货单提交成功',
  amount: '实际退额：',
  number: '退货单号：',
  toWarehouse: '仓库名称：',
  orders: '查看退货单',
}
