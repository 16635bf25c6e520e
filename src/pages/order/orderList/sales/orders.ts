/** Lists of sales orders in both modes. */

import { request, requestList, rowsOf } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import type { ApiName } from '@/service/endpoints'
import type { Records, TimeKey } from '@/store/storage'
import { store } from '@/store/store'
import { type Mode, userInfo, userParams } from '@/store/user'
import type { DocumentCard, DocumentFlow } from '@/trade/documents/documents'
import { timesOf } from '@/utils/times'
import { type AloneRow, aloneStatus, type DockRow, dockStatus, type OrderRow } from './statuses'

export type OrderFilter = Records['orderSearchInfo']

/** 1: entered by the salesman, 2 and 3: placed by the customer on a computer or phone. */
const origins: Record<number, string> = { 1: '代', 2: '订', 3: '订' }

const cardOf = (row: OrderRow) => ({
  partner: row.businessName,
  contact: row.userPhone,
  number: `单号：${row.sheetNo}`,
  person: row.saleMan,
  kinds: row.goodsCount,
  pieces: row.goodsNum,
})

interface Orders<Row> extends DocumentFlow<Row, 'orderSearchInfo'> {
  folder: '/pages/order/orderList' | '/pages/order/orderList_alone'
  card(row: Row): DocumentCard
  /** Loads what the cards need besides the rows. */
  prepare?(): Promise<unknown>
  sync?: { api: ApiName; last: TimeKey; question: string }
}

/** Filter parameters that both APIs share. */
const commonParams = (filter: Partial<OrderFilter>) => ({
  payWayStr: String(filter.payWayStr ?? ''),
  userId: filter.customerList?.id ?? '',
  goodsId: filter.goodsInfo?.goodsId ?? '',
  deptId: filter.departmentInfo?.id ?? '',
  ...timesOf(filter),
})

const dockPaid: Record<number, string> = { 0: '(未付款)', 2: '(部分结算)' }

const dock: Orders<DockRow> = {
  folder: '/pages/order/orderList',
  filterKey: 'orderSearchInfo',
  number: 'sheetNo',
  changedRowKey: 'editOrderSheetNo',
  sync: { api: 'syncHbOrderInfoDock', last: 'syncHbOrderInfoDock', question: '是否确定同步订单信息?' },

  async page({ pageNum, pageSize, keyWord, filter }) {
    const { companyId, id: searchUserId, roleId } = userInfo()
    const response = await request('getOrderInfoListDock', {
      companyId,
      searchUserId,
      roleId,
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      statusList: String(filter.statusList ?? ''),
      orderTypeStr: String(filter.orderTypeStr ?? ''),
      orderWayStr: String(filter.orderWay ?? ''),
      isPaidStr: String(filter.isPaidStr ?? ''),
      branchNo: filter.branchInfo?.branchNo ?? '',
      regionNo: filter.regionInfo?.regionNo ?? '',
      businessCode: filter.businessList?.businessCode ?? '',
    })
    const { isStartDeliver, isConfirmReceipt } = response ?? {}
    return rowsOf<DockRow>(response).map((row) => ({ ...row, isStartDeliver, isConfirmReceipt }))
  },

  card: (row) => ({
    ...cardOf(row),
    origin: origins[row.orderWay],
    status: dockStatus(row),
    amount: ['应付金额：', row.payAmount, dockPaid[row.isPaid]],
    time: row.gmtOrder,
  }),
}

const alonePaid: Record<number, string> = { 1: '(未付款)', 2: '(部分结算)', 3: '(已付款)' }

const aloneRows = async (params: object): Promise<AloneRow[]> => {
  return requestList('getOrderInfoListAlone', { ...userParams(), ...params })
}

const alone: Orders<AloneRow> = {
  folder: '/pages/order/orderList_alone',
  filterKey: 'orderSearchInfo',
  number: 'sheetNo',
  changedRowKey: 'editOrderSheetNo',
  prepare: getCompanyConfiguration,

  page: ({ pageNum, pageSize, keyWord, filter, query }) =>
    aloneRows({
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      orderStatusStr: String(filter.statusList ?? ''),
      orderTypeStr: String(filter.orderWay ?? ''),
      receiptStatusStr: String(filter.isPaidStr ?? ''),
      isAcceptStr: String(filter.isAcceptList ?? ''),
      warehouseId: filter.branchInfo?.id ?? '',
      searchSysUserId: filter.businessList?.id ?? '',
      sortSheetNo: query.sortSheetNo,
    }),
  find: (keyWord) => aloneRows({ pageNum: 1, pageSize: 1, keyWord }),

  card: (row) => ({
    ...cardOf(row),
    origin: origins[row.orderType],
    status: aloneStatus(row, store.companyConfig.isOpenAccept),
    amount: ['应付金额：', row.payAmount, alonePaid[row.payStatus]],
    time: row.gmtCreate,
  }),
}

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of company
export const ordersByMode: Record<Mode, Orders<any>> = { dock, alone }
