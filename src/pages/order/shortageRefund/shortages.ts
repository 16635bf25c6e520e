/** Orders of which less was delivered than was ordered: the customer gets money back for the rest. */
import { sent } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'
import type { DocumentFlow } from '@/trade/documents'
import { askList, askReply } from '@/utils/ask'
import type { ServiceReply } from '@/utils/request'
import { timesOf } from '@/utils/times'

export interface ShortageRow {
  id: number
  sheetNo: string
  gmtCreate: string
  salesmanName: string
  businessName: string
  totalAmount?: number | string
  /** What the customer gets back. */
  stockoutMoney?: number | string
  goodsCount: number
  goodsNum: number
  /** 1 refunded. */
  isRefund: number | string
  /** 1 online, 2 on delivery, 3 stored value. Only connected companies tell it. */
  payWay?: number
}

interface Shortages extends DocumentFlow<ShortageRow, 'shortageRefunSearch'> {
  folder: '/pages/order/shortageRefund' | '/pages/order/shortageRefund_alone'
  /** What can be done with an order in the list. */
  deed(row: ShortageRow): '退款' | '退货' | undefined
  refund(sheetNo: string, options?: { errAlert: false }): Promise<ServiceReply>
  /** What stands in place of the deed once it is done. */
  done?: string
}

export const isOpen = (isRefund: unknown) => ['0', '2'].includes(String(isRefund))

const common = () => {
  const { companyId, roleId, id: sysUserId } = userInfo()
  return { companyId, roleId, sysUserId, isDock: true, isShowPayCash: true, fromType: 3 }
}

const dock: Shortages = {
  folder: '/pages/order/shortageRefund',
  keep: 'shortageRefunSearch',
  lasts: true,
  number: 'sheetNo',

  async page({ pageNum, pageSize, keyWord, filter }) {
    return askList('listShortageGoodsRefund', {
      ...common(),
      pageNum,
      pageSize,
      keyWord,
      ...timesOf(filter),
      branchNo: sent(filter.branchInfo, 'branchNo'),
      orderWayStr: String(filter.orderWay ?? ''),
      payWayStr: String(filter.payWayStr ?? ''),
      orderMan: sent(filter.businessList, 'businessCode'),
      deptId: sent(filter.departmentInfo, 'id'),
      orderTypeStr: String(filter.orderTypeStr ?? ''),
      userId: sent(filter.customerList, 'id'),
      regionNo: sent(filter.regionInfo, 'regionNo'),
      goodsId: sent(filter.goodsInfo, 'goodsId'),
    })
  },

  deed: ({ isRefund, payWay }) =>
    isOpen(isRefund) ? ({ 1: '退款', 2: '退货', 3: '退款' } as const)[payWay as 1] : undefined,
  refund(sheetNo, options) {
    const { companyId, id: operationId, roleId } = userInfo()
    return askReply('shortageRefund', { isDock: true, sheetNo, operationId, companyId, roleId }, options)
  },
}

const alone: Shortages = {
  folder: '/pages/order/shortageRefund_alone',
  keep: 'shortageRefunSearch',
  lasts: true,
  number: 'sheetNo',
  done: '已退款',

  async page({ pageNum, pageSize, keyWord, filter }) {
    return askList('shortageRefundList', {
      ...common(),
      pageNum,
      pageSize,
      adminKeyWord: keyWord,
      ...timesOf(filter),
      orderTypeStr: String(filter.orderWay ?? ''),
      searchDeptId: sent(filter.departmentInfo, 'id'),
      searchUserId: sent(filter.customerList, 'id'),
      searchRegionId: sent(filter.regionInfo, 'id'),
      searchGoodsId: sent(filter.goodsInfo, 'goodsId'),
    })
  },

  deed: ({ isRefund }) => (isOpen(isRefund) ? '退款' : undefined),
  refund(sheetNo, options) {
    const { companyId, id: sysUserId } = userInfo()
    return askReply('confirmRefund', { sheetNo, sysUserId, companyId }, options)
  },
}

export const shortagesOf: Record<Mode, Shortages> = { dock, alone }
