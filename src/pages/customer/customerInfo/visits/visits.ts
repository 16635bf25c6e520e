import { showSuccessToast } from 'vant'
import { reactive } from 'vue'
import { userInfo } from '@/store/user'
import { askList, askReply, useAction, whileLoading } from '@/utils/ask'
import { type Asked, useList } from '@/utils/lists'
import { submitPop } from '@/utils/submitPop'

export interface VisitRow {
  id: number
  /** 1 draft, 2 published. */
  status: number
  /** The customer. */
  userName: string
  /** Who visited him. */
  sysUserName: string
  visitContent?: string
  visitRecordImageList?: { id: number; imageUrl: string }[]
  positioningAddress?: string
  gmtVisit: string
}

type Wanted = Asked<object, 'orderSearchInfo'>

/** A list of visits to the customers of a connected company; `search` says which. <VisitRows> draws it. */
export function useVisits(search: (asked: Wanted) => object, keep?: 'orderSearchInfo') {
  const { companyId, id: sysUserId } = userInfo()
  const list = useList({
    keep,
    follows: true,
    page: (asked) => {
      const { pageNum, pageSize } = asked
      const params = { companyId, pageNum, pageSize, ...search(asked) }
      return askList<VisitRow>('getVisitRecordDockList', params, { errAlert: false })
    },
    pageSize: 10,
  })
  void list.find()

  const publish = useAction(async ({ id }: VisitRow) => {
    if (!(await submitPop({ content: '确定发布？' }))) return
    const { msg } = await whileLoading('提交中...', askReply('publishVisitRecordDock', { companyId, sysUserId, id }))
    showSuccessToast(msg)
    list.renew()
  })

  return reactive({ list, publish })
}

export type Visits = ReturnType<typeof useVisits>
