import { showSuccessToast } from 'vant'
import { reactive } from 'vue'
import { useAction, whileLoading } from '@/composables/actions'
import { type ListQuery, useList } from '@/composables/lists'
import { request, requestReply } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import { userInfo } from '@/store/user'

export interface VisitRow {
  id: number
  /** 1 draft, 2 published. */
  status: number
  /** The customer. */
  userName: string
  /** The salesman. */
  sysUserName: string
  visitContent?: string
  visitRecordImageList?: { id: number; imageUrl: string }[]
  positioningAddress?: string
  gmtVisit: string
}

type VisitQuery = ListQuery<object, 'orderSearchInfo'>

/** The list of visits for <VisitRows>, in connected companies. `toParams` returns the search parameters. */
export function useVisits(toParams: (query: VisitQuery) => object, filterKey?: 'orderSearchInfo') {
  const { companyId, id: sysUserId } = userInfo()
  const list = useList({
    filterKey,
    followsRefreshFlag: true,
    loadPage: (query) => {
      const { pageNum, pageSize } = query
      const params = { companyId, pageNum, pageSize, ...toParams(query) }
      return request<{ list: VisitRow[]; totalCount: number }>('getVisitRecordDockList', params, { errAlert: false })
    },
    pageSize: 10,
  })
  list.search()

  const publish = useAction(async (visit: VisitRow) => {
    if (!(await askToConfirm({ content: '确定发布？' }))) return
    const { msg } = await whileLoading(
      '提交中...',
      requestReply('publishVisitRecordDock', { companyId, sysUserId, id: visit.id }),
    )
    showSuccessToast(msg)
    list.replaceRow({ ...visit, status: 2 })
    void list.reload()
  })

  return reactive({ list, publish })
}

export type Visits = ReturnType<typeof useVisits>
