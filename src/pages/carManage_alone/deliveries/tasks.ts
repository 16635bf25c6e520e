/** Goods that wait for a driver. */
import { userInfo } from '@/store/user'
import { askReply } from '@/utils/ask'
import { type Car, type Driver, findCars } from '../drivers'
import type { Packed } from './packed'

export interface Task extends Packed {
  sortSheetNo: string
  userName: string
  reviewTime?: string
}

/** A driver with the car that he is to take. */
export interface Crew {
  driver: Driver
  car: Car
}

const identity = () => ({ companyId: userInfo().companyId, sysUserId: userInfo().id })

export const handOver = (id: number, { driver, car }: Crew) =>
  askReply('distributeWaybillOrder', { ...identity(), id, selectSysUserId: driver.sysUserId, carId: car.id })

/** The user drives himself. */
export const takeOver = (id: number, car: Car) =>
  askReply('receiveDeliveryTask', { ...identity(), id, selectSysUserId: '', carId: car.id })

export const findOwnCars = (carNumber: string) => findCars(carNumber, { selectSysUserId: userInfo().id })

/** The sheet on which he chooses his car. */
export const ownCars = {
  title: '选择车辆',
  placeholder: '请输入车牌号',
  label: 'carNumber',
  by: 'id',
  required: '未选择车牌号',
  button: '确认领单',
} as const
