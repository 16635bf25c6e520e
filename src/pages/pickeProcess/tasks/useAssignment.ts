import { showToast } from 'vant'
import { reactive, shallowRef } from 'vue'
import { until } from '@/shell/popups'
import type { SortOrder } from '@/store/sortOrder'
import { userInfo } from '@/store/user'
import { askList, askReply, useAction } from '@/utils/ask'
import type { PagedList } from '@/utils/lists'

export interface Picker {
  id: number
  name: string
}

/** A manager says who picks an order, some that he ticks, or all. `isWhole`: the list shows all that there are. */
export function useAssignment(list: PagedList<SortOrder> & { find(): unknown }, isWhole: () => boolean) {
  const { companyId, id: sysUserId } = userInfo()

  /** While all are ticked, those that load later are, too. Whoever has a picker keeps him. */
  const batch = reactive({ isOn: false, isAll: false, ids: new Set<number>() })
  const isTicked = ({ id, pickerId }: SortOrder) => (batch.isAll ? !pickerId : batch.ids.has(id))
  const ticked = () => list.rows.filter(isTicked).map(({ id }) => id)
  const tickAll = (isAll: boolean) => Object.assign(batch, { isAll, ids: new Set() })
  function tick({ id, pickerId }: SortOrder) {
    if (pickerId) return
    const ids = new Set(ticked())
    if (ids.delete(id)) batch.isAll = false
    else ids.add(id)
    batch.ids = ids
  }

  /** The order that gets a picker. Without one it is what is ticked. */
  const order = shallowRef<SortOrder>()
  const isChoosing = shallowRef(false)
  function choose(one?: SortOrder) {
    order.value = one
    isChoosing.value = true
  }

  /** Whoever ticks all means also what he hasn't scrolled to. */
  async function loadAll() {
    await until(() => list.state !== 'loading')
    while (list.state === 'idle') await list.next()
    return list.state === 'done'
  }

  const assign = useAction(async (picker?: Picker) => {
    const { id: sortId, status } = order.value ?? {}
    const isAll = !sortId && batch.isAll
    if (isAll && !isWhole() && !(await loadAll())) return
    const who = { companyId, sysUserId, pickerId: picker?.id ?? '' }
    const { msg } = await (status
      ? askReply('updatePickerIdInfo', { ...who, sortId })
      : isAll && isWhole()
        ? askReply('updateAllSortPickerInfo', who)
        : askReply('getSortingAddPickerInfo', { ...who, sortingIdList: sortId ? [sortId] : ticked() }))
    showToast(msg)
    if (isAll) batch.isOn = false
    tickAll(false)
    void list.find()
  })

  return reactive({
    batch,
    isTicked,
    tick,
    tickAll,
    order,
    isChoosing,
    choose,
    assign,
    find: (keyWord: string) => askList<Picker>('getAllPickerInfoList', { companyId, keyWord }),
  })
}
