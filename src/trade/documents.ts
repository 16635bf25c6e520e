/** Lists of documents, such as orders and returns: a search, a filter that lies in storage, and rows that are read again after a change. */
import { ref, shallowRef } from 'vue'
import { onShow, useQuery } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { type FilterKey, type Records, read, remove, type StorageKey, take, write } from '@/store/storage'
import { usePagedList } from '@/utils/lists'
import { signInIfStopped } from '@/utils/stopped'
import { fromToday, type Times } from '@/utils/times'

/** What the next page is to hold. */
export interface Wanted<K extends FilterKey> {
  pageNum: number
  pageSize: number
  keyWord?: string
  /** Empty when the user has chosen none. */
  filter: Partial<Records[K]>
  /** What the list was opened with. */
  query: Screen['query']
}

export interface DocumentFlow<Row, K extends FilterKey> {
  /** Where the filter lies. */
  keep: K
  /** The filter outlives the list, until the user ends it. */
  lasts?: true
  /** The field with the number of a document. */
  number: Extract<keyof Row, string>
  page(wanted: Wanted<K>): Promise<Row[]>
  /** Where screens that change a document leave its number. */
  changed?: Extract<StorageKey, `edit${string}SheetNo`>
  /** Finds a changed document, perhaps with others. Without it, a search for its number does. */
  find?(number: string): Promise<Row[]>
}

/** `keyWord` is what the list is searched for at first. */
export function useDocuments<Row, K extends FilterKey>(flow: DocumentFlow<Row, K>, keyWord = useQuery().keyWord) {
  const query = useQuery()
  const search = ref(keyWord)
  const kept = flow.lasts && read(flow.keep)
  if (kept) write(flow.keep, fromToday(kept as Records[K] & Times))
  else if (query.type !== '1') remove(flow.keep) // only who opens the list with a filter of his own says so
  const filter = shallowRef(read(flow.keep))

  const pageSize = 10
  const wanted = (pageNum: number) => ({ pageNum, pageSize, keyWord: search.value, filter: filter.value ?? {}, query })
  const list = usePagedList<Row>((page) => flow.page(wanted(page)).catch(signInIfStopped), pageSize, flow.number)
  write('refreshList', false)
  list.reload()

  async function refreshRow(number: string) {
    const found = await (flow.find?.(number) ?? flow.page({ ...wanted(1), keyWord: number }))
    list.update(found.find((row) => row[flow.number] === number))
  }

  onShow(() => {
    filter.value = read(flow.keep)
    if (read('refreshList')) {
      write('refreshList', false)
      return void list.reload()
    }
    const number = flow.changed && take(flow.changed)
    if (number) refreshRow(number).catch(() => {}) // the row stays as it was
  })

  return { flow, list, search, filter }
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
