import { formatTime } from '../model/time.ts'
import type { Visit } from '../model/visits.ts'
import type { Model } from '../model.ts'
import { qrCode } from '../qrCode.ts'
import { type Answer, type Answers, findById, type Params, pageOf } from '../reply.ts'

const visitOf = ({ id }: Params, { visits }: Model) => visits.find((visit) => visit.id === Number(id))!

const withNames = (visit: Visit, { customers, staff }: Model) => ({
  ...visit,
  userName: findById(customers, visit.userId).businessName,
  sysUserName: findById(staff, visit.sysUserId).name,
})

const updateVisit = (visit: Visit, params: Params) =>
  Object.assign(visit, params, {
    id: visit.id,
    status: Number(params.status),
    userId: Number(params.userId),
    sysUserId: Number(params.sysUserId),
    isAddCustomerAddress: Number(params.isAddCustomerAddress),
    visitRecordImageList: ((params.visitRecordImageList ?? []) as { id?: string; imageUrl: string }[]).map(
      ({ id, imageUrl }, index) => ({ id: Number(id) || Date.now() + index, imageUrl }),
    ),
  })

const publish: Answer = (params, model) => {
  visitOf(params, model).status = 2
}

export const visits: Answers = {
  getVisitRecordDockList(params, model) {
    const { keyWord = '', userId, sysUserId, statusList, startTime = '', endTime = '9' } = params
    const matches = model.visits.filter(
      (visit) =>
        visit.visitContent.includes(keyWord) &&
        (!userId || visit.userId === Number(userId)) &&
        (!sysUserId || visit.sysUserId === Number(sysUserId)) &&
        (!statusList || statusList.includes(String(visit.status))) &&
        visit.gmtVisit >= startTime &&
        visit.gmtVisit <= endTime,
    )
    return { list: pageOf(matches, params).map((visit) => withNames(visit, model)), totalCount: matches.length }
  },
  getVisitRecordDockDetail: (params, model) => withNames(visitOf(params, model), model),
  addVisitRecordDock(params, { visits }) {
    visits.unshift(updateVisit({ id: Date.now(), gmtVisit: formatTime() } as Visit, params))
  },
  editVisitRecordDock: (params, model) => void updateVisit(visitOf(params, model), params),
  publishVisitRecordDock: publish,
  delVisitRecordDock(params, model) {
    model.visits.splice(model.visits.indexOf(visitOf(params, model)), 1)
  },

  getUrlQrcode: ({ companyId, sysUserId }) => qrCode(`https://example.com/register?c=${companyId}&s=${sysUserId}`),
}
