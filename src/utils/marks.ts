import { computed, reactive, ref } from 'vue'
import { until } from '@/shell/popups'
import type { PagedList } from './lists'

/** The rows of a list that the user marks, to do something with all of them. Some may have to be left out. */
export function useMarks<Row extends { id: number }>(
  list: Pick<PagedList<Row>, 'rows' | 'state' | 'next'>,
  mayMark: (row: Row) => boolean = () => true,
) {
  const isOn = ref(false)
  /** Rows that are still to come count, too. */
  const isAll = ref(false)
  const marks = ref<number[]>([])
  const isMarked = (row: Row) => (isAll.value ? mayMark(row) : marks.value.includes(row.id))
  const ids = computed(() => list.rows.filter(isMarked).map(({ id }) => id))

  function clear() {
    isAll.value = false
    marks.value = []
  }

  return reactive({
    isOn,
    isAll,
    ids,
    clear,
    /** Begins or ends the marking. */
    toggle() {
      isOn.value = !isOn.value
      clear()
    },
    toggleAll() {
      const markAll = !isAll.value
      clear()
      isAll.value = markAll
    },
    toggleOne(id: number) {
      const others = ids.value.filter((one) => one !== id)
      marks.value = others.length < ids.value.length ? others : [...others, id]
      isAll.value = false
    },
    /** Whoever marks all means also what he hasn't scrolled to. False: it can't be had. */
    async complete() {
      if (!isAll.value) return true
      await until(() => list.state !== 'loading')
      while (list.state === 'idle') await list.next()
      return list.state === 'done'
    },
  })
}
