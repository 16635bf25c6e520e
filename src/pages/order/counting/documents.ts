/** What is counted in the warehouses of a standalone company: sheets, and the entries of which planned ones are made. */
import { back } from '@/shell/stack'
import { type Records, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import type { Deed } from '@/trade/detail'
import type { DocumentFlow, Status, Wanted } from '@/trade/documents'
import { askReply, whileLoading } from '@/utils/ask'
import { submitPop } from '@/utils/submitPop'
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
  /** In a list what was gained or lost, in the document itself what was counted. */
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
  /** The same, spelled out in the units of the goods. */
  mediumStr?: string
}

export interface CountFlow<Row extends CountRow, Doc extends CountDocument>
  extends DocumentFlow<Row, 'purseSearchInfo'> {
  title: string
  statuses: Record<number, Status>
  /** What a row says besides its warehouse. */
  note(row: Row): string
  /** Begins a new one, and gives what leads to its editor. */
  begin(): Promise<(() => void) | undefined>
  load(id?: string, sheetNo?: string): Promise<Doc>
  linesOf(document: Doc): CountLine[]
  deedsOf(document: Doc): Deed[]
}

export const user = () => {
  const { companyId, id: sysUserId } = userInfo()
  return { companyId, sysUserId }
}

/** What a list is asked: as long as nobody has chosen a time, documents of all times. */
export const searchOf = ({ keyWord, filter }: Wanted<'purseSearchInfo'>) => ({
  ...user(),
  keyWord,
  warehouseId: filter.branchInfo?.id,
  operatorId: filter.businessList?.id,
  ...(filter.timeRange && timesOf(filter)),
})

interface Decision {
  text: Deed['text']
  look?: Deed['look']
  request: Parameters<typeof askReply>
  /** For the list: what has become of the document. */
  outcome: Records['dealInventoryOrderAlone']
  tell(msg: string): unknown
}

/** A deed that ends the visit. The list shows the new state at once, and reads the document again for its figures. */
export const decision = (sheetNo: string, { text, look, request, outcome, tell }: Decision): Deed => ({
  text,
  look,
  async run() {
    if (!(await submitPop({ content: `是否确定${text}单号为${sheetNo}的盘点单?`, confirmText: text }))) return
    write('editOrderSheetNo', sheetNo)
    const { msg } = await whileLoading('加载中...', askReply(...request))
    write('dealInventoryOrderAlone', outcome)
    tell(msg)
    back()
  },
})
