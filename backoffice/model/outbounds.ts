import type { Line, Order } from './orders.ts'
import { documentNumber, minutesAfter } from './time.ts'

/** `id` is the id of the sales order line, `num` the quantity in this document. */
export interface OutboundLine extends Line {
  id: number
}

/** Goods that leave a warehouse: a wholesale order of a connected company, or an outbound order of a standalone one. */
export interface Outbound {
  id: number
  sheetNo: string
  orderId?: number
  time: string
  customerId: number
  salesmanId: number
  operatorId: number
  warehouseId: number
  /** 1 to be reviewed, 2 reviewed, 3 void, 5 shipped, 6 received. */
  status: 1 | 2 | 3 | 5 | 6
  memo: string
  lines: OutboundLine[]
  discount: number
}

export function outboundFor(
  order: Order,
  id: number,
  time: string,
  status: Outbound['status'],
  lines: OutboundLine[],
  operatorId = order.salesmanId,
): Outbound {
  const { id: orderId, customerId, salesmanId, warehouseId, remark: memo, discount } = order
  const sheetNo = documentNumber('CK', time, id)
  return { id, sheetNo, orderId, time, customerId, salesmanId, operatorId, warehouseId, status, memo, lines, discount }
}

/** Status of the outbound order, by status of its sales order. */
const statuses: Record<number, Outbound['status']> = { 4: 2, 5: 5, 7: 6 }

export const createOutbounds = (orders: Order[]) =>
  orders
    .filter(({ status }) => statuses[status])
    .map((order, index) => {
      const lines = order.lines.map(({ id, goodsId, packId, price, outNum: num }) => ({
        id,
        goodsId,
        packId,
        price,
        num,
      }))
      return outboundFor(order, 40001 + index, minutesAfter(order.time, 40), statuses[order.status], lines)
    })
