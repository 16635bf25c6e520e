/** Detail screens of documents, such as orders and returns. A `DetailFlow` describes what <DocumentDetail> shows. */
import { showSuccessToast } from 'vant'
import { requestReply } from '@/service/api'
import type { Rights } from '@/service/rights'
import { askToConfirm } from '@/shell/dialogs'
import { invalidateScreens } from '@/shell/screen'
import type { GoodsEntry, Status } from './documents'
import type { OrderPicture } from './orderPicture'

export interface DetailFlow<Doc> {
  load(): Promise<Doc>
  /** The user's rights, and settings that decide which actions are possible. */
  rights?(): Promise<Rights>
  /** Loads the document only when the screen opens, not every time it is shown. */
  once?: true
  view(document: Doc, rights: Rights): DetailView
}

export interface DetailView {
  number: string
  tag?: Status
  /** `level` is the price level. */
  customer?: { name: string; level?: string; contact?: string; address?: string }
  /** Shown above the goods. */
  head?: Fact[]
  /** Heading of the goods: the warehouse or a general title. */
  goodsTitle: string
  goods: GoodsEntry[]
  /** Number of different goods, if it isn't the number of lines. */
  kinds?: number
  /** Label of the button that collapses the goods. Default: one with their number. */
  fold?: string
  facts: Fact[]
  links?: [title: string, open: () => void, state?: string][]
  account?: Fact[]
  /** Changes by the user are printed and shared, but not saved. */
  remark?: string
  pictures?: string[]
  print?(remark: string): void
  share?(remark: string): OrderPicture | Promise<OrderPicture>
  actions: DocumentAction[]
  /** Shown next to the buttons. */
  total?: [label: string, yuan: string]
}

/** `isMain` highlights the most important amount. */
export type Fact = [label: string, value?: string | number, isMain?: boolean]

/** An action with its button in the bottom bar. */
export interface DocumentAction {
  text: string
  look?: 'danger' | 'primary'
  /** The button is loading until the user's rights arrive: `run` checks them, or a button beside it may appear. */
  needsRights?: true
  /** Returns true if the document has to be reloaded. */
  run(): unknown
}

/** Sends a request after the user has confirmed it. Then the document and the list behind it reload. */
export async function confirmAndRequest(
  question: Parameters<typeof askToConfirm>[0],
  ...request: Parameters<typeof requestReply>
) {
  if (!(await askToConfirm(question))) return
  const { msg } = await requestReply(...request)
  showSuccessToast(msg)
  void invalidateScreens()
}
