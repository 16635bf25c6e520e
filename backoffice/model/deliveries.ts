import type { Driver } from './drivers.ts'
import type { Line, Order } from './orders.ts'
import { numberOf, stamp } from './time.ts'

/** The way of a delivery, once a driver has it. */
export interface Waybill {
  id: number
  sheetNo: string
  time: string
  /** The driver as a user. */
  driverId: number
  carId: number
  isLoaded: boolean
  /** When the car left, and which of the driver's trips of that day it was. */
  departed?: string
  trainNumber?: number
  signed?: string
  signature?: string
  photos: string[]
}

/** What is packed for a customer: a task, until somebody drives it. */
export interface Delivery {
  id: number
  orderId: number
  sortSheetNo: string
  /** When it was ready to leave. */
  time: string
  containers: { id: number; containerNo: string; lines: Line[] }[]
  waybill?: Waybill
}

/** 1 waits, 2 under way, 3 signed for. */
export const stageOf = ({ departed, signed }: Waybill) => (signed ? 3 : departed ? 2 : 1)

export function deliveryOf({ id: orderId, time, lines }: Order): Delivery {
  const id = orderId + 50000
  const count = Math.ceil(lines.length / 5)
  const containers = Array.from({ length: count }, (_, index) => ({
    id: id * 10 + index,
    containerNo: `ZZX${id}${index + 1}`,
    lines: lines
      .filter(({ outNum }) => outNum)
      .slice(index * 5, index * 5 + 5)
      .map(({ goodsId, packId, price, outNum: num }) => ({ goodsId, packId, price, num })),
  }))
  return { id, orderId, sortSheetNo: numberOf('FJ', time, id), time, containers }
}

export function waybillFor({ id: deliveryId }: Delivery, driverId: number, carId: number, time = stamp()): Waybill {
  const id = deliveryId + 10000
  return { id, sheetNo: numberOf('YD', time, id), time, driverId, carId, isLoaded: false, photos: [] }
}

const hoursAfter = (time: string, hours: number) => stamp(new Date(Date.parse(time) + hours * 3600000))

/** Of the sales orders that have left the warehouse: some wait for a driver or on his list, the others were driven on their day. */
export const createDeliveries = (orders: Order[], drivers: Driver[]) =>
  orders
    .filter(({ status }) => [4, 5, 7].includes(status))
    .map((order) => {
      const delivery = deliveryOf(order)
      const { time, status } = order
      if (status === 4 && order.id % 4) return delivery
      const { sysUserId, carIdList } = drivers[order.id % drivers.length]
      const waybill = waybillFor(delivery, sysUserId, carIdList[0], time)
      const trip = { isLoaded: true, departed: hoursAfter(time, 1), trainNumber: time.slice(11) < '13' ? 1 : 2 }
      if (status !== 4) Object.assign(waybill, trip)
      if (status === 7) waybill.signed = hoursAfter(time, 2 + (order.id % 7) / 4)
      return { ...delivery, waybill }
    })
