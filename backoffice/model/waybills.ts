import type { Customer } from './customers.ts'
import type { Driver } from './drivers.ts'
import type { Order } from './orders.ts'
import type { PickingOrder } from './pickingOrders.ts'
import { documentNumber, formatTime, minutesAfter } from './time.ts'

/** A packed order is a delivery task. It gets a waybill when it is assigned to a driver. */
export interface Waybill {
  id: number
  sheetNo: string
  time: string
  /** Id of the picking order. */
  sortId: number
  /** The driver's user id. */
  driverId: number
  carId: number
  isLoaded: boolean
  /** When the car left, and the number of the driver's trip on that day. */
  departed?: string
  trainNumber?: number
  signed?: string
  signature?: string
  photos: string[]
}

/** A reported position of a driver, with the nearest customer. */
export interface Report {
  time: string
  driverId: number
  customerId: number
  /** Longitude, comma, latitude. */
  position: string
  address: string
}

/** 1 waiting, 2 under way, 3 signed for. */
export const stageOf = ({ departed, signed }: Waybill) => (signed ? 3 : departed ? 2 : 1)

export function waybillFor(sortId: number, id: number, driverId: number, carId: number, time = formatTime()): Waybill {
  return { id, sheetNo: documentNumber('YD', time, id), time, sortId, driverId, carId, isLoaded: false, photos: [] }
}

/**
 * Waybills of packed orders, oldest first. Most orders that haven't been shipped have none yet. Drivers deliver to the
 * customers on their routes; they share the routes without a driver.
 */
export const createWaybills = (
  pickingOrders: PickingOrder[],
  orders: Order[],
  customers: Customer[],
  drivers: Driver[],
) =>
  pickingOrders.flatMap(({ id, orderId, customerId, time, reviewTime, trip, status }): Waybill[] => {
    const { status: stage } = orders.find((order) => order.id === orderId)!
    if (status !== 5 || (stage === 4 && id % 4)) return []
    const { routeId } = customers.find((customer) => customer.id === customerId)!
    const driver = drivers.find(({ routeIdList }) => routeIdList.includes(routeId)) ?? drivers[id % drivers.length]
    const { sysUserId, carIdList } = driver
    const waybill = waybillFor(id, id + 10000, sysUserId, carIdList[0], reviewTime)
    if (stage === 4) return [waybill]
    const departedWaybill = { ...waybill, isLoaded: true, departed: minutesAfter(time, 60), trainNumber: trip }
    return [stage === 5 ? departedWaybill : { ...departedWaybill, signed: minutesAfter(time, 120 + (id % 7) * 15) }]
  })
