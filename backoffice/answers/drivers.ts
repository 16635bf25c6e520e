import type { Driver } from '../model/drivers.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, matchesId, type Params, pageOf } from '../reply.ts'

export const carsOf = ({ carIdList }: Pick<Driver, 'carIdList'>, { cars }: Model) =>
  cars.filter(({ id, isEnable }) => isEnable && carIdList.includes(id))

/** The search text can be a name, a number or a licence plate. */
export const findDrivers = ({ keyWord = '' }: Params, model: Model) =>
  model.drivers.filter((driver) =>
    [driver.name, driver.businessCode, ...carsOf(driver, model).map(({ carNumber }) => carNumber)].some((text) =>
      text.includes(keyWord),
    ),
  )

function driverOf({ id }: Params, { drivers }: Model) {
  const driver = drivers.find((row) => String(row.id) === id)
  if (!driver) throw new ErrorReply(400, '司机不存在')
  return driver
}

/** Converts the fields of the driver form. */
const fieldsOf = ({ name, driverMobile, driverType, carIdList, remark }: Params) => ({
  name,
  driverMobile,
  driverType: Number(driverType),
  remark,
  ...(carIdList && { carIdList: carIdList.map(Number) }),
})

export const drivers: Answers = {
  getDriverInfoAloneList(params, model) {
    const matches = findDrivers(params, model).filter(({ id }) => matchesId(id, params.id))
    return { driverInfoAloneList: pageOf(matches, params), totalCount: matches.length }
  },
  getDriverAndCarInfoListByDriverId: (params, model) =>
    findDrivers(params, model)
      .filter(({ isEnable }) => isEnable)
      .map((driver) => ({ sysUserId: driver.sysUserId, name: driver.name, carInfoList: carsOf(driver, model) })),
  getCarInfoListByDriverId({ selectSysUserId, carNumber = '' }, model) {
    const driver = model.drivers.find(({ sysUserId }) => String(sysUserId) === selectSysUserId)
    const cars = selectSysUserId ? driver && carsOf(driver, model) : model.cars
    return (cars ?? []).filter((car) => car.carNumber.includes(carNumber))
  },
  getDriverCarInfoAloneList: ({ carNumber = '' }, { cars }) => ({
    list: cars.filter((car) => car.isEnable && car.carNumber.includes(carNumber)),
  }),

  getDriverInfoAloneDetail: driverOf,
  addSysUserInfo(params, { drivers }) {
    const id = Date.now()
    const [businessCode, carType] = [String(id).slice(-6), Number(params.carType)]
    const driver = {
      id,
      sysUserId: id + 1,
      businessCode,
      carType,
      routeIdList: [],
      isEnable: 1,
      gmtCreate: formatTime(),
    }
    drivers.unshift({ ...driver, ...fieldsOf(params) } as Driver)
  },
  editDriverInfoAlone(params, model) {
    Object.assign(driverOf(params, model), fieldsOf(params), { isEnable: Number(params.isEnable) })
  },
  updateDriverInfoAloneStatus(params, model) {
    driverOf(params, model).isEnable = Number(params.isEnable)
  },
}
