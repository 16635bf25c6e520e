import { computed, reactive, ref } from 'vue'

/** The rows of a list that the user marks, to do something with all of them. */
export function useMarks(list: { readonly rows: { id: number }[] }) {
  const isOn = ref(false)
  /** Rows that are still to come count, too. */
  const isAll = ref(false)
  const marks = ref<number[]>([])
  const ids = computed(() => list.rows.map(({ id }) => id).filter((id) => isAll.value || marks.value.includes(id)))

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
  })
}
