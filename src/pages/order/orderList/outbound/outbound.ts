/** Lists of wholesale orders (connected companies) and outbound orders (standalone companies). */

import { requestList } from '@/service/api'
import type { ApiName } from '@/service/endpoints'
import type { Records, TimeKey } from '@/store/storage'
import { type Mode, userInfo, userParams } from '@/store/user'
import type { DocumentCard, DocumentFlow, Status } from '@/trade/documents/documents'
import { toCents, toYuan } from '@/utils/money'
import { timesOf } from '@/utils/times'

export type OutboundFilter = Records['wholeSearchInfo']

interface Outbound<Row> extends DocumentFlow<Row, 'wholeSearchInfo'> {
  folder: '/pages/order/orderList' | '/pages/order/orderList_alone'
  title: string
  placeholder: string
  card(row: Row): DocumentCard
  sync?: { api: ApiName; last: TimeKey; question: string }
}

/** Filter parameters that both APIs share. */
const commonParams = (filter: Partial<OutboundFilter>) => ({
  statusStr: String(filter.statusList ?? ''),
  goodsId: filter.goodsInfo?.goodsId ?? '',
  deptId: filter.departmentInfo?.id ?? '',
  ...timesOf(filter),
})

interface DockRow {
  sheetNo: string
  saleManName: string
  businessName: string
  userPhone: string
  orderStatusStr: string
  realAmount: number | string
  discountAmount?: number | string
  payStatus: number
  goodsCount: number
  goodsNum: number
  gmtOper: string
}

/** By the status text of the service. */
const dockStatuses: Record<string, Status> = {
  已作废: ['已作废'],
  未审核: ['未出库', 'todo'],
  审核中: ['审核中', 'todo'],
  已审核: ['已出库', 'good'],
}
const paid: Record<number, string> = { 1: '(未付款)', 2: '(部分结算)' }

const dock: Outbound<DockRow> = {
  folder: '/pages/order/orderList',
  title: '批发单',
  placeholder: '请输入批发单号/商户名称/商品名称',
  filterKey: 'wholeSearchInfo',
  number: 'sheetNo',
  sync: {
    api: 'onlineSyncWholeSaleOrderInfo',
    last: 'onlineSyncWholeSaleOrderInfo',
    question: '是否确定同步批发单信息?',
  },

  async page({ pageNum, pageSize, keyWord, filter, query }) {
    const { companyId, id: searchUserId, roleId } = userInfo()
    return requestList('getWholesaleOrderInfoListDock', {
      companyId,
      searchUserId,
      roleId,
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      payStatusStr: String(filter.isPaidStr ?? ''),
      payWayStr: String(filter.payWayStr ?? ''),
      branchNo: filter.branchInfo?.branchNo ?? '',
      custNo: filter.customerList?.custNo ?? '',
      regionNo: filter.regionInfo?.regionNo ?? '',
      businessCode: filter.businessList?.businessCode ?? '',
      voucherNo: query.voucherNo,
    })
  },

  card: (row) => ({
    partner: row.businessName,
    status: dockStatuses[row.orderStatusStr],
    contact: row.userPhone,
    time: row.gmtOper,
    amount: ['应付金额：', toYuan(toCents(row.realAmount) - toCents(row.discountAmount)), paid[row.payStatus]],
    kinds: row.goodsCount,
    pieces: row.goodsNum,
    number: `单号：${row.sheetNo}`,
    person: row.saleManName,
  }),
}

interface AloneRow {
  sheetNo: string
  operName: string
  userName: string
  userPhone: string
  sheetStatus: number
  outTotalAmount?: number | string
  goodsCount: number
  goodsNum: number
  gmtOutWarehouse: string
}

const aloneStatuses: Record<number, Status> = {
  1: ['待审核', 'todo'],
  2: ['已审核', 'good'],
  3: ['已作废'],
  5: ['已发货', 'good'],
  6: ['已收货', 'good'],
}

const alone: Outbound<AloneRow> = {
  folder: '/pages/order/orderList_alone',
  title: '出库单',
  placeholder: '请输入出库单号/商户名称/商品名称',
  filterKey: 'wholeSearchInfo',
  number: 'sheetNo',

  async page({ pageNum, pageSize, keyWord, filter, query }) {
    return requestList('getOutOrderListInfoAlone', {
      ...userParams(),
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      typeStr: String(filter.typesList ?? ''),
      warehouseId: filter.branchInfo?.id ?? '',
      userId: filter.customerList?.id ?? '',
      regionId: filter.regionInfo?.id ?? '',
      orderSheetNo: query.voucherNo,
    })
  },

  card: (row) => ({
    partner: row.userName,
    status: aloneStatuses[row.sheetStatus],
    contact: row.userPhone,
    time: row.gmtOutWarehouse,
    amount: ['出库总金额：', toYuan(toCents(row.outTotalAmount))],
    kinds: row.goodsCount,
    pieces: row.goodsNum,
    number: `出库单号：${row.sheetNo}`,
    person: row.operName,
  }),
}

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of company
export const outboundByMode: Record<Mode, Outbound<any>> = { dock, alone }
