/** What customers gave back, as the lists of refund orders show it. */
import { sent } from '@/store/searchInfo'
import type { Records, TimeKey } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import type { DocumentCard, DocumentFlow, GoodsEntry, Status } from '@/trade/documents'
import type { RefundOrder } from '@/trade/refundOrder'
import { askList } from '@/utils/ask'
import type { ApiName } from '@/utils/serverice'
import { timesOf } from '@/utils/times'
import { phrase } from '@/utils/util'

export type RefundFilter = Records['refundSearchInfo']

interface Refunds<Row> extends DocumentFlow<Row, 'refundSearchInfo'> {
  folder: '/pages/order/orderList' | '/pages/order/orderList_alone'
  card(row: Row): DocumentCard
  sync?: { api: ApiName; last: TimeKey; question: string }
}

/** Both kinds of company send these. */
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
  5: ['已暂存', 'todo'],
}

/** What both services are told of a filter. */
const common = (filter: Partial<RefundFilter>) => ({
  ...timesOf(filter),
  refundStatusList: filter.refundStatusList ?? [],
  statusStr: String(filter.statusList ?? ''),
  warehouseId: sent(filter.branchInfo, 'id'),
  userId: sent(filter.customerList, 'id'),
  goodsId: sent(filter.goodsInfo, 'goodsId'),
})

const cardOf = ({ refundOrderNo, status, gmtRefund }: RefundRow) => ({
  number: `单号：${refundOrderNo}`,
  status: refundStatuses[status],
  time: gmtRefund,
})

const dock: Refunds<DockRow> = {
  folder: '/pages/order/orderList',
  keep: 'refundSearchInfo',
  number: 'refundOrderNo',
  sync: { api: 'onlineSyncHbRefundOrder', last: 'onlineSyncHbRefundOrder', question: '是否确定同步退货单信息?' },

  async page({ pageNum, pageSize, keyWord, filter }) {
    const { companyId, roleId, id: searchUserId } = userInfo()
    return askList('getRefundOrderInfoListDock', {
      companyId,
      roleId,
      searchUserId,
      pageNum,
      pageSize,
      keyWord,
      ...common(filter),
      deptId: sent(filter.departmentInfo, 'id'),
      regionNo: sent(filter.regionInfo, 'regionNo'),
      sysUserId: sent(filter.businessList, 'id'),
    })
  },

  card: (row) => ({
    ...cardOf(row),
    partner: row.custName,
    contact: row.userPhone,
    amount: ['退款金额：', row.refundTotalAmount],
    kinds: row.goodsCount,
    pieces: row.goodsNum,
    person: row.sysUserName,
  }),
}

const alone: Refunds<AloneRow> = {
  folder: '/pages/order/orderList_alone',
  keep: 'refundSearchInfo',
  number: 'refundOrderNo',

  async page({ pageNum, pageSize, keyWord, filter }) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    return askList('getRefundOrderInfoListAlone', {
      companyId,
      roleId,
      sysUserId,
      pageNum,
      pageSize,
      keyWord,
      ...common(filter),
      searchDeptId: sent(filter.departmentInfo, 'id'),
      regionId: sent(filter.regionInfo, 'id'),
      searchSysId: sent(filter.businessList, 'id'),
    })
  },

  card: (row) => ({
    ...cardOf(row),
    partner: row.businessName,
    contact: row.mobile,
    amount: ['退款金额：', row.refundAmount],
    kinds: row.typeCount,
    pieces: row.refundNum,
    person: row.reviewName,
  }),
}

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of company
export const refundsOf: Record<Mode, Refunds<any>> = { dock, alone }

/** What came back, but for lines without a quantity. */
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
