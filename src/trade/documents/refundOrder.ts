/** Loads customer returns and prints their receipts. The service calls them refund orders. */

import { request } from '@/service/api'
import type { Data } from '@/service/http'
import { type Mode, userInfo } from '@/store/user'
import { costOf } from '@/utils/money'
import type { DocumentLine } from './orderPicture'
import { printReceipt } from './printReceipt'

export interface RefundOrder {
  refundOrderNo: string
  customer: string
  gmtRefund: string
  remark: string
  amount: number
  /** Number of different goods. */
  goodsCount?: number
  /** The quantity on the receipt. */
  totalNum: number
  lines: (DocumentLine & { imageUrl?: string })[]
}

export async function readRefundOrder<Order extends RefundOrder>(mode: Mode, refundNo: string): Promise<Order> {
  const { companyId } = userInfo()
  const isDock = mode === 'dock'
  const order = isDock
    ? await request('getRefundOrderDetailInfoDock', { companyId, sheetNo: refundNo })
    : await request('getRefundOrderDetailInfoAlone', { companyId, refundOrderNo: refundNo })
  const lines: DocumentLine[] = (order.goodsInfoList ?? []).map((line: Data) => {
    const { realNum: num, refundPrice: price } = line
    return {
      ...line,
      goodsUnit: isDock ? line.unitNo : line.goodsUnit,
      num,
      price,
      amount: Number(num) * Number(price) ? costOf([{ num, price }]) : 0,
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
