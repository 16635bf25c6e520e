/** Which driver serves which routes, and with them the customers. */
import type { Driver } from '../model/drivers.ts'
import type { Model } from '../model.ts'
import { type Answers, pageOf, Refuse } from '../reply.ts'
import { carsOf, findDrivers } from './drivers.ts'
import { isAny } from './orders.ts'

/** Each driver has one rule, with a number of its own. */
const ruleIdOf = ({ id }: Driver) => id + 60

function rule(driver: Driver, model: Model) {
  const routes = driver.routeIdList.map((id) => model.routes.find((route) => route.id === id)!)
  const customers = model.customers.filter(({ routeId }) => driver.routeIdList.includes(routeId))
  return {
    id: ruleIdOf(driver),
    sysUserId: driver.sysUserId,
    name: driver.name,
    carNumber: carsOf(driver, model)
      .map(({ carNumber }) => carNumber)
      .join(),
    routeNameStr: routes.map(({ routeName }) => routeName).join('、'),
    receptionUserNum: customers.length,
    routeInfoList: routes.length ? routes : null,
    receptionUserList: customers.map(({ id, custNo, businessName }) => ({ id, custNo, businessName })),
  }
}

export const rules: Answers = {
  getSchedulingRulesList(params, model) {
    const found = findDrivers(params, model).filter(({ sysUserId }) => isAny(sysUserId, params.selectSysUserId))
    return { driverInfoAloneList: pageOf(found, params).map((driver) => rule(driver, model)) }
  },
  getSchedulingRulesDetail({ id }, model) {
    const driver = model.drivers.find((one) => String(ruleIdOf(one)) === id)
    if (!driver) throw new Refuse(400, '规则不存在')
    return rule(driver, model)
  },
  bindSchedulingRulesDriverAndRoute({ id, routeIdList }, { drivers }) {
    drivers.find((one) => String(ruleIdOf(one)) === id)!.routeIdList = routeIdList.map(Number)
  },
}
