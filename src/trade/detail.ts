/** The details of documents, such as orders and returns: each says what it shows, <DocumentDetail> draws it. */
import { showSuccessToast } from 'vant'
import { askReply } from '@/utils/ask'
import type { Rights } from '@/utils/rights'
import { submitPop } from '@/utils/submitPop'
import type { GoodsEntry, Status } from './documents'
import type { OrderPicture } from './orderPicture'

export interface DetailFlow<Doc> {
  load(): Promise<Doc>
  /** What the user may do with it, and what else decides on that. */
  rights?(): Promise<Rights>
  /** The document is read only when the screen opens, not on every show. */
  once?: true
  view(document: Doc, rights: Rights): DetailView
}

export interface DetailView {
  number: string
  tag?: Status
  /** Who gets the goods, with the price level and where to find him. */
  customer?: { name: string; level?: string; contact?: string; address?: string }
  /** What stands above the goods. */
  head?: Fact[]
  /** Above them: the warehouse, or just what they are. */
  goodsTitle: string
  goods: GoodsEntry[]
  /** How many kinds they are, where that isn't the number of lines. */
  kinds?: number
  /** The button that folds them again, where it doesn't tell their number. */
  fold?: string
  facts: Fact[]
  links?: [title: string, open: () => void, state?: string][]
  account?: Fact[]
  /** Changed, it reaches what is printed and shared, but not the service. */
  remark?: string
  pictures?: string[]
  print?(remark: string): void
  share?(remark: string): OrderPicture | Promise<OrderPicture>
  deeds: Deed[]
  /** What stands beside them. */
  total?: [label: string, yuan: string]
}

/** The amount that counts stands out. */
export type Fact = [label: string, value?: string | number, counts?: boolean]

/** What can be done with the document. */
export interface Deed {
  text: string
  look?: 'danger' | 'primary'
  /** Gives true when the document has changed. */
  run(): unknown
}

/** A deed that the user confirms and the service does. */
export async function decide(content: string, ...request: Parameters<typeof askReply>) {
  if (!(await submitPop({ content }))) return
  const { msg } = await askReply(...request)
  showSuccessToast(msg)
  return true
}
