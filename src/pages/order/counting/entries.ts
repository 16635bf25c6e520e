/** Entries: each contains the counts of one user for a planned sheet. */

import { showToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { NoResponseError, request, rowsOf } from '@/service/api'
import { open, redirect } from '@/shell/stack'
import { write } from '@/store/storage'
import { userParams } from '@/store/user'
import { phrase } from '@/utils/text'
import {
  type CountDocument,
  type CountFlow,
  type CountLine,
  type CountRow,
  decision,
  folders,
  toSearchParams,
} from './documents'
import { openDraft } from './draft'

interface EntryRow extends CountRow {
  /** Name of the planned sheet. */
  inventoryOrderName?: string
}

interface Entry extends CountDocument {
  inventoryEntryOrderChildAloneResDTOList?: CountLine[]
}

function actionsOf({ id, sheetNo, status }: Entry) {
  const { companyId } = userParams()
  const cancel = decision(sheetNo, {
    text: '作废',
    look: 'danger',
    request: ['dealInventoryOrderAlone', { companyId, sheetNo, id, operOrigin: status }],
    outcome: id,
    notify: showToast,
  })
  const resume = {
    text: '继续盘点',
    look: 'primary' as const,
    run() {
      openDraft('entry', { id, sheetNo })
      redirect(`${folders.entry}/addInventoryOrder`)
    },
  }
  return { 1: [cancel, resume], 2: [cancel] }[status] ?? []
}

/** Returns a flag for a new entry, which may be empty. If there is no response, shows a message and returns undefined. */
export async function createFlag(): Promise<number | string | undefined> {
  try {
    return (await request('getInventoryEntryOrderAloneUniqueFlagId', userParams()))?.id ?? ''
  } catch (error) {
    if (!(error instanceof NoResponseError)) throw error
    showToast('计划盘点编操作获取唯一标识参数失败')
  }
}

export const entry: CountFlow<EntryRow, Entry> = {
  title: '盘点录入单',
  filterKey: 'purseSearchInfo',
  keepsFilter: true,
  number: 'sheetNo',
  changedRowKey: 'editOrderSheetNo',
  isWhole: true,
  page: async (query) =>
    rowsOf(
      (await request('getInventoryEntryOrderAloneList', toSearchParams(query)))?.inventoryEntryOrderAloneResDTOList,
    ),
  statuses: { 1: ['暂存', 'todo'], 2: ['盘点中', 'todo'], 3: ['已盘点', 'good'], 4: ['已作废'] },
  note: ({ inventoryOrderName }) => phrase`盘点主单：${inventoryOrderName}`,
  async begin() {
    const flagId = await whileLoading('加载中...', createFlag())
    if (flagId === undefined) return
    return () => {
      openDraft('entry')
      write('uniqueFlagId', flagId)
      open(`${folders.entry}/addInventoryOrder`)
    }
  },
  load: (id) => request('getInventoryEntryOrderAloneDetail', { ...userParams(), id }),
  linesOf: (document) => document.inventoryEntryOrderChildAloneResDTOList ?? [],
  actionsOf,
}
