/** Lists of purchases in both modes, and of returns to suppliers in standalone companies. */

import { requestList } from '@/service/api'
import { toFilterParam } from '@/store/searchInfo'
import { userInfo } from '@/store/user'
import type { DocumentCard, DocumentFlow, Status } from '@/trade/documents/documents'
import type { PurchaseKind } from '@/trade/documents/purchaseOrder'
import { toCents, toYuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import { timesOf } from '@/utils/times'

interface Purchases<Row> extends DocumentFlow<Row, 'purseSearchInfo'> {
  title: string
  placeholder: string
  card(row: Row): DocumentCard
}

const amount = (yuan?: number | string) => toYuan(toCents(yuan))
const user = () => {
  const { companyId, id: sysUserId, roleId } = userInfo()
  return { companyId, sysUserId, roleId }
}

interface Approval {
  /** 0: not reviewed, 1: reviewed, "A": submitted for review, "B": approved at the first level. */
  approveFlag?: number | string
  approve_flag?: string
  delFlag?: number | string
}

const approvals: Record<string, Status> = {
  0: ['未审核', 'todo'],
  1: ['已审核', 'good'],
  A: ['已送审', 'todo'],
  B: ['1级审批', 'todo'],
}

/** The approval status has priority: with a known one, the purchase never counts as void. */
export function approvalOf({ approveFlag, approve_flag, delFlag }: Approval): Status | undefined {
  const isVoid = userInfo().isOffline ? approve_flag === '-' : Number(delFlag) === 1
  return approvals[String(approveFlag)] ?? (isVoid ? ['已作废'] : undefined)
}

interface DockRow extends Approval {
  sheetNo: string
  supName: string
  branchName: string
  totalAmount?: number | string
  operDate: string
}

const dock: Purchases<DockRow> = {
  title: '采购订货',
  placeholder: '请输入采购单号',
  filterKey: 'purseSearchInfo',
  number: 'sheetNo',

  async page({ pageNum, pageSize, keyWord, filter }) {
    return requestList('getPurchaseOrderListInfoDock', {
      ...user(),
      keyWord,
      pageNum,
      pageSize,
      transNo: 'A',
      ...timesOf(filter),
      isPaidStr: String(filter.isPaidStr ?? ''),
      approveFlagStr: String(filter.statusList ?? ''),
      branchNo: toFilterParam(filter.branchInfo, 'branchNo'),
      branchName: toFilterParam(filter.branchInfo, 'branchName'),
      supplierName: toFilterParam(filter.supplierInfo, 'branchName'),
      supplierNo: toFilterParam(filter.supplierInfo, 'branchNo'),
    })
  },

  card: (row) => ({
    partner: row.supName,
    status: approvalOf(row),
    contact: phrase`采购仓库：${row.branchName}`,
    time: row.operDate,
    amount: ['采购金额：', amount(row.totalAmount)],
    number: `采购单号：${row.sheetNo}`,
  }),
}

/** By the status text of the service. The list shows any other text as 已退货 (returned). */
export const purchaseStatuses: Record<string, Status> = {
  待审核: ['待审核', 'todo'],
  待入库: ['待入库', 'todo'],
  已终止: ['已终止', 'bad'],
  已完成: ['已完成', 'good'],
  已作废: ['已作废'],
  已退货: ['已退货', 'bad'],
}

const paid: Record<number, string> = { 1: '(未结清)', 2: '(部分结清)' }

interface AloneRow {
  sheetNo: string
  supplierName: string
  warehouseName: string
  payStatus: number
  gmtPurchase: string
  // Purchases only:
  sheetStatusStr: string
  purchaseAmount?: number | string
  goodsTypeNum: number
  // Returns only:
  sheetStatus: number
  totalAmount?: number | string
  remark?: string
  gmtCreate: string
}

/** Purchases and returns share the filter. */
function aloneFlow(
  api: 'getPurchaseOrderListAlone' | 'getRefundPurchaseOrderListAlone',
): DocumentFlow<AloneRow, 'purseSearchInfo'> {
  const rows = async (params: object): Promise<AloneRow[]> => requestList(api, { ...user(), ...params })
  return {
    filterKey: 'purseSearchInfo',
    number: 'sheetNo',
    changedRowKey: 'editPurseSheetNo',
    page: ({ pageNum, pageSize, keyWord, filter }) =>
      rows({
        keyWord,
        pageNum,
        pageSize,
        ...timesOf(filter),
        orderStatusStr: String(filter.statusList ?? ''),
        warehouseId: toFilterParam(filter.branchInfo, 'id'),
        supplierId: toFilterParam(filter.supplierInfo, 'id'),
      }),
    find: (keyWord) => rows({ keyWord, pageNum: 1, pageSize: 1, transNo: 'A' }),
  }
}

const alone: Purchases<AloneRow> = {
  ...aloneFlow('getPurchaseOrderListAlone'),
  title: '采购订货',
  placeholder: '请输入采购单号/供应商名称',
  card: (row) => ({
    partner: row.supplierName,
    status: purchaseStatuses[row.sheetStatusStr] ?? purchaseStatuses.已退货,
    contact: phrase`采购仓库：${row.warehouseName}`,
    time: row.gmtPurchase,
    amount: ['采购金额：', amount(row.purchaseAmount), paid[row.payStatus]],
    number: `采购单号：${row.sheetNo}`,
  }),
}

export const returnStatuses: Record<number, Status> = {
  1: ['未审核', 'todo'],
  2: ['已审核', 'good'],
  3: ['已作废'],
  5: ['已暂存', 'todo'],
}

const refund: Purchases<AloneRow> = {
  ...aloneFlow('getRefundPurchaseOrderListAlone'),
  title: '采购退货单',
  placeholder: '请输入采购退货单号/供应商名称',
  card: (row) => ({
    partner: row.supplierName,
    status: returnStatuses[row.sheetStatus],
    contact: phrase`退货仓库：${row.warehouseName}`,
    time: row.gmtPurchase,
    amount: ['实退金额：', amount(row.totalAmount), paid[row.payStatus]],
    number: `单号：${row.sheetNo}`,
    notes: [...(row.remark ? [`备注：${row.remark}`] : []), phrase`日期：${row.gmtCreate}`],
  }),
}

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of document
export const purchasesByKind: Record<PurchaseKind, Purchases<any>> = { dock, alone, refund }
