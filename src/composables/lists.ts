/** Loading of data for a screen: `useList` for paged lists, `useAsyncData` for a single record or a short list. */
import { isReactive, onScopeDispose, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { isAccessDenied, rowsOf, showError } from '@/service/api'
import { onInvalidate, onShow } from '@/shell/screen'
import { type FilterKey, type Records, read, remove, type StorageKey, take, write } from '@/store/storage'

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
  /** Wraps every load that starts at the first page, for example to wait for pending writes or to show an overlay. */
  aroundReload?(load: () => Promise<Page[]>): Promise<Page[] | undefined>
  /** Without a page size, the first page is the whole list. */
  pageSize?: number
  /** Identifies a row: a field name or a function. Default: `id`. */
  rowKey?: string | ((row: RowOf<Page>) => unknown)
  /** Storage key through which the filter screen and the list exchange the filter. */
  filterKey?: K
  /** Whether the list starts again when another screen has set `refreshList`. Default: true for lists with a filter. */
  followsRefreshFlag?: boolean
  /** Storage key in which other screens save the key of a changed row. `loadRow` then reloads only this row. */
  changedRowKey?: C
  loadRow?(key: Records[C], query: ListQuery<Choice, K>): Promise<RowOf<Page> | null | undefined>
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
  const { pageSize = Number.POSITIVE_INFINITY, rowKey = 'id', filterKey, changedRowKey } = options
  const { followsRefreshFlag = !!filterKey } = options
  const keyOf = typeof rowKey === 'function' ? rowKey : (row: Row) => (row as Record<string, unknown>)[rowKey]
  /** Rows without a key, such as the sums of a report, are only equal to themselves. */
  const identityOf = (row: Row) => keyOf(row) ?? row

  type Criteria = Choice & { keyWord: string; filter?: Records[K] }
  const initial = { ...options.initial, keyWord: options.keyWord ?? '', filter: filterKey && read(filterKey) }
  const criteria = shallowReactive(initial as Criteria)
  const query = shallowRef({ ...criteria })
  const toQuery = (pageNum: number): ListQuery<Choice, K> => {
    const { filter = {}, ...rest } = query.value
    return { ...rest, filter, pageNum, pageSize } as ListQuery<Choice, K>
  }

  const rows = shallowRef<Row[]>([])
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
  let latestLoad = 0 // responses of earlier loads are ignored
  onScopeDispose(() => latestLoad++, true)
  let pageCount = 0
  let requestedAt = 0
  let firstPageJson = ''
  let repeatLoad = () => load(1, 1, true)
  const removedRows = new Set<unknown>()

  function clear() {
    rows.value = []
    pageCount = 0
  }

  /** Rows that were added or deleted at the service shift others to the next page, which then contains them again. */
  function withoutDuplicates(all: Row[]) {
    const seen = new Set(removedRows)
    return all.filter((row) => {
      const identity = identityOf(row)
      return !seen.has(identity) && seen.add(identity)
    })
  }

  /** Updates reactive rows in place: the user may be typing in one, or a dialog may show it. */
  function reuseRows(loaded: Row[]) {
    const current = new Map(rows.value.map((row) => [identityOf(row), row]))
    return loaded.map((row) => {
      const shown = current.get(identityOf(row))
      return isReactive(shown) ? Object.assign(shown as object, row) : row
    })
  }

  /** Loads the pages `from` to `to`. They replace the current rows or are added to them. */
  async function load(from: number, to: number, replaces: boolean) {
    const thisLoad = ++latestLoad
    requestedAt = performance.now()
    repeatLoad = () => load(from, to, replaces)
    state.value = 'loading'
    try {
      const pageNums = Array.from({ length: to - from + 1 }, (_, index) => from + index)
      const loadPages = () => Promise.all(pageNums.map((pageNum) => options.loadPage(toQuery(pageNum))))
      const responses = await (replaces && options.aroundReload ? options.aroundReload(loadPages) : loadPages())
      if (thisLoad !== latestLoad || !responses) return
      const pages = responses.map((response) => rowsOf(response as Row[]))
      const lastPage = pages[pages.length - 1]
      if (from === 1) {
        firstPage.data = responses[0] ?? undefined
        firstPage.isStale = false
        firstPageJson = JSON.stringify(pages[0])
      }
      // Some APIs ignore the page number and return the whole list every time.
      const isUnpaged = to > 1 && JSON.stringify(lastPage) === firstPageJson
      if (isUnpaged) pages.pop()
      if (replaces) removedRows.clear()
      rows.value = withoutDuplicates(replaces ? reuseRows(pages.flat()) : [...rows.value, ...pages.flat()])
      pageCount = isUnpaged ? 1 : to
      state.value = isUnpaged || lastPage.length < pageSize ? 'done' : 'idle'
    } catch (error) {
      if (thisLoad !== latestLoad) return
      showError(error)
      if (isAccessDenied(error)) denyAccess()
      else state.value = 'failed'
    }
  }

  /** Applies changes to the criteria and starts again at the first page. */
  function search(changes: Partial<Criteria> = {}) {
    Object.assign(criteria, changes)
    query.value = { ...criteria }
    clear()
    firstPage.isStale = true
    return load(1, 1, true)
  }

  /** Loads the next page, or retries the load that has failed. */
  async function loadMore() {
    if (state.value === 'failed') await (pageCount ? repeatLoad() : search())
    else if (state.value === 'idle') await load(pageCount + 1, pageCount + 1, false)
  }

  /** Reloads all pages that are shown. The current rows and the scroll position stay until the response arrives. */
  const reload = () => load(1, Math.max(pageCount, Math.ceil(rows.value.length / pageSize), 1), true)

  /** Hides all rows because the user has lost the right to see them. */
  function denyAccess() {
    latestLoad++
    clear()
    firstPage.data = undefined
    firstPage.isStale = true
    state.value = 'denied'
  }

  /** Replaces the row that has the same key. */
  function replaceRow(changed?: Row | null) {
    if (!changed) return
    rows.value = rows.value.map((row) => (identityOf(row) === identityOf(changed) ? changed : row))
    if (state.value === 'loading') void repeatLoad() // the pending response may contain the old row
  }

  const changedRows = new Set<Records[C]>()
  async function reloadChangedRows(key?: Records[C]) {
    if (key) changedRows.add(key)
    if (changedRows.size && state.value === 'loading') await repeatLoad() // the pending response may contain old rows
    for (const changed of changedRows) {
      try {
        replaceRow(await options.loadRow!(changed, toQuery(1)))
        changedRows.delete(changed)
      } catch {} // retried when the list is shown again
    }
  }

  if (followsRefreshFlag) write('refreshList', false)
  if (followsRefreshFlag || changedRowKey) {
    onShow(async () => {
      const key = changedRowKey && take(changedRowKey)
      const filter = filterKey && read(filterKey)
      // After a change to a single row, keep the scroll position. The flag stays set for the next time.
      const isDeferred = key && JSON.stringify(filter) === JSON.stringify(criteria.filter)
      if (followsRefreshFlag && !isDeferred && read('refreshList')) {
        write('refreshList', false)
        await search(filterKey && ({ filter } as Partial<Criteria>))
      } else if (filterKey) {
        // Another list with the same storage key may have overwritten the filter.
        if (criteria.filter) write(filterKey, criteria.filter)
        else remove(filterKey)
      }
      void reloadChangedRows(key)
    })
  }
  onInvalidate((since) => requestedAt && requestedAt < since && reload())

  return reactive({
    /** The input above the list. Only the search box writes to it; all other changes go through `search`. */
    criteria: criteria as { keyWord: string } & Readonly<Criteria>,
    /** The criteria with which the current rows were requested. */
    query: query as Readonly<typeof query>,
    rows,
    /** The response for the first page, for a <ReportCard>: it may contain totals. Kept until the next one arrives. */
    firstPage: firstPage as AsyncData<Page>,
    state,
    keyOf: (row: Row) => keyOf(row),
    search,
    reload,
    /** Reloads the first page, or searches if the search text has changed. */
    pullToRefresh: () => (criteria.keyWord === query.value.keyWord ? load(1, 1, true) : search()),
    loadMore,
    replaceRow,
    denyAccess,
    removeRow(removed: Row) {
      removedRows.add(identityOf(removed))
      rows.value = rows.value.filter((row) => row !== removed)
      if (!pageCount) return
      // If the service has deleted the row too, later rows have moved up: the last page has to be requested again.
      pageCount = Math.floor(rows.value.length / pageSize)
      if (state.value === 'loading') void reload()
    },
  })
}

