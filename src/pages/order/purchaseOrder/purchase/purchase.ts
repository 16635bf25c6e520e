/** Purchases and returns to suppliers: the parts that their kinds share, and all texts. */
import type { Ref } from 'vue'
import type { Page } from '@/shell/routes'
import { open, redirect, returnTo } from '@/shell/stack'
import type { PurchaseKind } from '@/trade/documents/purchaseOrder'
import { type EntryOptions, type OrderEntry, useParties } from '@/trade/entry/entry'
import type { Bill, SubmittedOrder } from '@/trade/entry/settlement'
import type { PlacedOrder } from '@/trade/entry/supplierOrder'

/** The input of the settlement. */
export interface Agreement {
  /** The amount to be paid, in cents. */
  actual: number
  remark: string
}

export interface PurchaseBill extends Bill<Agreement> {
  /** Number of prices above the last purchase price, if the company wants a warning about them. */
  increasedPrices?: number
}

interface PurchaseSettlement {
  loadBill(): Promise<PurchaseBill>
  /** Names of the supplier and the warehouse. */
  parties: (string | undefined)[]
  /** Only for an edited order. */
  remark?: Ref<string>
}

type Folder = Extract<Page, `${string}/supplierBuck`> extends `${infer F}/supplierBuck` ? F : never

export interface Purchase extends OrderEntry<PurchaseSettlement> {
  kind: PurchaseKind
  folder: Folder
  /** The list that contains the new order. */
  orders: Page
  texts: typeof purchaseTexts
  /** Goods of other suppliers can be added, too. */
  hasSupplierFilter?: true
  /** The goods chooser has a button for the settlement. */
  settlesFromChooser?: true
  /** Replaces going back from the cart, after a confirmation. */
  leave?(): void
}

/** The parts that all new orders share. They start with the last used supplier and warehouse. */
export function createEntry<F extends Folder>(folder: F, usableWarehouse?: EntryOptions['usableWarehouse']) {
  const settlementOptions: EntryOptions = {
    partner: 'selectSupplier',
    warehouse: 'selectBranchSupplier',
    usableWarehouse,
    emptyCartError: '请选择商品',
    openSettlement: () => returnTo(`${folder}/supplierSettlement`),
  }
  return {
    folder,
    useParties: (reloadCart: () => void) => useParties(settlementOptions, reloadCart),
    openGoods: () => open(`${folder}/chooseSupplierGoodsList`),
    settlementOptions,
  }
}

/** A new order leads to its success screen. */
export const placed = (folder: Folder, message: string, order: PlacedOrder): SubmittedOrder => ({
  message,
  openNext: () => redirect(`${folder}/successSupplierOrder`, { supplierOrderInfo: JSON.stringify(order) }),
})

export const purchaseTexts = {
  cart: '采购入库',
  partner: '供应商名称',
  warehouse: '仓库',
  checkOut: '下单',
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

export const editTexts = {
  ...purchaseTexts,
  checkOut: '确认',
  fromList: '确认',
  waiting: '编辑中，请稍等...',
  done: '编辑采购单成功!',
}

export const returnTexts = {
  cart: '采购退货',
  partner: '供应商',
  warehouse: '退货仓库',
  checkOut: '提交退货单',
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
