/** Refunds for shortages: orders of which less was delivered than ordered. */

import { requestList, requestReply } from '@/service/api'
import type { ServiceReply } from '@/service/http'
import { toFilterParam } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'
import type { DocumentFlow } from '@/trade/documents/documents'
import { timesOf } from '@/utils/times'

export interface ShortageRow {
  id: number
  sheetNo: string
  gmtCreate: string
  salesmanName: string
  businessName: string
  totalAmount?: number | string
  /** The amount to be refunded. */
  stockoutMoney?: number | string
  goodsCount: number
  goodsNum: number
  /** 1: refunded. */
  isRefund: number | string
  /** 1: online, 2: on delivery, 3: stored value. Only sent for connected companies. */
  payWay?: number
}

interface Shortages extends DocumentFlow<ShortageRow, 'shortageRefunSearch'> {
  folder: '/pages/order/shortageRefund' | '/pages/order/shortageRefund_alone'
  /** The action that the list offers for an order. */
  action(row: ShortageRow): '退款' | '退货' | undefined
  refund(sheetNo: string, options?: { errAlert: false }): Promise<ServiceReply>
  /** Status text of refunded orders. */
  done?: string
}

export const isOpen = (isRefund: unknown) => ['0', '2'].includes(String(isRefund))

const commonParams = () => {
  const { companyId, roleId, id: sysUserId } = userInfo()
  return { companyId, roleId, sysUserId, isDock: true, isShowPayCash: true, fromType: 3 }
}

const dock: Shortages = {
  folder: '/pages/order/shortageRefund',
  filterKey: 'shortageRefunSearch',
  keepsFilter: true,
  number: 'sheetNo',

  async page({ pageNum, pageSize, keyWord, filter }) {
    return requestList('listShortageGoodsRefund', {
      ...commonParams(),
      pageNum,
      pageSize,
      keyWord,
      ...timesOf(filter),
      branchNo: toFilterParam(filter.branchInfo, 'branchNo'),
      orderWayStr: String(filter.orderWay ?? ''),
      payWayStr: String(filter.payWayStr ?? ''),
      orderMan: toFilterParam(filter.businessList, 'businessCode'),
      deptId: toFilterParam(filter.departmentInfo, 'id'),
      orderTypeStr: String(filter.orderTypeStr ?? ''),
      userId: toFilterParam(filter.customerList, 'id'),
      regionNo: toFilterParam(filter.regionInfo, 'regionNo'),
      goodsId: toFilterParam(filter.goodsInfo, 'goodsId'),
    })
  },

  action: ({ isRefund, payWay }) =>
    isOpen(isRefund) ? ({ 1: '退款', 2: '退货', 3: '退款' } as const)[payWay as 1] : undefined,
  refund(sheetNo, options) {
    const { companyId, id: operationId, roleId } = userInfo()
    return requestReply('shortageRefund', { isDock: true, sheetNo, operationId, companyId, roleId }, options)
  },
}

const alone: Shortages = {
  folder: '/pages/order/shortageRefund_alone',
  filterKey: 'shortageRefunSearch',
  keepsFilter: true,
  number: 'sheetNo',
  done: '已退款',

  async page({ pageNum, pageSize, keyWord, filter }) {
    return requestList('shortageRefundList', {
      ...commonParams(),
      pageNum,
      pageSize,
      adminKeyWord: keyWord,
      ...timesOf(filter),
      orderTypeStr: String(filter.orderWay ?? ''),
      searchDeptId: toFilterParam(filter.departmentInfo, 'id'),
      searchUserId: toFilterParam(filter.customerList, 'id'),
      searchRegionId: toFilterParam(filter.regionInfo, 'id'),
      searchGoodsId: toFilterParam(filter.goodsInfo, 'goodsId'),
    })
  },

  action: ({ isRefund }) => (isOpen(isRefund) ? '退款' : undefined),
  refund(sheetNo, options) {
    const { companyId, id: sysUserId } = userInfo()
    return requestReply('confirmRefund', { sheetNo, sysUserId, companyId }, options)
  },
}

export const shortagesByMode: Record<Mode, Shortages> = { dock, alone }
