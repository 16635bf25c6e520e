/** What one of several people has counted for a planned sheet. */
import { showToast } from 'vant'
import { open, redirect } from '@/shell/stack'
import { read, write } from '@/store/storage'
import { ask, NoAnswer, rowsOf, whileLoading } from '@/utils/ask'
import { phrase } from '@/utils/util'
import {
  type CountDocument,
  type CountFlow,
  type CountLine,
  type CountRow,
  decision,
  folders,
  searchOf,
  user,
} from './documents'
import { openDraft } from './draft'

interface EntryRow extends CountRow {
  /** Of the planned sheet. */
  inventoryOrderName?: string
}

interface Entry extends CountDocument {
  inventoryEntryOrderChildAloneResDTOList: CountLine[]
}

function deedsOf({ id, sheetNo, status }: Entry) {
  const { companyId } = user()
  const cancel = decision(sheetNo, {
    text: '作废',
    look: 'danger',
    request: ['dealInventoryOrderAlone', { companyId, sheetNo, id, operOrigin: status }],
    outcome: id,
    tell: showToast,
  })
  const goOn = {
    text: '继续盘点',
    look: 'primary' as const,
    run() {
      openDraft('entry', { id, sheetNo })
      redirect(`${folders.entry}/addInventoryOrder`)
    },
  }
  return { 1: [cancel, goOn], 2: [cancel] }[status] ?? []
}

export const entry: CountFlow<EntryRow, Entry> = {
  title: '盘点录入单',
  keep: 'purseSearchInfo',
  lasts: true,
  number: 'sheetNo',
  changed: 'editOrderSheetNo',
  isWhole: true,
  page: async (wanted) =>
    rowsOf((await ask('getInventoryEntryOrderAloneList', searchOf(wanted)))?.inventoryEntryOrderAloneResDTOList),
  statuses: { 1: ['暂存', 'todo'], 2: ['盘点中', 'todo'], 3: ['已盘点', 'good'], 4: ['已作废'] },
  note: ({ inventoryOrderName }) => phrase`盘点主单：${inventoryOrderName}`,
  async begin() {
    const asked = ask('getInventoryEntryOrderAloneUniqueFlagId', user())
    const flag = await whileLoading('加载中...', asked).catch((error) => {
      if (!(error instanceof NoAnswer)) throw error
      showToast('计划盘点编操作获取唯一标识参数失败')
    })
    if (!flag) return
    return () => {
      openDraft('entry')
      if (!read('uniqueFlagId')) write('uniqueFlagId', flag.id) // an entry that was left keeps its own
      open(`${folders.entry}/addInventoryOrder`)
    }
  },
  load: (id) => ask('getInventoryEntryOrderAloneDetail', { ...user(), id }),
  linesOf: (document) => document.inventoryEntryOrderChildAloneResDTOList,
  deedsOf,
}
