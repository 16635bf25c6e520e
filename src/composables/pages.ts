/** The pages of a list: loading them one after the other, and reloading them. */
import { ref, shallowReactive } from 'vue'
import { isAccessDenied, rowsOf, showError } from '@/service/api'
import { onInvalidate } from '@/shell/screen'
import { type AsyncData, createLoads, type LoadState } from './asyncData'
import { createRows } from './rows'

/** The numbers of the first `count` pages. */
const firstPages = (count: number) => Array.from({ length: count }, (_, index) => index + 1)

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
  /** A changed row may no longer match the filter. Then later rows move up: the last page has to be requested again. */
  let hasChanged = false
  /** The rows of the last loaded page. Only their keys, if they have some. */
  let lastPageJson = ''
  let countInSight = () => rows.value.length
  let hasSelection = () => false
  let repeatLoad = () => load(1)

  /** Loads consecutive pages. They replace all rows from there on. Page 1 can be added in front of them for its totals. */
  async function load(...pageNums: number[]) {
    const isLatest = loads.start()
    repeatLoad = () => load(...pageNums)
    state.value = 'loading'
    try {
      const loadAll = () => Promise.all(pageNums.map(loadPage))
      const responses = await (pageNums[0] === 1 && aroundReload ? aroundReload(loadAll) : loadAll())
      if (!isLatest()) return
      loads.finish()
      if (!responses) return
      // Rows were selected in the meantime: those on later pages have to stay, or may have moved there.
      const isTooShort = pageNums[0] === 1 && pageNums.length <= loadedPages() && hasSelection()
      await (isTooShort ? reloadAll() : show(pageNums, responses))
    } catch (error) {
      if (!isLatest()) return
      loads.finish(error)
      showError(error)
      if (isAccessDenied(error)) denyAccess()
      else state.value = 'failed'
    }
  }

  function show(pageNums: number[], responses: Page[]) {
    const pages = responses.map((response) => rowsOf(response as Row[]))
    const json = JSON.stringify(pages[pages.length - 1].map((row) => table.keyOf(row) ?? row))
    if (pageNums[0] > 1 && pages[0].length && json === lastPageJson) {
      // New rows may have moved the last page down. An API that ignores the page number repeats it once more.
      if (pageNums[0] === pageCount + 1) return load(pageNums[0] + 1)
      pageSize = Number.POSITIVE_INFINITY
      state.value = 'done'
      return
    }
    if (pageNums[0] === 1) Object.assign(firstPage, { data: responses[0] ?? undefined, isStale: false })
    if (pageNums[1] > 2) {
      pages.shift() // only loaded for its totals
      if (table.positionOf(pages[0]) < 0) return reloadAll() // too many rows have moved
    }
    hasChanged = false
    const lastNum = pageNums[pageNums.length - 1]
    const pagesAbove = lastNum - pages.length
    const loaded = pages.flat()
    const count = pageNums[0] === 1 && hasSelection() ? countKnown(loaded) : loaded.length
    table.setFrom(pagesAbove ? pagesAbove * pageSize : 0, loaded.slice(0, count))
    const isCut = count < loaded.length
    pageCount = isCut ? Math.floor(count / pageSize) : lastNum
    lastPageJson = isCut ? '' : json // the rest of the rows loads again
    state.value = !isCut && isLast(pages[pages.length - 1], responses[responses.length - 1]) ? 'done' : 'idle'
  }

  /** The number of rows down to the last known one. A reload must not add others to a selection of all rows. */
  const countKnown = (loaded: Row[]) =>
    Math.max(loaded.map((row) => table.positionOf([row]) >= 0).lastIndexOf(true) + 1, pageSize)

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

  const loadedPages = () => Math.max(1, Math.ceil(rows.value.length / pageSize))

  /** Reloads all loaded pages. The current rows and the scroll position stay until the response arrives. */
  const reloadAll = () => load(...firstPages(loadedPages() + Number(hasSelection()))) // new rows move others down a page

  /**
   * Reloads up to three pages: the first one and those in sight. Later rows load again when the user scrolls to them. All
   * pages are reloaded while rows are selected, because none may get lost, and after a failure. The same applies to rows
   * without a key, because they can't be found again if others have moved.
   */
  function reload() {
    const hasKeys = !rows.value.length || table.keyOf(rows.value[0]) != null
    if (aroundReload || hasSelection() || state.value === 'failed' || !hasKeys) return reloadAll()
    const pagesInSight = Math.max(3, Math.ceil(countInSight() / pageSize))
    const [first, ...others] = firstPages(Math.min(loadedPages(), pagesInSight))
    return load(first, ...others.slice(-2))
  }
  onInvalidate((since, uncertainSince = 0) => {
    if (!loads.isOlderThan(since)) return
    if (!loads.isOlderThan(uncertainSince)) return reload()
    loads.expire() // the user may tap an outdated row before the response arrives
    return reloadAll()
  })

  /** Hides all rows because the user has lost the right to see them. */
  function denyAccess() {
    loads.cancel()
    clear()
    firstPage.data = undefined
    state.value = 'denied'
  }

  function noteChange() {
    if (hasChanged || !pageCount || state.value === 'loading') return
    hasChanged = true
    pageCount--
    repeatLoad = reloadAll
  }

  /** Replaces the row that has the same key. */
  function replaceRow(changed?: Row | null) {
    if (!changed) return
    if (table.positionOf([changed]) >= 0) noteChange()
    table.replace(changed)
    if (state.value === 'loading') repeatLoad() // the pending response may contain the old row
  }

  /** Reloads a single row. If the row changes in the meantime, the response is outdated: then it loads again. */
  async function reloadRow(loadRow: () => Promise<Row | null | undefined>): Promise<void> {
    const previousRows = rows.value
    const changed = await loadRow()
    if (!changed) return noteChange()
    const [previous, current] = [previousRows, rows.value].map((all) => all[table.positionOf([changed], all)])
    if (current === previous) replaceRow(changed)
    else if (current) await reloadRow(loadRow)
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
    /** Reloads the first page and drops the others, unless rows are selected. The current rows stay until the response arrives. */
    refresh: () => (hasSelection() ? reloadAll() : load(1)),
    replaceRow,
    reloadRow,
    removeRow(removed: Row) {
      table.remove(removed)
      // If the service has deleted the row too, later rows have moved up: the last page has to be requested again.
      pageCount = Math.floor(rows.value.length / pageSize)
      repeatLoad = reloadAll // a retry after a failure must not skip them either
      if (state.value === 'loading') reload()
    },
    /** For <PagedList>: `count` returns the number of rows down to the last one in sight. */
    watchSight(count: () => number) {
      countInSight = count
    },
    /** For lists with checkboxes: `hasSelected` returns true while rows are selected. */
    watchSelection(hasSelected: () => boolean) {
      hasSelection = hasSelected
    },
  }
}
