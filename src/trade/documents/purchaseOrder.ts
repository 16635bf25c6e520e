/** Loads purchases and returns to suppliers, and creates their pictures and receipts. */

import { request } from '@/service/api'
import type { Data } from '@/service/http'
import { userInfo } from '@/store/user'
import { phrase } from '@/utils/text'
import type { DocumentLine, OrderPicture } from './orderPicture'
import { printReceipt } from './printReceipt'

export interface PurchaseOrder {
  sheetNo: string
  remark: string
  supplierName: string
  /** The supplier's name in connected companies. */
  supName: string
  warehouseName: string
  purchaseName: string
  operName: string
  gmtPurchase: string
  gmtRefund: string
  gmtCreate: string
  purchaseAmount: number
  totalAmount: number
  /** In Chinese capital numerals. */
  totalAmountStr: string
  purchaseTotalNum: number
  /** Only in returns. */
  refundPurchaseName?: string
  refundTotalNum: number
  lines: (DocumentLine & { imageUrl?: string; goodsImgUrl?: string })[]
}

/** The API of each kind of document, the fields of its lines, and the data of its receipt. */
const kinds = {
  dock: {
    api: 'getPurchaseOrderDetailInfoDock',
    fields: ['inQty', 'validPrice', 'unitNo'],
    receipt: (order: PurchaseOrder) => ({ userName: order.supName, orderTime: '', totalAmt: order.totalAmount }),
  },
  alone: {
    api: 'getPurchaseOrderDetailInfoAlone',
    fields: ['purchaseNum', 'purchasePrice', 'goodsUnit'],
    receipt: (order: PurchaseOrder) => ({
      userName: order.supplierName,
      orderTime: order.gmtPurchase,
      totalAmt: order.purchaseAmount,
    }),
  },
  refund: {
    api: 'getRefundPurchaseOrderDetailInfoAlone',
    fields: ['refundNum', 'refundPrice', 'goodsUnit'],
    receipt: (order: PurchaseOrder) => ({
      userName: order.supplierName,
      orderTime: order.gmtRefund,
      totalAmt: order.totalAmount,
    }),
  },
} as const

/** A purchase of a connected or standalone company, or a return by a standalone one. */
export type PurchaseKind = keyof typeof kinds

export async function readPurchase<Order extends PurchaseOrder>(kind: PurchaseKind, sheetNo: string): Promise<Order> {
  const { api, fields } = kinds[kind]
  const [num, price, unit] = fields
  const { goodsInfoList = [], ...order } = await request(api, { companyId: userInfo().companyId, sheetNo })
  const lines = goodsInfoList.map((line: Data) => ({
    ...line,
    num: line[num],
    price: line[price],
    goodsUnit: line[unit],
    amount: line.subAmount,
  }))
  return { ...order, lines }
}

export function printPurchase(kind: PurchaseKind, order: PurchaseOrder) {
  const { sheetNo, remark, lines } = order
  printReceipt({ type: 5, sheetNo, remark, totalNum: lines.length, ...kinds[kind].receipt(order) }, lines)
}

/** The purchase order that a standalone company sends to the supplier. */
export function purchasePicture(order: PurchaseOrder, showsPrices?: boolean): OrderPicture {
  const { sheetNo, purchaseAmount, totalAmountStr } = order
  return {
    sheetNo,
    title: `【${userInfo().companyName}】采购订单`,
    subtitle: phrase`供应商:${order.supplierName}`,
    head: [
      [phrase`采购员:${order.purchaseName}`, phrase`采购仓库:${order.warehouseName}`, `采购单号:${sheetNo}`],
      [phrase`采购日期:${order.gmtPurchase}`, phrase`业务员:${order.operName}`, phrase`下单日期:${order.gmtCreate}`],
    ],
    columns: ['单位/规格', '采购量', '小计', '备注'],
    lines: order.lines,
    total: showsPrices ? { words: totalAmountStr, amount: purchaseAmount } : undefined,
    totalNum: order.purchaseTotalNum,
    remark: order.remark ?? '',
    notes: [
      '注：1、价格有变动请提前通知，否则收货时以此单为准',
      '注：2、请以货单条码和数量为准，超出数量无法收货',
      '注：3、替换新品需提前与仓管沟通，否则拒收',
    ],
    isSigned: true,
  }
}

/** The return note that a standalone company sends along with the goods. */
export function purchaseReturnPicture(order: PurchaseOrder, showsPrices?: boolean): OrderPicture {
  const { sheetNo, totalAmount, totalAmountStr } = order
  const remark = `备注:${order.remark ?? ''}`
  const isShort = remark.length <= 15
  return {
    sheetNo,
    title: `【${userInfo().companyName}】采购退货单`,
    head: [
      [phrase`供应商:${order.supplierName}`, `操作人:${order.refundPurchaseName ?? ''}`, `采购单号:${sheetNo}`],
      [`退货时间:${order.gmtRefund ?? ''}`, isShort ? remark : undefined],
    ],
    columns: ['单位/规格', '退货量', '小计', '备注'],
    lines: order.lines,
    total: showsPrices ? { words: totalAmountStr, amount: totalAmount } : undefined,
    totalNum: order.refundTotalNum,
    notes: isShort ? [] : remark.match(/.{1,60}/g)!, // a long remark is shown below the table
  }
}
