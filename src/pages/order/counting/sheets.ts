/** Stock-taking sheets. The review of a sheet sets the stock of its warehouse. */

import { showSuccessToast, showToast } from 'vant'
import { request } from '@/service/api'
import { open, redirect } from '@/shell/stack'
import { userParams } from '@/store/user'
import type { Status } from '@/trade/documents/documents'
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

interface SheetRow extends CountRow {
  orderTypeStr: string
}

interface Sheet extends CountDocument, SheetRow {
  warehouseId: number
  operatorId: number
  sysUserId: number
  companyId: string
  gmtInventory?: string
  inventoryOrderGoodsAloneResDTOList: (CountLine & {
    id: number
    goodsId: number
    inventoryStock?: number | string
    inventoryChangeNumber?: number | string
    inInventoryPrice?: number | string
    subAmount?: number | string
    remark?: string
  })[]
}

const statuses: Record<number, Status> = {
  1: ['待审核', 'todo'],
  2: ['已审核', 'good'],
  3: ['已作废'],
  4: ['待盘点', 'todo'],
  5: ['盘点中', 'todo'],
  6: ['已合并', 'todo'],
  7: ['暂存', 'todo'],
}

function actionsOf(sheet: Sheet) {
  const { id, sheetNo, companyId, sysUserId, warehouseId } = sheet
  const success = { look: 'primary', notify: showSuccessToast } as const
  const key = { companyId, sysUserId, id, inventorySheetNo: sheetNo }

  const cancel = decision(sheetNo, {
    text: '作废',
    look: 'danger',
    request: ['cancelInventoryOrderAlone', { ...userParams(), id }],
    outcome: { id, status: 3 },
    notify: showToast,
  })
  const review = decision(sheetNo, {
    ...success,
    text: '审核',
    request: [
      'updateInventoryOrderStatusAlone',
      {
        companyId,
        sysUserId,
        id,
        gmtInventoryNew: sheet.gmtInventory,
        sign: 2,
        status: 2,
        zqInventoryGoodsList: sheet.inventoryOrderGoodsAloneResDTOList.map((line) => ({
          id: line.id,
          goodsId: line.goodsId,
          inventoryNumber: line.inventoryNumber,
          inventoryStock: line.inventoryStock,
          inventoryChangeNumber: line.inventoryChangeNumber,
          inInventoryPrice: line.inInventoryPrice,
          subAmount: line.subAmount,
          remark: line.remark,
          warehouseId,
        })),
      },
    ],
    outcome: { id, status: 2 },
  })
  const remove = decision(sheetNo, {
    text: '删除',
    look: 'danger',
    request: [
      'delInventoryOrderAloneMainInfo',
      { companyId, operatorId: sheet.operatorId, id, inventorySheetNo: sheetNo, orderType: 2 },
    ],
    outcome: { id, status: -1 },
    notify: showSuccessToast,
  })
  const merge = decision(sheetNo, {
    ...success,
    text: '合并',
    request: ['updateInventoryOrderAloneMainInfoStatus', key],
    outcome: { id, status: 6 },
  })
  const submit = decision(sheetNo, {
    ...success,
    text: '提交',
    request: ['submitToUpdateInventoryOrderAloneMainInfoStatus', key],
    outcome: { id, status: 1 },
  })
  const resume = {
    text: '继续盘点',
    look: 'primary' as const,
    run: () => redirect(`${folders.sheet}/addInventoryOrder`, { sheetNo, id }),
  }
  return { 1: [cancel, review], 4: [cancel, remove], 5: [merge], 6: [submit], 7: [cancel, resume] }[sheet.status] ?? []
}

export const sheet: CountFlow<SheetRow, Sheet> = {
  title: '盘点单',
  filterKey: 'purseSearchInfo',
  keepsFilter: true,
  number: 'sheetNo',
  changedRowKey: 'editOrderSheetNo',
  page: (query) =>
    request('getInventoryOrderAloneList', {
      ...toSearchParams(query),
      pageNum: query.pageNum,
      pageSize: query.pageSize,
    }),
  statuses,
  note: ({ orderTypeStr }) => orderTypeStr,
  async begin() {
    openDraft('sheet')
    return () => open(`${folders.sheet}/addInventoryOrder`)
  },
  async load(id, sheetNo) {
    const document = await request<Sheet>('getInventoryOrderAloneDetail', { ...userParams(), id, sheetNo })
    const lines = document?.inventoryOrderGoodsAloneResDTOList ?? [] // planned sheets have none
    return document && { ...document, inventoryOrderGoodsAloneResDTOList: lines }
  },
  linesOf: (document) => document.inventoryOrderGoodsAloneResDTOList,
  actionsOf,
}
