/** Drivers and their cars. */

import { request, requestList, rowsOf } from '@/service/api'
import { userInfo, userParams } from '@/store/user'

export interface Driver {
  /** The driver's user id. */
  sysUserId: number
  name: string
}

export interface Car {
  id: number
  carNumber: string
}

export async function findDrivers(keyWord: string) {
  const { driverInfoAloneList } = await request('getDriverInfoAloneList', { ...userParams(), keyWord })
  return rowsOf<Driver>(driverInfoAloneList)
}

/** Finds cars of the whole company, or with `selectSysUserId` those of one driver. */
export const findCars = (carNumber: string, owner: { isPcAdmin: true } | { selectSysUserId: number }) =>
  requestList<Car>('getCarInfoListByDriverId', { companyId: userInfo().companyId, carNumber, ...owner })

/** A driver as stored by the service. */
export interface DriverRecord extends Driver, DriverFields {
  id: number
  carType: number
  isEnable: number
  gmtCreate: string
}

/** The fields of the driver form. */
export interface DriverFields {
  businessCode?: string
  name: string
  driverMobile: string
  driverType: number
  carIdList: number[]
  remark: string
}

export const driverTypes = { 1: '自营车辆', 2: '外包车辆' } as const
export const driverTypeOf = ({ driverType }: Pick<DriverFields, 'driverType'>) => driverTypes[driverType === 1 ? 1 : 2]

export const carTypes: Record<number, string> = { 1: '微型货车', 2: '中型货车', 3: '重型货车' }

export async function loadDriver(id: string) {
  const driver = await request<DriverRecord>('getDriverInfoAloneDetail', { id, companyId: userInfo().companyId })
  return driver && { ...driver, carIdList: driver.carIdList ?? [] }
}
