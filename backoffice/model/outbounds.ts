import type { Line, Order } from './orders.ts'
import { numberOf } from './time.ts'

/** Of a sales order, whose line it names, as far as it leaves with the document. */
export interface OutboundLine extends Line {
  id: number
}

/** Goods that leave a warehouse: the wholesale orders of connected companies, the outbound orders of standalone ones. */
export interface Outbound {
  id: number
  sheetNo: string
  /** The sales order that it was made for. */
  orderId?: number
  time: string
  customerId: number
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
): Outbound {
  const { id: orderId, customerId, salesmanId: operatorId, warehouseId, remark: memo, discount } = order
  const sheetNo = numberOf('CK', time, id)
  return { id, sheetNo, orderId, time, customerId, operatorId, warehouseId, status, memo, lines, discount }
}

/** What has become of an outbound order by the state of its sales order. */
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
      return outboundFor(order, 40001 + index, order.time, statuses[order.status], lines)
    })
