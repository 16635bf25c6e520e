import type { Driver } from '../model/drivers.ts'
import { stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny } from './orders.ts'

export const carsOf = ({ carIdList }: Pick<Driver, 'carIdList'>, { cars }: Model) =>
  cars.filter(({ id, isEnable }) => isEnable && carIdList.includes(id))

/** By name, number or car. */
export const findDrivers = ({ keyWord = '' }: Params, model: Model) =>
  model.drivers.filter((driver) =>
    [driver.name, driver.businessCode, ...carsOf(driver, model).map(({ carNumber }) => carNumber)].some((text) =>
      text.includes(keyWord),
    ),
  )

function driverOf({ id }: Params, { drivers }: Model) {
  const driver = drivers.find((one) => String(one.id) === id)
  if (!driver) throw new Refuse(400, '司机不存在')
  return driver
}

/** What a form says about a driver. */
const fieldsOf = ({ name, driverMobile, driverType, carIdList, remark }: Params) => ({
  name,
  driverMobile,
  driverType: Number(driverType),
  remark,
  ...(carIdList && { carIdList: carIdList.map(Number) }),
})

export const drivers: Answers = {
  getDriverInfoAloneList(params, model) {
    const found = findDrivers(params, model).filter(({ id }) => isAny(id, params.id))
    return { driverInfoAloneList: pageOf(found, params), totalCount: found.length }
  },
  getDriverAndCarInfoListByDriverId: (params, model) =>
    findDrivers(params, model)
      .filter(({ isEnable }) => isEnable)
      .map((driver) => ({ sysUserId: driver.sysUserId, name: driver.name, carInfoList: carsOf(driver, model) })),
  getCarInfoListByDriverId({ selectSysUserId, carNumber = '' }, model) {
    const driver = model.drivers.find(({ sysUserId }) => String(sysUserId) === selectSysUserId)
    const own = selectSysUserId ? driver && carsOf(driver, model) : model.cars
    return (own ?? []).filter((car) => car.carNumber.includes(carNumber))
  },
  getDriverCarInfoAloneList: ({ carNumber = '' }, { cars }) => ({
    list: cars.filter((car) => car.isEnable && car.carNumber.includes(carNumber)),
  }),

  getDriverInfoAloneDetail: driverOf,
  addSysUserInfo(params, { drivers }) {
    const id = Date.now()
    const [businessCode, carType] = [String(id).slice(-6), Number(params.carType)]
    const driver = { id, sysUserId: id + 1, businessCode, carType, routeIdList: [], isEnable: 1, gmtCreate: stamp() }
    drivers.unshift({ ...driver, ...fieldsOf(params) } as Driver)
  },
  editDriverInfoAlone(params, model) {
    Object.assign(driverOf(params, model), fieldsOf(params), { isEnable: Number(params.isEnable) })
  },
  updateDriverInfoAloneStatus(params, model) {
    driverOf(params, model).isEnable = Number(params.isEnable)
  },
}
