/**
 * Loading of data for a screen: `useList` for paged lists, `useAsyncData` for a single record or a short list.
 *
 * After a write was refused or got no response, all data is reloaded, because a colleague may have changed it. What the
 * user is working on must survive that: records that are edited on the screen (`isEdited`) aren't reloaded, and
 * selections contain ids, because a reload replaces the objects.
 */
import { onScopeDispose, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { isAccessDenied, rowsOf, showError } from '@/service/api'
import { until } from '@/shell/popups'
import { onInvalidate } from '@/shell/screen'
import { type FilterKey, type Records, read, type StorageKey, take } from '@/store/storage'
import { useChangedRows } from './changedRows'
import { createRows } from './rows'
import { useStoredFilter } from './storedFilter'

export type LoadState = 'loading' | 'failed' | 'denied' | 'done'

/** Parameters for loading a page: search text, filter, the screen's own criteria, and the page number. */
export type ListQuery<Choice = object, K extends FilterKey = FilterKey> = Readonly<Choice> & {
  readonly keyWord: string
  /** Empty if the user has set no filter. */
  readonly filter: Partial<Records[K]>
  readonly pageNum: number
  readonly pageSize: number
}

/** A page is an array of rows, or a record with the rows in `list`. */
type RowOf<Page> = Page extends (infer Row)[] ? Row : Page extends { list?: (infer Row)[] | null } ? Row : never

interface ListOptions<Page, Choice, K extends FilterKey, C extends StorageKey> {
  /** Initial values of the criteria besides search text and filter, such as a tab or a period. */
  initial?: Choice
  keyWord?: string
  loadPage(query: ListQuery<Choice, K>): Promise<Page>
  /**
   * Wraps every load that starts at the first page, for example to wait for pending writes or to show an overlay. Such a
   * list is always reloaded as a whole.
   */
  aroundReload?(load: () => Promise<Page[]>): Promise<Page[] | undefined>
  /** Without a page size, the first page is the whole list. */
  pageSize?: number
  /** Identifies a row: a field name or a function. Default: `id`. */
  rowKey?: string | ((row: RowOf<Page>) => unknown)
  /** Storage key through which the filter screen and the list exchange the filter. */
  filterKey?: K
  /** The list starts again when another screen has set `refreshList`. Lists with a `filterKey` always do. */
  followsRefreshFlag?: true
  /** Storage key in which other screens save the key of a changed row. `loadRow` then reloads only this row. */
  changedRowKey?: C
  loadRow?(key: Records[C], query: ListQuery<Choice, K>): Promise<RowOf<Page> | null | undefined>
}

/** Loads can overtake each other: only the latest one counts, and none after the component is gone. */
function createLoads() {
  let latest = 0
  let requestedAt = 0
  onScopeDispose(() => latest++, true)
  return {
    /** Returns a function that returns false as soon as this load is outdated. */
    start() {
      const thisLoad = ++latest
      requestedAt = performance.now()
      return () => thisLoad === latest
    },
    cancel: () => void latest++,
    isOlderThan: (time: number) => requestedAt > 0 && requestedAt < time,
  }
}

/**
 * A list that loads page by page, drawn by <PagedList>.
 *
 * `criteria` is what the user has entered above the list. `search` copies it to `query`, and all pages are requested
 * with that: text that is still being typed doesn't affect later pages.
 */
export function useList<
  Page,
  Choice extends object = object,
  K extends FilterKey = FilterKey,
  C extends StorageKey = StorageKey,
>(options: ListOptions<Page, Choice, K, C>) {
  type Row = RowOf<Page>
  type Criteria = Choice & { keyWord: string; filter?: Records[K] }
  const { pageSize = Number.POSITIVE_INFINITY, filterKey, changedRowKey, loadRow } = options

  const initial = { ...options.initial, keyWord: options.keyWord ?? '', filter: filterKey && read(filterKey) }
  const criteria = shallowReactive(initial as Criteria)
  const query = shallowRef({ ...criteria })
  const toQuery = (pageNum: number): ListQuery<Choice, K> => {
    const { filter = {}, ...rest } = query.value
    return { ...rest, filter, pageNum, pageSize } as ListQuery<Choice, K>
  }

  const table = createRows<Row>(options.rowKey ?? 'id')
  const { rows, keyOf } = table
  const state = ref<LoadState | 'idle'>('idle')
  const firstPage = shallowReactive({
    data: undefined as Page | undefined,
    isStale: true,
    get state() {
      if (!this.isStale) return 'done'
      return state.value === 'idle' ? 'loading' : state.value
    },
    reload: loadMore,
  })
  const loads = createLoads()
  let pageCount = 0
  /** Some APIs ignore the page number and return the whole list every time. Then it is infinite. */
  let rowsPerPage = pageSize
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
      const loadPages = () => Promise.all(pageNums.map((pageNum) => options.loadPage(toQuery(pageNum))))
      const responses = await (from === 1 && options.aroundReload ? options.aroundReload(loadPages) : loadPages())
      if (!isLatest() || !responses) return
      const pages = responses.map((response) => rowsOf(response as Row[]))
      if (from === 1) {
        Object.assign(firstPage, { data: responses[0] ?? undefined, isStale: false })
        firstPageJson = JSON.stringify(pages[0])
      } else if (JSON.stringify(pages[0]) === firstPageJson) {
        rowsPerPage = Number.POSITIVE_INFINITY
        state.value = 'done'
        return
      }
      table.setFrom((from - 1) * rowsPerPage || 0, pages.flat())
      pageCount = to
      state.value = isLastPage(pages[pages.length - 1], responses[responses.length - 1]) ? 'done' : 'idle'
    } catch (error) {
      if (!isLatest()) return
      showError(error)
      if (isAccessDenied(error)) denyAccess()
      else state.value = 'failed'
    }
  }

  /** A page that isn't full is the last one, unless the response says that there are more rows. */
  function isLastPage(page: Row[], response: Page) {
    const { totalCount } = (response ?? {}) as { totalCount?: number | null }
    return !page.length || (page.length < rowsPerPage && rows.value.length >= Number(totalCount ?? 0))
  }

  function clear() {
    rows.value = []
    pageCount = 0
    firstPage.isStale = true
  }

  /** Applies changes to the criteria and starts again at the first page. */
  function search(changes: Partial<Criteria> = {}) {
    Object.assign(criteria, changes)
    query.value = { ...criteria }
    clear()
    return load(1)
  }

  /** Loads the next page, or retries the load that has failed. */
  async function loadMore() {
    if (state.value === 'failed') await (rows.value.length ? repeatLoad() : search())
    else if (state.value === 'idle') await load(pageCount + 1)
  }

  /**
   * Reloads up to three pages, including what is in sight. Later rows load again when the user scrolls to them. The
   * current rows and the scroll position stay until the response arrives.
   */
  function reload() {
    const pagesOf = (count: number) => Math.max(1, Math.ceil(count / rowsPerPage))
    const last = pagesOf(rows.value.length)
    if (options.aroundReload) return load(1, last)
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

  /** Replaces the row that has the same key. */
  function replaceRow(changed?: Row | null) {
    if (!changed) return
    table.replace(changed)
    if (state.value === 'loading') void repeatLoad() // the pending response may contain the old row
  }

  function removeRow(removed: Row) {
    table.remove(removed)
    if (!pageCount) return
    // If the service has deleted the row too, later rows have moved up: the last page has to be requested again.
    pageCount = Math.floor(rows.value.length / rowsPerPage)
    if (state.value === 'loading') void reload()
  }

  if (filterKey || options.followsRefreshFlag) useStoredFilter({ criteria, search }, filterKey, changedRowKey)
  if (changedRowKey) {
    useChangedRows(
      () => take(changedRowKey),
      async (key) => {
        await until(() => state.value !== 'loading') // the pending response may contain the old row
        replaceRow(await loadRow!(key, toQuery(1)))
      },
    )
  }

  return reactive({
    /** The input above the list. Only the search box writes to it; all other changes go through `search`. */
    criteria: criteria as { keyWord: string } & Readonly<Criteria>,
    /** The criteria with which the current rows were requested. */
    query: query as Readonly<typeof query>,
    rows,
    /** The response for the first page, for a <ReportCard>: it may contain totals. Kept until the next one arrives. */
    firstPage: firstPage as AsyncData<Page>,
    state,
    keyOf,
    search,
    reload,
    /** Reloads the first page, or searches if the search text has changed. */
    pullToRefresh: () => (criteria.keyWord === query.value.keyWord ? load(1) : search()),
    loadMore,
    replaceRow,
    removeRow,
    denyAccess,
    /** For <PagedList>: `count` returns the number of rows down to the last one in sight. */
    watchSight(count: () => number) {
      countInSight = count
    },
  })
}