export type PagedList<Row> = Pick<
  ReturnType<typeof useList<Row[]>>,
  'rows' | 'state' | 'keyOf' | 'loadMore' | 'pullToRefresh'
>

export interface AsyncData<T = unknown> {
  data?: T
  state: LoadState
  /** `data` belongs to earlier criteria; the new response is pending or has failed. */
  isStale: boolean
  reload(): unknown
}

/** Loads one record, or all rows of a short list, with a state for <ListState>. Null counts as a failure. */
export function useAsyncData<T>(load: () => Promise<T>) {
  const data = ref<T>()
  const state = ref<LoadState>('loading')
  const isStale = ref(false)
  let latestLoad = 0 // responses of earlier loads are ignored
  onScopeDispose(() => latestLoad++, true)
  let requestedAt = 0
  async function reload() {
    const thisLoad = ++latestLoad
    requestedAt = performance.now()
    state.value = 'loading'
    try {
      const response = await load()
      if (thisLoad !== latestLoad) return
      state.value = response == null ? 'failed' : 'done'
      if (response == null) return
      data.value = response
      isStale.value = false
    } catch (error) {
      if (thisLoad !== latestLoad) return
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
  onInvalidate((since, form) => requestedAt < since && data.value && data.value !== form && reload())
  return reactive({ data, state, isStale, reload, search })
}
