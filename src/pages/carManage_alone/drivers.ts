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
