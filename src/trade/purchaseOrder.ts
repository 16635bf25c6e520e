/** A purchase, or what went back to a supplier, as the service tells it, for its picture and its receipt. */
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import type { Data } from '@/utils/request'
import { phrase } from '@/utils/util'
import type { DocumentLine, OrderPicture } from './orderPicture'
import { printReceipt } from './printReceipt'

export interface PurchaseOrder {
  sheetNo: string
  remark: string
  /** Connected companies call their supplier otherwise. */
  supplierName: string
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
  /** Of what went back. */
  refundPurchaseName?: string
  refundTotalNum: number
  lines: (DocumentLine & { imageUrl?: string; goodsImgUrl?: string })[]
}

/** What each kind of document calls the figures of a line, and what its receipt says. */
const kinds = {
  dock: {
    api: 'getPurchaseOrderDetailInfoDock',
    figures: ['inQty', 'validPrice', 'unitNo'],
    receipt: (order: PurchaseOrder) => ({ userName: order.supName, orderTime: '', totalAmt: order.totalAmount }),
  },
  alone: {
    api: 'getPurchaseOrderDetailInfoAlone',
    figures: ['purchaseNum', 'purchasePrice', 'goodsUnit'],
    receipt: (order: PurchaseOrder) => ({
      userName: order.supplierName,
      orderTime: order.gmtPurchase,
      totalAmt: order.purchaseAmount,
    }),
  },
  refund: {
    api: 'getRefundPurchaseOrderDetailInfoAlone',
    figures: ['refundNum', 'refundPrice', 'goodsUnit'],
    receipt: (order: PurchaseOrder) => ({
      userName: order.supplierName,
      orderTime: order.gmtRefund,
      totalAmt: order.totalAmount,
    }),
  },
} as const

/** A purchase of either kind of company, or what a standalone one has sent back. */
export type PurchaseKind = keyof typeof kinds

export async function readPurchase<Order extends PurchaseOrder>(kind: PurchaseKind, sheetNo: string): Promise<Order> {
  const { api, figures } = kinds[kind]
  const [num, price, unit] = figures
  const { goodsInfoList, ...order } = await ask(api, { companyId: userInfo().companyId, sheetNo })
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

/** The order that a standalone company sends to the supplier. */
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

/** What a standalone company sends along with the goods that go back. */
export function purchaseReturnPicture(order: PurchaseOrder, showsPrices?: boolean): OrderPicture {
  const { sheetNo, totalAmount, totalAmountStr } = order
  const remark = `备注:${order.remark ?? ''}`
  const hasRoom = remark.length <= 15
  return {
    sheetNo,
    title: `【${userInfo().companyName}】采购退货单`,
    head: [
      [phrase`供应商:${order.supplierName}`, `操作人:${order.refundPurchaseName ?? ''}`, `采购单号:${sheetNo}`],
      [`退货时间:${order.gmtRefund ?? ''}`, hasRoom ? remark : undefined],
    ],
    columns: ['单位/规格', '退货量', '小计', '备注'],
    lines: order.lines,
    total: showsPrices ? { words: totalAmountStr, amount: totalAmount } : undefined,
    totalNum: order.refundTotalNum,
    notes: hasRoom ? [] : remark.match(/.{1,60}/g)!, // below the table it can be read
  }
}
