/** Scheduling rules: which driver serves which routes. */
import type { Driver } from '../model/drivers.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, matchesId, pageOf } from '../reply.ts'
import { carsOf, findDrivers } from './drivers.ts'

/** Each driver has exactly one rule. */
const ruleIdOf = ({ id }: Driver) => id + 60

function describeRule(driver: Driver, model: Model) {
  const routes = driver.routeIdList.map((id) => findById(model.routes, id))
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
    const matches = findDrivers(params, model).filter(({ sysUserId }) => matchesId(sysUserId, params.selectSysUserId))
    return { driverInfoAloneList: pageOf(matches, params).map((driver) => describeRule(driver, model)) }
  },
  getSchedulingRulesDetail({ id }, model) {
    const driver = model.drivers.find((row) => String(ruleIdOf(row)) === id)
    if (!driver) throw new ErrorReply(400, '规则不存在')
    return describeRule(driver, model)
  },
  bindSchedulingRulesDriverAndRoute({ id, routeIdList }, { drivers }) {
    drivers.find((driver) => String(ruleIdOf(driver)) === id)!.routeIdList = routeIdList.map(Number)
  },
}
