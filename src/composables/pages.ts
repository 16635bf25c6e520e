/** The pages of a list: loading them one after the other, and reloading them. */
import { ref, shallowReactive } from 'vue'
import { isAccessDenied, rowsOf, showError } from '@/service/api'
import { onInvalidate } from '@/shell/screen'
import { type AsyncData, createLoads, type LoadState } from './asyncData'
import { createRows } from './rows'

/** A page is an array of rows, or a record with the rows in `list`. */
export type RowOf<Page> = Page extends (infer Row)[] ? Row : Page extends { list?: (infer Row)[] | null } ? Row : never

export interface PageOptions<Page> {
  /** Without a page size, the first page is the whole list. */
  pageSize?: number
  /** Identifies a row: a field name or a function. Default: `id`. */
  rowKey?: string | ((row: RowOf<Page>) => unknown)
  /**
   * Wraps every load that starts at the first page, for example to wait for pending writes or to show an overlay. Such a
   * list is always reloaded as a whole.
   */
  aroundReload?(load: () => Promise<Page[]>): Promise<Page[] | undefined>
}

export function usePages<Page>(loadPage: (pageNum: number) => Promise<Page>, options: PageOptions<Page>) {
  type Row = RowOf<Page>
  const { aroundReload, rowKey = 'id' } = options
  /** Infinite if the API turns out to ignore the page number: then it returns the whole list every time. */
  let { pageSize = Number.POSITIVE_INFINITY } = options
  const table = createRows<Row>(rowKey)
  const { rows } = table
  const state = ref<LoadState | 'idle'>('idle')
  /** The response for the first page, for a <ReportCard>: it may contain totals. Kept until the next one arrives. */
  const firstPage: AsyncData<Page> = shallowReactive({
    data: undefined,
    isStale: true,
    get state() {
      if (!this.isStale) return 'done'
      return state.value === 'idle' ? 'loading' : state.value
    },
    reload: loadMore,
  })
  const loads = createLoads()
  let pageCount = 0
  let firstPageJson = ''
  let countInSight = () => rows.value.length
  let repeatLoad = () => load(1)

  /** Loads the pages `from` to `to`. They replace all rows from there on. */
  async function load(from: number, to = from) {
    const isLatest = loads.start()
    repeatLoad = () => load(from, to)
    state.value = 'loading'
    try {
      const pageNums = Array.from({ length: to - from + 1 }, (_, index) => from + index)
      const loadAll = () => Promise.all(pageNums.map(loadPage))
      const responses = await (from === 1 && aroundReload ? aroundReload(loadAll) : loadAll())
      if (isLatest() && responses) show(from, responses)
    } catch (error) {
      if (!isLatest()) return
      showError(error)
      if (isAccessDenied(error)) denyAccess()
      else state.value = 'failed'
    }
  }

  function show(from: number, responses: Page[]) {
    const pages = responses.map((response) => rowsOf(response as Row[]))
    const json = JSON.stringify(pages[0])
    if (from > 1 && json === firstPageJson) {
      pageSize = Number.POSITIVE_INFINITY
      state.value = 'done'
      return
    }
    if (from === 1) {
      firstPageJson = json
      Object.assign(firstPage, { data: responses[0] ?? undefined, isStale: false })
    }
    table.setFrom(from === 1 ? 0 : (from - 1) * pageSize, pages.flat())
    pageCount = from + pages.length - 1
    state.value = isLast(pages[pages.length - 1], responses[responses.length - 1]) ? 'done' : 'idle'
  }

  /** A page that isn't full is the last one, unless the response says that there are more rows. */
  function isLast(page: Row[], response: Page) {
    const { totalCount } = (response ?? {}) as { totalCount?: number | null }
    return !page.length || (page.length < pageSize && rows.value.length >= Number(totalCount ?? 0))
  }

  function clear() {
    rows.value = []
    pageCount = 0
    firstPage.isStale = true
  }

  /** Removes all rows and loads the first page. */
  function restart() {
    clear()
    return load(1)
  }

  /** Loads the next page, or retries the load that has failed. */
  async function loadMore() {
    if (state.value === 'failed') await repeatLoad()
    else if (state.value === 'idle') await load(pageCount + 1)
  }

  /**
   * Reloads up to three pages, including what is in sight. Later rows load again when the user scrolls to them. The
   * current rows and the scroll position stay until the response arrives.
   */
  function reload() {
    const pagesOf = (count: number) => Math.max(1, Math.ceil(count / pageSize))
    const last = pagesOf(rows.value.length)
    if (aroundReload) return load(1, last)
    const to = Math.min(last, Math.max(3, pagesOf(countInSight())))
    return load(Math.max(1, to - 2), to)
  }
  onInvalidate((since) => loads.isOlderThan(since) && reload())

  /** Hides all rows because the user has lost the right to see them. */
  function denyAccess() {
    loads.cancel()
    clear()
    firstPage.data = undefined
    state.value = 'denied'
  }

  return {
    rows,
    state,
    firstPage,
    keyOf: table.keyOf,
    restart,
    loadMore,
    reload,
    denyAccess,
    /** Reloads the first page and drops the others. The current rows stay until the response arrives. */
    refresh: () => load(1),
    /** Replaces the row that has the same key. */
    replaceRow(changed?: Row | null) {
      if (!changed) return
      table.replace(changed)
      if (state.value === 'loading') repeatLoad() // the pending response may contain the old row
    },
    removeRow(removed: Row) {
      table.remove(removed)
      if (!pageCount) return
      // If the service has deleted the row too, later rows have moved up: the last page has to be requested again.
      pageCount = Math.floor(rows.value.length / pageSize)
      if (state.value === 'loading') reload()
    },
    /** For <PagedList>: `count` returns the number of rows down to the last one in sight. */
    watchSight(count: () => number) {
      countInSight = count
    },
  }
}
