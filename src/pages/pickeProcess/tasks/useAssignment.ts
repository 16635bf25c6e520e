import { showToast } from 'vant'
import { reactive, shallowRef } from 'vue'
import { useAction } from '@/composables/actions'
import type { PagedList } from '@/composables/lists'
import { useSelection } from '@/composables/selection'
import { requestList, requestReply } from '@/service/api'
import type { PickingOrder } from '@/store/pickingOrder'
import { userInfo } from '@/store/user'

export interface Picker {
  id: number
  name: string
}

/** Lets a manager assign a picker to one order, to the selected ones, or to all if the list `isUnfiltered`. */
export function useAssignment(list: PagedList<PickingOrder> & { search(): unknown }, isUnfiltered: () => boolean) {
  const { companyId, id: sysUserId } = userInfo()

  /** Orders that already have a picker can't be selected. */
  const selection = useSelection(list, ({ pickerId }) => !pickerId)

  /** The order to assign. Undefined: the selected orders. */
  const order = shallowRef<PickingOrder>()
  const isChoosing = shallowRef(false)
  function choose(target?: PickingOrder) {
    order.value = target
    isChoosing.value = true
  }

  const assign = useAction(async (picker?: Picker) => {
    const { id: sortId, status } = order.value ?? {}
    const isAll = !sortId && selection.isAll && isUnfiltered()
    const params = { companyId, sysUserId, pickerId: picker?.id ?? '' }
    const { msg } = await (status
      ? requestReply('updatePickerIdInfo', { ...params, sortId })
      : isAll
        ? requestReply('updateAllSortPickerInfo', params)
        : requestReply('getSortingAddPickerInfo', { ...params, sortingIdList: sortId ? [sortId] : selection.ids }))
    showToast(msg)
    if (!sortId && selection.isAll) selection.isOn = false
    selection.clear()
    void list.search()
  })

  return reactive({
    selection,
    order,
    isChoosing,
    choose,
    assign,
    find: (keyWord: string) => requestList<Picker>('getAllPickerInfoList', { companyId, keyWord }),
  })
}
