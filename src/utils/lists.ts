import { reactive, ref, shallowRef } from 'vue'
import { Denied, Refusal, rowsOf, tell } from './ask'

export type LoadState = 'loading' | 'failed' | 'denied' | 'done'

const isDenied = (error: unknown) => error instanceof Denied || (error instanceof Refusal && error.status === 100)

/** A page of rows with the number of all, where the service tells it. */
interface Page<Row> {
  list: Row[]
  totalCount?: number
}

/**
 * A list that loads page by page. The screen owns it, <PagedList> draws it. `by` tells rows apart: a field, or what a function
 * makes of a row.
 */
export function usePagedList<Row>(
  load: (page: number) => Promise<Row[] | Page<Row> | undefined>,
  pageSize: number,
  by: string | ((row: Row) => unknown) = 'id',
) {
  const keyOf = typeof by === 'function' ? by : (row: Row) => (row as Record<string, unknown>)[by]
  const rows = shallowRef<Row[]>([])
  const state = ref<LoadState | 'idle'>('idle')
  let page = 0
  let run = 0 // a reload starts a new run; replies of older runs are dropped

  /** Rows that came or went at the service have moved others from page to page. */
  function unseen(got: Row[]) {
    const seen = new Set(rows.value.map(keyOf))
    return got.filter((row) => keyOf(row) === undefined || !seen.has(keyOf(row)))
  }

  async function get(wanted: number, mine: number) {
    state.value = 'loading'
    try {
      const answer = await load(wanted)
      if (mine !== run) return
      const got = rowsOf(answer)
      const totalCount = Array.isArray(answer) ? undefined : answer?.totalCount
      rows.value = wanted === 1 ? got : rows.value.concat(unseen(got))
      page = wanted
      const isLast = totalCount == null ? got.length < pageSize : wanted * pageSize >= totalCount
      state.value = isLast ? 'done' : 'idle'
    } catch (error) {
      if (mine !== run) return
      tell(error)
      state.value = isDenied(error) ? 'denied' : 'failed'
    }
  }

  return reactive({
    rows,
    state,
    keyOf(row: Row) {
      return keyOf(row)
    },
    /** Starts again from the first page, with the rows of the last load still there when `keep` is true. */
    reload(keep = false) {
      if (!keep) rows.value = []
      page = 0
      return get(1, ++run)
    },
    /** The next page, or once more the one that failed. */
    async next() {
      if (state.value === 'idle' || state.value === 'failed') await get(page + 1, run)
    },
    /** Puts a changed row in the place of the one that it was. */
    update(row?: Row) {
      if (row) rows.value = rows.value.map((one) => (keyOf(one) === keyOf(row) ? row : one))
    },
    /** The user has lost the right to see the rows. */
    deny() {
      run++
      rows.value = []
      state.value = 'denied'
    },
    /** Takes away a row that has left the service's list: the rows behind it have moved up, onto pages that were read. */
    drop(old: Row) {
      rows.value = rows.value.filter((one) => one !== old)
      if (!page) return
      page = Math.floor(rows.value.length / pageSize)
      if (state.value === 'loading') void get(page + 1, ++run)
    },
  })
}

export type PagedList<Row> = ReturnType<typeof usePagedList<Row>>

/** One record, or all the rows of a short list, with the state of its loading for <ListState>. A missing record is a failure. */
export function useLoaded<T>(load: () => Promise<T>) {
  const data = ref<T>()
  const state = ref<LoadState>('loading')
  let run = 0
  async function reload() {
    const mine = ++run
    state.value = 'loading'
    try {
      const got = await load()
      if (mine !== run) return
      if (got != null) data.value = got
      state.value = got == null ? 'failed' : 'done'
    } catch (error) {
      if (mine !== run) return
      tell(error)
      state.value = isDenied(error) ? 'denied' : 'failed'
    }
  }
  return reactive({ data, state, reload })
}
