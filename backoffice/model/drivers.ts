import type { Person } from './company.ts'
import { words } from './random.ts'
import { timeOnDay } from './time.ts'

export const cars = () =>
  words('浙A7K215 浙A3M886 浙A9Q052 浙AD61873 浙AF20496 浙A5T738').map((carNumber, index) => ({
    id: 821 + index,
    carNumber,
    isEnable: index < 5 ? 1 : 0,
  }))

export interface Driver {
  id: number
  /** The driver's id in the staff list. */
  sysUserId: number
  name: string
  businessCode: string
  driverMobile: string
  /** 1 drives the company's own cars, 2 is a contractor. */
  driverType: number
  /** 1 small, 2 medium, 3 large. */
  carType: number
  carIdList: number[]
  routeIdList: number[]
  remark: string
  isEnable: number
  gmtCreate: string
}

/** Every driver has two cars, the second shared with the next driver. */
export const createDrivers = (staff: Person[]) =>
  staff
    .filter(({ roleId }) => roleId === 15)
    .map(
      ({ id: sysUserId, name, businessCode, mobile: driverMobile }, index): Driver => ({
        id: 801 + index,
        sysUserId,
        name,
        businessCode,
        driverMobile,
        driverType: index === 2 ? 2 : 1,
        carType: index + 1,
        carIdList: [821 + index, 822 + index],
        routeIdList: [285 - index * 2, 286 - index * 2],
        remark: '',
        isEnable: 1,
        gmtCreate: timeOnDay(400 - index * 90, 0.2),
      }),
    )
