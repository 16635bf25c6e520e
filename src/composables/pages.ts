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
  /** Wraps every load that starts at the first row, for example to wait for pending writes or to show an overlay. */
  aroundReload?(load: () => Promise<Page[]>): Promise<Page[] | undefined>
}

export function usePages<Page>(
  loadPage: (pageNum: number, pageSize: number) => Promise<Page>,
  options: PageOptions<Page>,
) {
  type Row = RowOf<Page>
  const { pageSize = Number.POSITIVE_INFINITY, aroundReload, rowKey = 'id' } = options
  const table = createRows<Row>(rowKey)
  const { rows } = table
  const rowsIn = (page: Page) => rowsOf(page as Row[])
  const state = ref<LoadState | 'idle'>('idle')
  /** The response for the first rows, for a <ReportCard>: it may contain totals. Kept until the next one arrives. */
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
  /**
   * The number of rows, from the top of the service's list, that needn't be requested again. A row that was changed or
   * deleted may have left that list: then the later ones have moved up.
   */
  let loadedCount = 0
  /** Whether rows are selected, or the user is typing in one. */
  let isInUse = () => false
  let repeatLoad = () => loadTop()

  async function load(request: () => Promise<Page[] | undefined>, show: (pages: Page[]) => unknown) {
    const isLatest = loads.start()
    state.value = 'loading'
    try {
      const pages = await request()
      if (!isLatest()) return
      loads.finish()
      if (pages) await show(pages)
    } catch (error) {
      if (!isLatest()) return
      loads.finish(error)
      showError(error)
      if (isAccessDenied(error)) denyAccess()
      else state.value = 'failed'
    }
  }

  /** Replaces all rows by the first `count`. One response contains them all, so none can be missing or appear twice. */
  function loadTop(count = pageSize): Promise<void> {
    repeatLoad = () => loadTop(count)
    /** An API may limit the page size, or ignore it: then the other pages follow. */
    async function request(pages: Page[] = [], loaded = 0): Promise<Page[]> {
      const page = await (loaded ? loadPage(loaded / pageSize + 1, pageSize) : loadPage(1, count))
      const { length } = rowsIn(page)
      const isLimited = length > 0 && length % pageSize === 0 && loaded + length < count
      return isLimited ? request([...pages, page], loaded + length) : [...pages, page]
    }
    return load(
      () => (aroundReload ? aroundReload(() => request()) : request()),
      (pages) => {
        if (isInUse() && count < countToReload()) return reload() // the rows came into use in the meantime
        Object.assign(firstPage, { data: pages[0] ?? undefined, isStale: false })
        const loaded = pages.flatMap(rowsIn)
        const shown = isInUse() ? loaded.slice(0, countKnown(loaded)) : loaded
        const isCut = shown.length < loaded.length
        table.setAll(shown)
        loadedCount = shown.length
        state.value = !isCut && isLast(loaded, count, pages[0]) ? 'done' : 'idle'
      },
    )
  }

  /** Loads the next page. `previousJson`: the page before it, if that contained only known rows. */
  function loadNext(previousJson?: string): Promise<void> {
    if (!rows.value.length) return reload()
    repeatLoad = () => loadNext()
    const pageNum = Math.floor(loadedCount / pageSize) + 1
    return load(
      async () => [await loadPage(pageNum, pageSize)],
      ([page]) => {
        const loaded = rowsIn(page)
        const hasNew = table.add(loaded)
        loadedCount = pageNum * pageSize
        state.value = isLast(loaded, pageSize, page) ? 'done' : 'idle'
        if (hasNew || state.value === 'done') return
        // New rows have moved known ones to this page, or the API ignores the page number and always returns the same.
        const json = JSON.stringify(loaded.map((row) => table.keyOf(row) ?? row))
        if (json === previousJson) state.value = 'done'
        else return loadNext(json)
      },
    )
  }

  /** A response with fewer rows than requested is the last one, unless it says that there are more. */
  function isLast(loaded: Row[], requestedCount: number, response: Page) {
    const { totalCount } = (response ?? {}) as { totalCount?: number | null }
    const isComplete = rows.value.length >= Number(totalCount ?? 0) || requestedCount === Number.POSITIVE_INFINITY
    return !loaded.length || (loaded.length !== requestedCount && isComplete)
  }

  /** The number of rows down to the last known one. A reload must not add others to a selection of all rows. */
  const countKnown = (loaded: Row[]) =>
    Math.max(loaded.map((row) => table.positionOf(row) >= 0).lastIndexOf(true) + 1, pageSize)

  /** All loaded rows. While they are in use, one more page: new rows may have moved the last ones there. */
  const countToReload = () => Math.max(1, Math.ceil(rows.value.length / pageSize) + Number(isInUse())) * pageSize

  /** Reloads all loaded rows. The current ones and the scroll position stay until the response arrives. */
  const reload = () => loadTop(countToReload())
  onInvalidate((since, uncertainSince = 0) => {
    if (!loads.isOlderThan(since)) return
    if (loads.isOlderThan(uncertainSince)) loads.expire() // the user may tap an outdated row before the response arrives
    return reload()
  })

  /** Loads more rows, or retries the load that has failed. */
  async function loadMore() {
    if (state.value === 'failed') await repeatLoad()
    else if (state.value === 'idle') await loadNext()
  }

  function clear() {
    rows.value = []
    firstPage.isStale = true
  }

  /** Removes all rows and loads the first page. */
  function restart() {
    clear()
    return loadTop()
  }

  /** Hides all rows because the user has lost the right to see them. */
  function denyAccess() {
    loads.cancel()
    clear()
    firstPage.data = undefined
    state.value = 'denied'
  }

  /** Call after a row was changed or deleted. */
  function noteChange(isLoaded = true) {
    if (isLoaded && loadedCount) loadedCount--
    if (state.value === 'loading') void repeatLoad() // the pending response may contain the old row
  }

  /** Replaces the row that has the same key. */
  function replaceRow(changed?: Row | null) {
    if (!changed) return
    table.replace(changed)
    noteChange(table.positionOf(changed) >= 0)
  }

  /** Reloads a single row. If the row changes in the meantime, the response is outdated: then it loads again. */
  async function reloadRow(loadRow: () => Promise<Row | null | undefined>): Promise<void> {
    const previousRows = rows.value
    const changed = await loadRow()
    if (!changed) return noteChange()
    const [previous, current] = [previousRows, rows.value].map((all) => all[table.positionOf(changed, all)])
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
    /** Reloads the first page and drops the others, unless rows are in use. The current rows stay until the response arrives. */
    refresh: () => (isInUse() ? reload() : loadTop()),
    replaceRow,
    reloadRow,
    removeRow(removed: Row) {
      table.remove(removed)
      noteChange()
    },
    /** While `condition` is true, a reload keeps all loaded rows: some are selected, or the user is typing in one. */
    keepRowsWhile(condition: () => boolean) {
      isInUse = condition
    },
  }
}
