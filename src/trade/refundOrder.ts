/** A refund order as the service tells it, for its receipt. */
import { type Mode, userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import { costOf } from '@/utils/money'
import type { Data } from '@/utils/request'
import type { DocumentLine } from './orderPicture'
import { printReceipt } from './printReceipt'

export interface RefundOrder {
  refundOrderNo: string
  customer: string
  gmtRefund: string
  remark: string
  amount: number
  /** Kinds of goods. */
  goodsCount?: number
  /** What the receipt gives as its quantity. */
  totalNum: number
  lines: (DocumentLine & { imageUrl?: string })[]
}

export async function readRefundOrder<Order extends RefundOrder>(mode: Mode, refundNo: string): Promise<Order> {
  const { companyId } = userInfo()
  const isDock = mode === 'dock'
  const order = isDock
    ? await ask('getRefundOrderDetailInfoDock', { companyId, sheetNo: refundNo })
    : await ask('getRefundOrderDetailInfoAlone', { companyId, refundOrderNo: refundNo })
  const lines: DocumentLine[] = order.goodsInfoList.map((line: Data) => {
    const { realNum: num, refundPrice: price } = line
    return {
      ...line,
      goodsUnit: isDock ? line.unitNo : line.goodsUnit,
      num,
      price,
      amount: costOf([{ num, price }]),
    }
  })
  return {
    ...order,
    customer: isDock ? order.custName : order.businessName,
    amount: (isDock ? order.refundTotalAmount : order.refundAmount) || 0,
    totalNum: isDock ? order.goodsCount : lines.length,
    lines,
  }
}

export function printRefundOrder({ refundOrderNo, customer, gmtRefund, remark, amount, totalNum, lines }: RefundOrder) {
  const head = { userName: customer, sheetNo: refundOrderNo, orderTime: gmtRefund, totalAmt: amount, totalNum, remark }
  printReceipt({ type: 4, ...head }, lines)
}