export type PagedList<Row> = Pick<
  ReturnType<typeof useList<Row[]>>,
  'rows' | 'query' | 'state' | 'keyOf' | 'loadMore' | 'pullToRefresh' | 'watchSight'
>

export interface AsyncData<T = unknown> {
  data?: T
  state: LoadState
  /** `data` belongs to earlier criteria; the new response is pending or has failed. */
  isStale: boolean
  reload(): unknown
}

interface AsyncOptions {
  /** The user edits the data on this screen. */
  isEdited?: true
  /** Null means that there is no data, for example no sales in a period. Otherwise it counts as a failure. */
  mayBeEmpty?: true
}

/** Loads one record, or all rows of a short list, with a state for <ListState>. */
export function useAsyncData<T>(load: () => Promise<T>, { isEdited, mayBeEmpty }: AsyncOptions = {}) {
  const data = ref<T>()
  const state = ref<LoadState>('loading')
  const isStale = ref(false)
  const loads = createLoads()
  async function reload() {
    const isLatest = loads.start()
    state.value = 'loading'
    try {
      const response = await load()
      if (!isLatest()) return
      const isMissing = response == null && !mayBeEmpty
      state.value = isMissing ? 'failed' : 'done'
      if (isMissing) return
      data.value = response ?? undefined
      isStale.value = false
    } catch (error) {
      if (!isLatest()) return
      showError(error)
      state.value = isAccessDenied(error) ? 'denied' : 'failed'
      if (state.value === 'denied') data.value = undefined
    }
  }
  /** Loads data for other criteria. The old data stays, marked as stale, until the response arrives. */
  function search() {
    isStale.value = true
    return reload()
  }
  /** Shows a change that the service has accepted. A pending response may not contain it yet. */
  function update(changes: Partial<T>) {
    Object.assign(data.value as object, changes)
    if (state.value === 'loading') void reload()
  }
  onInvalidate((since) => !isEdited && data.value !== undefined && loads.isOlderThan(since) && reload())
  return reactive({ data, state, isStale, reload, search, update })
}
