import { computed, reactive, ref } from 'vue'
import type { PagedList } from './lists'

/**
 * Lets the user select several loaded rows of a list. "Select all" also selects rows that load later, but none for which
 * `canSelect` returns false.
 */
export function useSelection<Row extends { id: number }>(
  list: Pick<PagedList<Row>, 'rows' | 'keepRowsWhile'>,
  canSelect: (row: Row) => boolean = () => true,
) {
  const isOn = ref(false)
  const isAll = ref(false)
  const selectedIds = ref<number[]>([])
  const isSelected = (row: Row) => (isAll.value ? canSelect(row) : selectedIds.value.includes(row.id))
  const ids = computed(() => list.rows.filter(isSelected).map(({ id }) => id))
  list.keepRowsWhile(() => ids.value.length > 0)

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
  })
}
