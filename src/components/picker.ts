import type { Query } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import type { StorageKey, UserInfo } from '@/store/storage'
import type { Data } from '@/utils/request'

export type Row = Record<string, Data>
export type Field = Exclude<keyof SearchInfo, 'type' | 'selectItemList' | 'wholeTypeInfo'>
type NamesOf<F extends Field> = F extends Field ? Extract<keyof NonNullable<SearchInfo[F]>, string> : never

/** The parameters that every list of choices is asked with. */
export type Search = {
  companyId: string
  keyWord: string
  pageNum?: number
  pageSize?: number
}

/** A screen on which the user chooses one record. */
export interface Picker<F extends Field = Field> {
  title: string
  /** Of the search box. Without one there is none. */
  placeholder?: string
  /** Where the choice goes in `searchInfo`. */
  field: F
  /** What a row shows. */
  label: NamesOf<F>
  /** What tells rows apart, `id` by default: rows that agree in one of these, or in all of a group, are the same. */
  by?: (NamesOf<F> | NamesOf<F>[])[]
  load: (search: Search, user: UserInfo, query: Query) => Promise<Row[]>
  /** The rows come 20 at a time. */
  paged?: true
  /** The rows are loaded once and searched on the phone. */
  searchedHere?: true
  /**
   * Which choice counts. Without it the one that was made, even when a search hides its row.
   * "shown": only a row on screen. "found": an earlier choice as soon as its row has been on screen.
   */
  counts?: 'shown' | 'found'
  /** What is handed back when nothing is chosen: an empty record by default. */
  none?: Row | ''
  /** What a user reads who confirms without a choice where one is needed. */
  required?: string
  /** In place of the rows, when the user may not see them. */
  denied?: string
  /** The row that is chosen after "重置". */
  fallback?: (row: Row) => boolean
  /** Where the choice goes instead of `searchInfo`. */
  place?: (query: Query) => Extract<StorageKey, `branchInfo_${string}`> | undefined
  /** After the choice went to `searchInfo`. */
  done?: () => void
  /** Leads on with the choice, which is needed, in place of back to the screen below. Nothing is chosen at first. */
  next?: (choice: Row) => void
}
