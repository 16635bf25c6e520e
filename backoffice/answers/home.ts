import { dueOf } from '../model/orders.ts'
import { formatTime } from '../model/time.ts'
import { homeFunctions } from '../model/workspace.ts'
import type { Model } from '../model.ts'
import type { Answers, Params } from '../reply.ts'
import { dayFigures } from '../reports.ts'
import { isOpenShortage } from './shortages.ts'

const figures = (model: Model) => dayFigures(model, formatTime().slice(0, 10))

const ordersAt = ({ orders }: Model, status: number) => orders.filter((order) => order.status === status).length
const ordersUnpaid = ({ orders }: Model) => orders.filter((order) => dueOf(order) > 0).length
const refundsToReview = ({ refunds }: Model) => refunds.filter((refund) => refund.status === 1).length
const customersToActivate = ({ customers }: Model) => customers.filter((customer) => customer.status === 3).length

/** Functions on the user's home tab, in the user's order, and all others. */
function functionsOf({ sysUserId }: Params, { grids, staff, roles }: Model) {
  const person = staff.find(({ id }) => id === Number(sysUserId))
  const ownIds = grids[sysUserId] ?? (roles.find(({ id }) => id === person?.roleId) ?? roles[0]).functions
  const others = homeFunctions.filter((entry) => !ownIds.includes(entry.functionId))
  return {
    own: ownIds.map((id) => homeFunctions.find((entry) => entry.functionId === id)),
    // For functions that aren't on the home tab, `id` is the function's id.
    others: others.map(({ functionId, ...entry }) => ({ ...entry, id: functionId })),
  }
}

export const home: Answers = {
  getHomePageTotalDataInfoDock(_, model) {
    const { sold, buyers, paid, returned } = figures(model)
    return {
      todayTotalAmount: sold,
      todayUserCount: buyers,
      todayPayAmount: paid,
      refundAmount: returned,
      notTranNum: ordersAt(model, 1),
    }
  },
  getHomePageTotalDataInfoAlone(_, model) {
    const { sold, buyers, paid, returned } = figures(model)
    return { todayTotalAmount: sold, todayOrderUserNum: buyers, todayPaidAmount: paid, todayRefundAmount: returned }
  },

  getToDoListDataInfoDock: (_, model) => ({
    notTranNum: ordersAt(model, 1),
    notReviewdRefundOrderNum: refundsToReview(model),
    notActivatedUserNum: customersToActivate(model),
    shortageNum: model.orders.filter(isOpenShortage).length,
    notDeliverOrderNum: ordersAt(model, 4),
    notPaidOrderNum: ordersUnpaid(model),
    isStartDeliver: model.settings.isStartDeliver,
  }),
  getToDoListDataInfoAlone: (_, model) => ({
    pendingNum: ordersAt(model, 1),
    outboundNum: ordersAt(model, 2),
    treatShipNum: ordersAt(model, 4),
    receivedNum: ordersAt(model, 5),
    collectionNum: ordersUnpaid(model),
    notActivatedUserNum: customersToActivate(model),
    pendingReturnNum: refundsToReview(model),
  }),

  getHomePageFunctionInfoAlone: (params, model) => ({
    zqUserHomeFunctionAloneResDTOList: functionsOf(params, model).own,
    zqHomeFunctionAloneByTypeResDTOList: [...new Set(homeFunctions.map((entry) => entry.typeName))].map((typeName) => ({
      typeName,
      zqUserHomeFunctionAloneResDTOS: homeFunctions.filter((entry) => entry.typeName === typeName),
    })),
  }),
  getEditFunctionInfoAlone(params, model) {
    const { own, others } = functionsOf(params, model)
    return { zqUserHomeFunctionAloneResDTOList: own, notSysHomeFunctionList: others }
  },
  editUserHomeFunctionInfoAlone({ sysUserId, homeFunctionList }, { grids }) {
    grids[sysUserId] = homeFunctionList.map(({ functionId }: Params) => Number(functionId))
  },
}
