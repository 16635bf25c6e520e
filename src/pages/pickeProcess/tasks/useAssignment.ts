import { showToast } from 'vant'
import { reactive, shallowRef } from 'vue'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'
import { askList, askReply, useAction } from '@/utils/ask'
import type { PagedList } from '@/utils/lists'
import { useMarks } from '@/utils/marks'

export interface Picker {
  id: number
  name: string
}

/** A manager says who picks an order, some that he ticks, or all. `isWhole`: the list shows all that there are. */
export function useAssignment(list: PagedList<SortOrder> & { find(): unknown }, isWhole: () => boolean) {
  const { companyId, id: sysUserId } = userInfo()

  /** Whoever has a picker keeps him. */
  const marks = useMarks(list, ({ pickerId }) => !pickerId)

  /** The order that gets a picker. Without one it is what is ticked. */
  const order = shallowRef<SortOrder>()
  const isChoosing = shallowRef(false)
  function choose(one?: SortOrder) {
    order.value = one
    isChoosing.value = true
  }

  const assign = useAction(async (picker?: Picker) => {
    const { id: sortId, status } = order.value ?? {}
    const isAll = !sortId && marks.isAll && isWhole()
    if (!sortId && !isAll && !(await marks.complete())) return
    const who = { companyId, sysUserId, pickerId: picker?.id ?? '' }
    const { msg } = await (status
      ? askReply('updatePickerIdInfo', { ...who, sortId })
      : isAll
        ? askReply('updateAllSortPickerInfo', who)
        : askReply('getSortingAddPickerInfo', { ...who, sortingIdList: sortId ? [sortId] : marks.ids }))
    showToast(msg)
    if (!sortId && marks.isAll) marks.isOn = false
    marks.clear()
    void list.find()
  })

  return reactive({
    marks,
    order,
    isChoosing,
    choose,
    assign,
    find: (keyWord: string) => askList<Picker>('getAllPickerInfoList', { companyId, keyWord }),
  })
}
