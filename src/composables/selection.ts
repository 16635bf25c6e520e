import { computed, reactive, ref } from 'vue'
import { until } from '@/shell/popups'
import type { PagedList } from './lists'

/** Lets the user select several rows of a list. "Select all" skips the rows for which `canSelect` returns false. */
export function useSelection<Row extends { id: number }>(
  list: Pick<PagedList<Row>, 'rows' | 'state' | 'loadMore'>,
  canSelect: (row: Row) => boolean = () => true,
) {
  const isOn = ref(false)
  /** All rows are selected, including those that aren't loaded yet. */
  const isAll = ref(false)
  const selectedIds = ref<number[]>([])
  const isSelected = (row: Row) => (isAll.value ? canSelect(row) : selectedIds.value.includes(row.id))
  const ids = computed(() => list.rows.filter(isSelected).map(({ id }) => id))

  function clear() {
    isAll.value = false
    selectedIds.value = []
  }

  return reactive({
    isOn,
    isAll,
    ids,
    clear,
    /** Starts or ends the selection. */
    toggle() {
      isOn.value = !isOn.value
      clear()
    },
    toggleAll() {
      const selectAll = !isAll.value
      clear()
      isAll.value = selectAll
    },
    toggleOne(id: number) {
      const others = ids.value.filter((otherId) => otherId !== id)
      selectedIds.value = others.length < ids.value.length ? others : [...others, id]
      isAll.value = false
    },
    /** If all rows are selected, loads the remaining pages. Returns false if that fails. */
    async complete() {
      if (!isAll.value) return true
      await until(() => list.state !== 'loading')
      while (list.state === 'idle') await list.loadMore()
      return list.state === 'done'
    },
  })
}
