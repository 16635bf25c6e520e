import type { Data } from '@/service/http'
import type { Query } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import type { StorageKey, UserInfo } from '@/store/storage'

export type Row = Record<string, Data>
export type Field = Exclude<keyof SearchInfo, 'type' | 'selectItemList' | 'wholeTypeInfo'>
type KeysOf<F extends Field> = F extends Field ? Extract<keyof NonNullable<SearchInfo[F]>, string> : never

/** Parameters that all pickers send. */
export type Search = {
  companyId: string
  keyWord: string
  pageNum?: number
  pageSize?: number
}

/** A screen on which the user chooses one record. */
export interface Picker<F extends Field = Field> {
  title: string
  /** Placeholder of the search box. Without it, there is no search. */
  placeholder?: string
  /** The field of `searchInfo` in which the choice is stored. */
  field: F
  /** The field that a row shows. */
  label: KeysOf<F>
  /** Fields that identify a row, `id` by default. Rows are the same if any of them, or a whole group, is equal. */
  idFields?: (KeysOf<F> | KeysOf<F>[])[]
  load: (search: Search, user: UserInfo, query: Query) => Promise<Row[]>
  /** Loads pages of 20 rows. */
  paged?: true
  /** Loads all rows once and searches them on the phone. */
  searchedHere?: true
  /**
   * Which choice is confirmed. Default: the last one, even if a search hides its row.
   * "shown": only one whose row is in the list. "found": an earlier choice only after its row was in the list.
   */
  confirmable?: 'shown' | 'found'
  /** The result if nothing is chosen. Default: an empty record. */
  emptyChoice?: Row | ''
  /** Error message if nothing is chosen. Applies with `next`, or if the screen was opened with `required`. */
  required?: string
  /** Shown instead of the rows if the user has no access. */
  denied?: string
  /** Matches the row that "重置" selects. */
  fallback?: (row: Row) => boolean
  /** Returns the storage key for the choice if it isn't stored in `searchInfo`. */
  storageKey?: (query: Query) => Extract<StorageKey, `branchInfo_${string}`> | undefined
  /** Called after the choice was stored in `searchInfo`. */
  done?: () => void
  /** Opens the next screen with the choice instead of going back. No row is selected at first. */
  next?: (choice: Row) => void
}
