import type { Driver } from './drivers.ts'
import type { Order } from './orders.ts'
import type { SortOrder } from './sorting.ts'
import { numberOf, stamp } from './time.ts'

/** What is packed for a customer is a task until a driver has it: then there is a waybill. */
export interface Waybill {
  id: number
  sheetNo: string
  time: string
  /** The sort order that it delivers. */
  sortId: number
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

/** Where a driver was, and which customer was the nearest. */
export interface Report {
  time: string
  driverId: number
  customerId: number
  /** Longitude, comma, latitude. */
  position: string
  address: string
}

/** 1 waits, 2 under way, 3 signed for. */
export const stageOf = ({ departed, signed }: Waybill) => (signed ? 3 : departed ? 2 : 1)

export function waybillFor(sortId: number, id: number, driverId: number, carId: number, time = stamp()): Waybill {
  return { id, sheetNo: numberOf('YD', time, id), time, sortId, driverId, carId, isLoaded: false, photos: [] }
}

const hoursAfter = (time: string, hours: number) => stamp(new Date(Date.parse(time) + hours * 3600000))

/** Of what has been packed, some waits for a driver or on his list; the rest was driven on its day. The oldest first. */
export const createWaybills = (sortOrders: SortOrder[], orders: Order[], drivers: Driver[]) =>
  sortOrders.flatMap(({ id, orderId, time, trip, status }): Waybill[] => {
    const { status: stage } = orders.find((order) => order.id === orderId)!
    if (status !== 5 || (stage === 4 && id % 4)) return []
    const { sysUserId, carIdList } = drivers[id % drivers.length]
    const waybill = waybillFor(id, id + 10000, sysUserId, carIdList[0], time)
    if (stage === 4) return [waybill]
    const driven = { ...waybill, isLoaded: true, departed: hoursAfter(time, 1), trainNumber: trip }
    return [stage === 5 ? driven : { ...driven, signed: hoursAfter(time, 2 + (id % 7) / 4) }]
  })
