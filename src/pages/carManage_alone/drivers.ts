/** Who drives, and with which cars. */
import { userInfo } from '@/store/user'
import { ask, askList, rowsOf } from '@/utils/ask'

/** What a choice of a driver keeps of him, or all that the service tells. */
export interface Driver {
  /** The driver as a user. */
  sysUserId: number
  name: string
}

export interface Car {
  id: number
  carNumber: string
}

export async function findDrivers(keyWord: string) {
  const { companyId, id: sysUserId } = userInfo()
  const { driverInfoAloneList } = await ask('getDriverInfoAloneList', { companyId, keyWord, sysUserId })
  return rowsOf<Driver>(driverInfoAloneList)
}

/** All cars of the company, or with `selectSysUserId` those of one driver. */
export const findCars = (carNumber: string, whose: { isPcAdmin: true } | { selectSysUserId: number }) =>
  askList<Car>('getCarInfoListByDriverId', { companyId: userInfo().companyId, carNumber, ...whose })

/** A driver as the service keeps him. */
export interface DriverRecord extends Driver, DriverFields {
  id: number
  businessCode?: string
  carType: number
  isEnable: number
  gmtCreate: string
}

/** What a form says about a driver. */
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

export const readDriver = (id: string) =>
  ask<DriverRecord>('getDriverInfoAloneDetail', { id, companyId: userInfo().companyId })
