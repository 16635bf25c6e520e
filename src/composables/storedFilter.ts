import { onShow, useQuery, useSetQuery } from '@/shell/screen'
import { type FilterKey, type Records, read, remove, type StorageKey, write } from '@/store/storage'

interface FilteredList<K extends FilterKey> {
  criteria: { readonly filter?: Records[K] }
  search(changes?: { filter?: Records[K] }): unknown
}

/** Removes the filter of an earlier visit. With the query parameter `type` 1, the previous screen has set the filter. */
export function removeOldFilter(filterKey: FilterKey) {
  if (useQuery().type === '1') return
  remove(filterKey)
  useSetQuery()({ type: '1' }) // keeps the filter that the user sets from now on, even if the phone reloads the app
}

/** When the list is shown again: if another screen has set `refreshList`, searches with the stored filter. */
export function useStoredFilter<K extends FilterKey>(
  { criteria, search }: FilteredList<K>,
  filterKey?: K,
  changedRowKey?: StorageKey,
) {
  write('refreshList', false)
  onShow(() => {
    const filter = filterKey && read(filterKey)
    // After a change to a single row, keep the scroll position. The flag stays set for the next time.
    const hasOnlyRowChanged =
      changedRowKey && read(changedRowKey) && JSON.stringify(filter) === JSON.stringify(criteria.filter)
    if (read('refreshList') && !hasOnlyRowChanged) {
      write('refreshList', false)
      search(filterKey && { filter })
    } else if (filterKey) {
      // Another list with the same storage key may have overwritten the filter.
      if (criteria.filter) write(filterKey, criteria.filter)
      else remove(filterKey)
    }
  })
}
