/** Delivery tasks: packed goods without a driver. */

import { requestReply } from '@/service/api'
import { userInfo, userParams } from '@/store/user'
import { type Car, type Driver, findCars } from '../drivers'
import type { Packed } from './packedGoods'

export interface Task extends Packed {
  sortSheetNo: string
  userName: string
  reviewTime?: string
}

/** A driver and the car for the delivery. */
export interface Crew {
  driver: Driver
  car: Car
}

export const assignTask = (id: number, { driver, car }: Crew) =>
  requestReply('distributeWaybillOrder', { ...userParams(), id, selectSysUserId: driver.sysUserId, carId: car.id })

/** Assigns the task to the current user. */
export const claimTask = (id: number, car: Car) =>
  requestReply('receiveDeliveryTask', { ...userParams(), id, selectSysUserId: '', carId: car.id })

export const findOwnCars = (carNumber: string) => findCars(carNumber, { selectSysUserId: userInfo().id })

/** Props of the sheet on which drivers choose one of their own cars. */
export const ownCarSheet = {
  title: '选择车辆',
  placeholder: '请输入车牌号',
  label: 'carNumber',
  rowKey: 'id',
  required: '未选择车牌号',
  button: '确认领单',
} as const
