/** Visits to the customers of connected companies: their lists, and what one visit consists of. */
import { showSuccessToast, showToast } from 'vant'
import { reactive, ref } from 'vue'
import { onShow } from '@/shell/screen'
import { back, open } from '@/shell/stack'
import { pickers, type SearchInfo } from '@/store/searchInfo'
import { read, remove, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask, askReply, useAction } from '@/utils/ask'
import { usePagedList } from '@/utils/lists'
import type { ServiceReply } from '@/utils/request'
import { submitPop } from '@/utils/submitPop'

export interface VisitRow {
  id: number
  /** 1 draft, 2 published. */
  status: number
  /** The customer, and who visited him. */
  userName: string
  sysUserName: string
  visitContent?: string
  visitRecordImageList?: { id: number; imageUrl: string }[]
  positioningAddress?: string
  gmtVisit: string
}

const pageSize = 10

/** A list of visits; `wanted` says which. */
export function useVisits(wanted: () => object) {
  const { companyId, id: sysUserId } = userInfo()
  const list = usePagedList<VisitRow>(
    (pageNum) => ask('getVisitRecordDockList', { companyId, pageNum, pageSize, ...wanted() }, { errAlert: false }),
    pageSize,
  )
  const publish = useAction(async ({ id }: VisitRow) => {
    if (!(await submitPop({ content: '确定发布？' }))) return
    const { msg } = await askReply('publishVisitRecordDock', { companyId, sysUserId, id })
    showSuccessToast(msg)
    list.reload(true)
  })
  return reactive({ list, publish })
}

export type Visits = ReturnType<typeof useVisits>

export interface Visit {
  visitContent: string
  positioningAddress: string
  /** Longitude, "-" and latitude. */
  positioningLongitudeAndLatitude: string
  isAddCustomerAddress: boolean
  /** Stored ones have an `id`. */
  pictures: { url: string; id?: number }[]
}

type Customer = SearchInfo['customerList']

export async function loadVisit(id?: string): Promise<{ customer: Customer; visit: Visit }> {
  const { userName, userId, ...stored } = await ask('getVisitRecordDockDetail', { companyId: userInfo().companyId, id })
  const images: VisitRow['visitRecordImageList'] = stored.visitRecordImageList
  return {
    customer: { businessName: userName, id: userId },
    visit: {
      visitContent: stored.visitContent ?? '',
      positioningAddress: stored.positioningAddress ?? '',
      positioningLongitudeAndLatitude: stored.positioningLongitudeAndLatitude ?? '',
      isAddCustomerAddress: Boolean(stored.isAddCustomerAddress),
      pictures: (images ?? []).map(({ id, imageUrl }) => ({ id, url: imageUrl })),
    },
  }
}
