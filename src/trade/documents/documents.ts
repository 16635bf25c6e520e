/** Lists of documents, such as orders and returns, with search text, stored filter and reload of changed rows. */

import { type ListQuery, useList } from '@/composables/lists'
import { removeOldFilter } from '@/composables/storedFilter'
import { rowsOf } from '@/service/api'
import { signInIfDisabled } from '@/service/disabledSalesman'
import { useQuery } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import type { FilterKey, StorageKey } from '@/store/storage'

/** Parameters of a page request, with the query parameters of the screen. */
export type DocumentQuery<K extends FilterKey> = ListQuery<{ query: Screen['query'] }, K>

export interface DocumentFlow<Row, K extends FilterKey> {
  /** Storage key of the filter. */
  filterKey: K
  /** Keeps the filter after the list is closed, until the user resets it. */
  keepsFilter?: true
  /** Status 400 is an ordinary error. In other lists it means that the salesman's account is disabled. */
  treats400AsError?: true
  /** The field with the document number. */
  number: Extract<keyof Row, string>
  page(params: DocumentQuery<K>): Promise<Row[] | { list?: Row[] }>
  /** The service returns all documents at once, not in pages. */
  isWhole?: true
  /** Storage key in which other screens save the number of a changed document. */
  changedRowKey?: Extract<StorageKey, `edit${string}SheetNo`>
  /** Loads a changed document; the result may contain others. Default: a search for its number. */
  find?(number: string): Promise<Row[]>
}

/** `keyWord` is the initial search text. */
export function useDocuments<Row, K extends FilterKey>(flow: DocumentFlow<Row, K>, keyWord = useQuery().keyWord) {
  const query = useQuery()
  if (!flow.keepsFilter) removeOldFilter(flow.filterKey)

  const list = useList({
    initial: { query },
    keyWord,
    loadPage(params: DocumentQuery<K>) {
      const rows = flow.page(params)
      return flow.treats400AsError ? rows : rows.catch(signInIfDisabled)
    },
    pageSize: flow.isWhole ? undefined : 10,
    rowKey: flow.number,
    filterKey: flow.filterKey,
    changedRowKey: flow.changedRowKey,
    async loadRow(number, params) {
      const rows = rowsOf(await (flow.find?.(number) ?? flow.page({ ...params, keyWord: number })))
      return rows.find((row) => row[flow.number] === number)
    },
  })
  list.search()
  return list
}

/** The texts on the card of a document. */
export interface DocumentCard {
  /** The customer or the supplier. */
  partner: string
  status?: Status
  /** Phone number or warehouse. */
  contact?: string
  time: string
  amount?: [label: string, yuan: number | string, note?: string]
  /** Number of different goods. */
  kinds?: number
  pieces?: number
  /** With its label. */
  number: string
  /** One character, for example for the source of an order. */
  origin?: string
  person?: string
  /** Optional lines, such as a remark. */
  notes?: string[]
}

/** Status of a document. `todo`: needs action; `good` and `bad`: how it ended. */
export type Status = [text: string, look?: 'todo' | 'good' | 'bad']

/** Goods on a detail screen. */
export interface GoodsEntry {
  goodsName: string
  picture?: string
  /** Kind of sale, such as a promotion. */
  tag?: string
  /** Quantities with label and unit. */
  counts: [label: string, count: number | string][]
  price?: number | string
  amount?: number | string
  /** Further lines, such as the remark. */
  notes?: string[]
}
