/** Stock-taking documents of standalone companies: sheets, and the entries from which planned sheets are merged. */

import { whileLoading } from '@/composables/actions'
import { requestReply } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import { back } from '@/shell/stack'
import { type Records, write } from '@/store/storage'
import { userParams } from '@/store/user'
import type { DocumentAction } from '@/trade/documents/detail'
import type { DocumentFlow, DocumentQuery, Status } from '@/trade/documents/documents'
import { timesOf } from '@/utils/times'
import type { Kind } from './draft'

export const folders = {
  sheet: '/pages/order/inventorySheet_alone',
  entry: '/pages/order/inventoryList_alone',
} as const satisfies Record<Kind, string>

export interface CountRow {
  id: number
  sheetNo: string
  status: number
  warehouseName: string
  operName: string
  gmtCreate: string
  goodsTypeNum: number
  goodsNum: number | string
  /** In a list the value of the gain or loss, in the detail the value of the counted goods. */
  totalAmount?: number | string
}

export interface CountDocument extends CountRow {
  inventoryOrderName?: string
  remark?: string
  inventoryChangeNumber?: number | string
  inventoryChangeAmount?: number | string
}

export interface CountLine {
  goodsName: string
  goodsImgUrl?: string
  barcode?: string
  goodsCode?: string
  goodsSize?: string
  goodsUnit: string
  inventoryNumber: number | string
  /** The same quantity as text, in all units of the goods. */
  mediumStr?: string
}

export interface CountFlow<Row extends CountRow, Doc extends CountDocument>
  extends DocumentFlow<Row, 'purseSearchInfo'> {
  title: string
  statuses: Record<number, Status>
  /** Shown in the list besides the warehouse. */
  note(row: Row): string
  /** Starts a new document. Returns the function that opens its editor. */
  begin(): Promise<(() => void) | undefined>
  load(id?: string, sheetNo?: string): Promise<Doc>
  linesOf(document: Doc): CountLine[]
  actionsOf(document: Doc): DocumentAction[]
}

/** Request parameters of a list. It isn't limited to a period until the user chooses one. */
export const toSearchParams = ({ keyWord, filter }: DocumentQuery<'purseSearchInfo'>) => ({
  ...userParams(),
  keyWord,
  warehouseId: filter.branchInfo?.id,
  operatorId: filter.businessList?.id,
  ...(filter.timeRange && timesOf(filter)),
})

interface Decision {
  text: DocumentAction['text']
  look?: DocumentAction['look']
  request: Parameters<typeof requestReply>
  /** The new status of the document, for the list. */
  outcome: Records['dealInventoryOrderAlone']
  notify(msg: string): unknown
}

/** An action that closes the detail. The list shows the new status at once and reloads the row. */
export const decision = (sheetNo: string, { text, look, request, outcome, notify }: Decision): DocumentAction => ({
  text,
  look,
  async run() {
    const content = `是否确定${text}单号为${sheetNo}的盘点单?`
    if (!(await askToConfirm({ content, confirmText: text, destroys: look === 'danger' }))) return
    write('editOrderSheetNo', sheetNo)
    const { msg } = await whileLoading('加载中...', requestReply(...request))
    write('dealInventoryOrderAlone', outcome)
    notify(msg)
    back()
  },
})
