import type { Driver } from '../model/drivers.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'
import { isAny } from './orders.ts'

export const carsOf = ({ carIdList }: Pick<Driver, 'carIdList'>, { cars }: Model) =>
  cars.filter(({ id, isEnable }) => isEnable && carIdList.includes(id))

/** By name, number or car. */
const find = ({ keyWord = '' }: Params, model: Model) =>
  model.drivers.filter((driver) =>
    [driver.name, driver.businessCode, ...carsOf(driver, model).map(({ carNumber }) => carNumber)].some((text) =>
      text.includes(keyWord),
    ),
  )

export const drivers: Answers = {
  getDriverInfoAloneList(params, model) {
    const found = find(params, model).filter(({ id }) => isAny(id, params.id))
    return { driverInfoAloneList: pageOf(found, params), totalCount: found.length }
  },
  getDriverAndCarInfoListByDriverId: (params, model) =>
    find(params, model)
      .filter(({ isEnable }) => isEnable)
      .map((driver) => ({ sysUserId: driver.sysUserId, name: driver.name, carInfoList: carsOf(driver, model) })),
  getCarInfoListByDriverId({ selectSysUserId, carNumber = '' }, model) {
    const driver = model.drivers.find(({ sysUserId }) => String(sysUserId) === selectSysUserId)
    const own = selectSysUserId ? driver && carsOf(driver, model) : model.cars
    return (own ?? []).filter((car) => car.carNumber.includes(carNumber))
  },
}
