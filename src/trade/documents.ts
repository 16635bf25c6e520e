/** Lists of documents, such as orders and returns: a search, a filter that lies in storage, and rows that are read again after a change. */
import { useQuery } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { type FilterKey, remove, type StorageKey } from '@/store/storage'
import { type Asked, useList } from '@/utils/lists'
import { signInIfStopped } from '@/utils/stopped'

/** What the next page is to hold, and what the list was opened with. */
export type Wanted<K extends FilterKey> = Asked<{ query: Screen['query'] }, K>

export interface DocumentFlow<Row, K extends FilterKey> {
  /** Where the filter lies. */
  keep: K
  /** The filter outlives the list, until the user ends it. */
  lasts?: true
  /** Status 400 refuses like any other. Without this it tells that the salesman was stopped. */
  refuses?: true
  /** The field with the number of a document. */
  number: Extract<keyof Row, string>
  page(wanted: Wanted<K>): Promise<Row[]>
  /** There are no pages: the service sends all documents at once. */
  isWhole?: true
  /** Where screens that change a document leave its number. */
  changed?: Extract<StorageKey, `edit${string}SheetNo`>
  /** Finds a changed document, perhaps with others. Without it, a search for its number does. */
  find?(number: string): Promise<Row[]>
}

/** `keyWord` is what the list is searched for at first. */
export function useDocuments<Row, K extends FilterKey>(flow: DocumentFlow<Row, K>, keyWord = useQuery().keyWord) {
  const query = useQuery()
  if (!flow.lasts && query.type !== '1') remove(flow.keep) // only who opens the list with a filter of his own says so

  const list = useList({
    choice: { query },
    keyWord,
    page(asked: Wanted<K>) {
      const rows = flow.page(asked)
      return flow.refuses ? rows : rows.catch(signInIfStopped)
    },
    pageSize: flow.isWhole ? undefined : 10,
    by: flow.number,
    keep: flow.keep,
    changed: flow.changed,
    async row(number, asked) {
      const found = await (flow.find?.(number) ?? flow.page({ ...asked, keyWord: number }))
      return found.find((row) => row[flow.number] === number)
    },
  })
  void list.find()
  return list
}

export type Documents<Row, K extends FilterKey> = ReturnType<typeof useDocuments<Row, K>>

/** What a card says about a document. Each list names its own fields. */
export interface DocumentCard {
  /** Who gets the goods, or whom they come from. */
  partner: string
  status?: Status
  /** A phone, or the warehouse. */
  contact?: string
  time: string
  amount?: [label: string, yuan: number | string, note?: string]
  /** Of goods. */
  kinds?: number
  pieces?: number
  /** With its name before it. */
  number: string
  /** A character that tells where it came from. */
  origin?: string
  person?: string
  /** What only some have, such as a remark. */
  notes?: string[]
}

/** How far a document is. The look tells whether somebody must act, or how it ended. */
export type Status = [text: string, look?: 'todo' | 'good' | 'bad']

/** Goods on the detail of a document. */
export interface GoodsEntry {
  goodsName: string
  picture?: string
  /** What kind of sale it was. */
  tag?: string
  /** Each with its name and its unit. */
  counts: [label: string, count: number | string][]
  price?: number | string
  amount?: number | string
  /** The remark and the like. */
  notes?: string[]
}
