import { dueOf } from '../model/orders.ts'
import { stamp } from '../model/time.ts'
import { homeFunctions } from '../model/workspace.ts'
import type { Model } from '../model.ts'
import type { Answers, Params } from '../reply.ts'
import { dayFigures } from '../reports.ts'

const figures = (model: Model) => dayFigures(model, stamp().slice(0, 10))

const ordersAt = ({ orders }: Model, status: number) => orders.filter((order) => order.status === status).length
const ordersUnpaid = ({ orders }: Model) => orders.filter((order) => dueOf(order) > 0).length
const refundsToReview = ({ refunds }: Model) => refunds.filter((refund) => refund.status === 1).length
const customersToActivate = ({ customers }: Model) => customers.filter((customer) => customer.status === 3).length

/** The functions of the user's grid, in the user's order, and the others. */
function functionsOf({ sysUserId }: Params, { grids }: Model) {
  const own = grids[sysUserId] ?? [1, 2, 3, 7, 55, 64, 37, 49, 50, 35, 12, 41]
  const others = homeFunctions.filter((one) => !own.includes(one.functionId))
  return {
    own: own.map((id) => homeFunctions.find((one) => one.functionId === id)),
    // A function that has no place in the grid has no record of its own either.
    others: others.map(({ functionId, ...one }) => ({ ...one, id: functionId })),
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
    shortageNum: model.orders.filter(
      (order) => !order.isShortageRefunded && order.status >= 4 && order.lines.some((line) => line.outNum < line.num),
    ).length,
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
    zqHomeFunctionAloneByTypeResDTOList: [...new Set(homeFunctions.map((one) => one.typeName))].map((typeName) => ({
      typeName,
      zqUserHomeFunctionAloneResDTOS: homeFunctions.filter((one) => one.typeName === typeName),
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
