/** Lists of customer returns in both modes. The service calls them refund orders. */

import { requestList } from '@/service/api'
import type { ApiName } from '@/service/endpoints'
import { toFilterParam } from '@/store/searchInfo'
import type { Records, TimeKey } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import type { DocumentCard, DocumentFlow, GoodsEntry, Status } from '@/trade/documents/documents'
import type { RefundOrder } from '@/trade/documents/refundOrder'
import { phrase } from '@/utils/text'
import { timesOf } from '@/utils/times'

export type RefundFilter = Records['refundSearchInfo']

interface Refunds<Row> extends DocumentFlow<Row, 'refundSearchInfo'> {
  folder: '/pages/order/orderList' | '/pages/order/orderList_alone'
  card(row: Row): DocumentCard
  sync?: { api: ApiName; last: TimeKey; question: string }
}

/** Fields that both APIs send. */
interface RefundRow {
  refundOrderNo: string
  status: number
  gmtRefund: string
}

interface DockRow extends RefundRow {
  sysUserName: string
  custName: string
  userPhone: string
  refundTotalAmount: number
  goodsCount: number
  goodsNum: number
}

interface AloneRow extends RefundRow {
  reviewName: string
  businessName: string
  mobile: string
  refundAmount: number
  typeCount: number
  refundNum: number
}

export const refundStatuses: Record<number, Status> = {
  1: ['待审核', 'todo'],
  2: ['已审核', 'good'],
  3: ['已驳回', 'bad'],
}
export const aloneRefundStatuses: typeof refundStatuses = { ...refundStatuses, 5: ['已暂存', 'todo'] }

/** Filter parameters that both APIs share. */
const commonParams = (filter: Partial<RefundFilter>) => ({
  ...timesOf(filter),
  refundStatusList: filter.refundStatusList ?? [],
  statusStr: String(filter.statusList ?? ''),
  warehouseId: toFilterParam(filter.branchInfo, 'id'),
  userId: toFilterParam(filter.customerList, 'id'),
  goodsId: toFilterParam(filter.goodsInfo, 'goodsId'),
})

const cardOf = ({ refundOrderNo, gmtRefund }: RefundRow) => ({
  number: `单号：${refundOrderNo}`,
  time: gmtRefund,
})

const dock: Refunds<DockRow> = {
  folder: '/pages/order/orderList',
  filterKey: 'refundSearchInfo',
  number: 'refundOrderNo',
  sync: { api: 'onlineSyncHbRefundOrder', last: 'onlineSyncHbRefundOrder', question: '是否确定同步退货单信息?' },

  async page({ pageNum, pageSize, keyWord, filter }) {
    const { companyId, roleId, id: searchUserId } = userInfo()
    return requestList('getRefundOrderInfoListDock', {
      companyId,
      roleId,
      searchUserId,
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      deptId: toFilterParam(filter.departmentInfo, 'id'),
      regionNo: toFilterParam(filter.regionInfo, 'regionNo'),
      sysUserId: toFilterParam(filter.businessList, 'id'),
    })
  },

  card: (row) => ({
    ...cardOf(row),
    partner: row.custName,
    status: refundStatuses[row.status],
    contact: row.userPhone,
    amount: ['退款金额：', row.refundTotalAmount],
    kinds: row.goodsCount,
    pieces: row.goodsNum,
    person: row.sysUserName,
  }),
}

const alone: Refunds<AloneRow> = {
  folder: '/pages/order/orderList_alone',
  filterKey: 'refundSearchInfo',
  number: 'refundOrderNo',

  async page({ pageNum, pageSize, keyWord, filter }) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    return requestList('getRefundOrderInfoListAlone', {
      companyId,
      roleId,
      sysUserId,
      pageNum,
      pageSize,
      keyWord,
      ...commonParams(filter),
      searchDeptId: toFilterParam(filter.departmentInfo, 'id'),
      regionId: toFilterParam(filter.regionInfo, 'id'),
      searchSysId: toFilterParam(filter.businessList, 'id'),
    })
  },

  card: (row) => ({
    ...cardOf(row),
    partner: row.businessName,
    status: aloneRefundStatuses[row.status],
    contact: row.mobile,
    amount: ['退款金额：', row.refundAmount],
    kinds: row.typeCount,
    pieces: row.refundNum,
    person: row.reviewName,
  }),
}

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of company
export const refundsByMode: Record<Mode, Refunds<any>> = { dock, alone }

/** The returned goods, without lines that have no quantity. */
export const refundGoods = ({ lines }: RefundOrder): GoodsEntry[] =>
  lines
    .filter(({ num }) => Number(num))
    .map((line) => ({
      goodsName: line.goodsName,
      picture: line.imageUrl,
      counts: [[phrase`${line.goodsUnit} 数量：`, line.num]],
      price: line.price,
      amount: line.amount,
      notes: line.barcode ? [`条码：${line.barcode}`] : [],
    }))
