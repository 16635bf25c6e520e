import { showToast } from 'vant'
import { reactive, shallowRef } from 'vue'
import type { PagedList } from '@/composables/lists'
import { useMarks } from '@/composables/marks'
import { requestList, requestReply, useAction } from '@/service/ask'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'

export interface Picker {
  id: number
  name: string
}

/** Lets a manager assign a picker to one order, to the selected ones, or to all if the list `isUnfiltered`. */
export function useAssignment(list: PagedList<SortOrder> & { search(): unknown }, isUnfiltered: () => boolean) {
  const { companyId, id: sysUserId } = userInfo()

  /** Orders that already have a picker can't be selected. */
  const marks = useMarks(list, ({ pickerId }) => !pickerId)

  /** The order to assign. Undefined: the selected orders. */
  const order = shallowRef<SortOrder>()
  const isChoosing = shallowRef(false)
  function choose(target?: SortOrder) {
    order.value = target
    isChoosing.value = true
  }

  const assign = useAction(async (picker?: Picker) => {
    const { id: sortId, status } = order.value ?? {}
    const isAll = !sortId && marks.isAll && isUnfiltered()
    if (!sortId && !isAll && !(await marks.complete())) return
    const params = { companyId, sysUserId, pickerId: picker?.id ?? '' }
    const { msg } = await (status
      ? requestReply('updatePickerIdInfo', { ...params, sortId })
      : isAll
        ? requestReply('updateAllSortPickerInfo', params)
        : requestReply('getSortingAddPickerInfo', { ...params, sortingIdList: sortId ? [sortId] : marks.ids }))
    showToast(msg)
    if (!sortId && marks.isAll) marks.isOn = false
    marks.clear()
    void list.search()
  })

  return reactive({
    marks,
    order,
    isChoosing,
    choose,
    assign,
    find: (keyWord: string) => requestList<Picker>('getAllPickerInfoList', { companyId, keyWord }),
  })
}
