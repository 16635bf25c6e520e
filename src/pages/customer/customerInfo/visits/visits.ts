import { showSuccessToast } from 'vant'
import { reactive } from 'vue'
import { onShow } from '@/shell/screen'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask, askReply, useAction, whileLoading } from '@/utils/ask'
import { usePagedList } from '@/utils/lists'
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

const pageSize = 10

/** A list of visits to the customers of a connected company; `wanted` says which. <VisitRows> draws it. */
export function useVisits(wanted: () => object) {
  const { companyId, id: sysUserId } = userInfo()
  const list = usePagedList<VisitRow>(
    (pageNum) => ask('getVisitRecordDockList', { companyId, pageNum, pageSize, ...wanted() }, { errAlert: false }),
    pageSize,
  )
  const publish = useAction(async ({ id }: VisitRow) => {
    if (!(await submitPop({ content: '确定发布？' }))) return
    const { msg } = await whileLoading('提交中...', askReply('publishVisitRecordDock', { companyId, sysUserId, id }))
    showSuccessToast(msg)
    list.reload(true)
  })

  let isLoaded = false
  onShow(() => {
    if (isLoaded && !read('refreshList')) return
    isLoaded = true
    write('refreshList', false)
    list.reload()
  })
  return reactive({ list, publish })
}

export type Visits = ReturnType<typeof useVisits>
