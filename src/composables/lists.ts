/**
 * Loading of data for a screen: `useList` for paged lists, `useAsyncData` for a single record or a short list.
 *
 * After a write was refused or got no response, the data is reloaded, because a colleague may have changed it. What the
 * user is working on must survive that: records that are edited on the screen (`isEdited`) aren't reloaded, and
 * selections contain ids, because a reload replaces the objects.
 */
import { reactive, shallowReactive, shallowRef } from 'vue'
import { until } from '@/shell/popups'
import { type FilterKey, type Records, read, type StorageKey, take } from '@/store/storage'
import { useChangedRows } from './changedRows'
import { type PageOptions, type RowOf, usePages } from './pages'
import { useStoredFilter } from './storedFilter'

/** Parameters for loading a page: search text, filter, the screen's own criteria, and the page number. */
export type ListQuery<Criteria = object, K extends FilterKey = FilterKey> = Readonly<Criteria> & {
  readonly keyWord: string
  /** Empty if the user has set no filter. */
  readonly filter: Partial<Records[K]>
  readonly pageNum: number
  /** Larger while the list reloads: then one request loads all its rows. */
  readonly pageSize: number
}

interface ListOptions<Page, Criteria, K extends FilterKey, C extends StorageKey> extends PageOptions<Page> {
  /** Initial values of the criteria besides search text and filter, such as a tab or a period. */
  initial?: Criteria
  keyWord?: string
  loadPage(query: ListQuery<Criteria, K>): Promise<Page>
  /** Storage key through which the filter screen and the list exchange the filter. */
  filterKey?: K
  /** The list starts again when another screen has set `refreshList`. Lists with a `filterKey` always do. */
  followsRefreshFlag?: true
  /** Storage key in which other screens save the key of a changed row. `loadRow` then reloads only this row. */
  changedRowKey?: C
  loadRow?(key: Records[C], query: ListQuery<Criteria, K>): Promise<RowOf<Page> | null | undefined>
}

/**
 * A list that loads page by page, drawn by <PagedList>.
 *
 * `criteria` is what the user has entered above the list. `search` copies it to `query`, and all pages are requested
 * with that: text that is still being typed doesn't affect later pages.
 */
export function useList<
  Page,
  Criteria extends object = object,
  K extends FilterKey = FilterKey,
  C extends StorageKey = StorageKey,
>(options: ListOptions<Page, Criteria, K, C>) {
  type AllCriteria = Criteria & { keyWord: string; filter?: Records[K] }
  const { keyWord = '', filterKey, changedRowKey, pageSize = Number.POSITIVE_INFINITY } = options

  const initial = { ...options.initial, keyWord, filter: filterKey && read(filterKey) }
  const criteria = shallowReactive(initial as AllCriteria)
  const query = shallowRef({ ...criteria })
  const toQuery = (pageNum: number, size = pageSize): ListQuery<Criteria, K> => {
    const { filter = {}, ...rest } = query.value
    return { ...rest, filter, pageNum, pageSize: size } as ListQuery<Criteria, K>
  }
  const { restart, refresh, ...pages } = usePages((...page) => options.loadPage(toQuery(...page)), options)

  /** Applies changes to the criteria and starts again at the first page. */
  function search(changes: Partial<AllCriteria> = {}) {
    Object.assign(criteria, changes)
    query.value = { ...criteria }
    return restart()
  }

  if (filterKey || options.followsRefreshFlag) useStoredFilter({ criteria, search }, filterKey, changedRowKey)
  if (changedRowKey) {
    useChangedRows(
      () => take(changedRowKey),
      async (key) => {
        await until(() => pages.state.value !== 'loading') // otherwise the new row repeats the pending load
        // After a failure the list reloads as a whole: it offers a retry, and the old row is not mistaken for the current one.
        await pages.reloadRow(() => options.loadRow!(key, toQuery(1))).catch(pages.reload)
      },
    )
  }

  return reactive({
    ...pages,
    /** The input above the list. Only the search box writes to it; all other changes go through `search`. */
    criteria: criteria as { keyWord: string } & Readonly<AllCriteria>,
    /** The criteria with which the current rows were requested. */
    query: query as Readonly<typeof query>,
    search,
    /** Reloads the first page, or searches if the search text has changed. */
    pullToRefresh: () => (criteria.keyWord === query.value.keyWord ? refresh() : search()),
  })
}

export type PagedList<Row> = Pick<
  ReturnType<typeof useList<Row[]>>,
  'rows' | 'query' | 'state' | 'keyOf' | 'loadMore' | 'pullToRefresh' | 'keepRowsWhile'
>
