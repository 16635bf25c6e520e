/** Customers with debts, in connected (`dock`) and standalone (`alone`) companies. */

import type { ListQuery } from '@/composables/lists'
import { request, rowsOf } from '@/service/api'
import type { Data } from '@/service/http'
import type { Page } from '@/shell/routes'
import type { Query } from '@/shell/stack'
import { showsPlainAmounts } from '@/store/companySwitches'
import { custLevelTag } from '@/store/customer'
import type { Records } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'

export type AccountFilter = Records['contactAccountSearchInfo']

/** A customer with debts. */
export interface Account {
  custNo: string
  userId?: number
  businessName: string
  level?: string
  realName?: string
  mobile?: string
  saleManName?: string
  /** The credit limit or the prepaid balance, with its label. */
  credit: [label: string, yuan?: number | string]
  arrearsAmount?: number | string
  notPayDays?: number
  lastPaid?: string
  lastAmount?: number | string
}

type AccountQuery = ListQuery<object, 'contactAccountSearchInfo'>

interface AccountApi {
  /** The screen with the filter. */
  filterPage: Page
  loadPage(query: AccountQuery): Promise<{ list: Account[]; total?: number | string; count?: number }>
  detail(account: Account): [page: Page, query: Query]
  /** Totals above this are shown in units of 10,000. */
  maxPlainAmount(): number
}

const commonParams = ({ pageNum, pageSize, keyWord, filter }: AccountQuery) => {
  const { companyId, roleId, id: sysUserId } = userInfo()
  return {
    companyId,
    roleId,
    sysUserId,
    keyWord,
    pageNum,
    pageSize,
    statusStr: String(filter.statusList ?? ''),
    userOrigin: String(filter.orderWay ?? ''),
    deptId: filter.departmentInfo?.id ?? '',
  }
}

const dock: AccountApi = {
  filterPage: '/pages/home/contactAccount/contactAccountSearch',
  maxPlainAmount: () => (showsPlainAmounts() ? Number.POSITIVE_INFINITY : 10000),

  async loadPage(query) {
    const { filter } = query
    const response = await request('getCurrentAccountInfoListDock', {
      ...commonParams(query),
      custTypeStr: String(filter.customerTypeStr ?? ''),
      isPaidStr: '',
      payWayStr: '',
      branchNo: filter.branchInfo?.branchNo ?? '',
      businessCode: filter.businessList?.businessCode ?? '',
      custLevel: filter.priceInfo?.value ?? '',
      regionNo: filter.regionInfo?.regionNo ?? '',
      supTypeNo: filter.customerTypeInfo?.supTypeNo ?? '',
    })
    const list = rowsOf<Data>(response).map((row) => ({
      ...row,
      level: custLevelTag(row.custLevel),
      credit: ['信誉度：', row.creditAmt],
      lastPaid: row.gmtPay,
      lastAmount: row.paidAmount,
    }))
    return { list, total: response?.arrearsTotalAmount, count: response?.arrearsCustNum }
  },
  detail: ({ custNo, businessName }) => ['/pages/home/contactAccount/contactAccountInfo', { custNo, businessName }],
}

const alone: AccountApi = {
  filterPage: '/pages/home/contactAccount_alone/contactAccountSearch',
  maxPlainAmount: () => 10000,

  async loadPage(query) {
    const { filter } = query
    const response = await request('getCurrentAccountInfoListAlone', {
      ...commonParams(query),
      warehouseId: filter.branchInfo?.id ?? '',
      searchSysUserId: filter.businessList?.id ?? '',
      LevelId: filter.priceInfo?.id ?? '',
      regionId: filter.regionInfo?.id ?? '',
    })
    const list = rowsOf<Data>(response).map((row) => ({
      ...row,
      level: row.levelName,
      credit: ['储值余额：', row.balance],
      lastPaid: row.gmtReceipt,
      lastAmount: row.receiptAmount,
    }))
    return { list, total: response?.arrearsTotalAmount, count: response?.arrearsUserNum }
  },
  detail: ({ custNo, businessName, userId }) => [
    '/pages/home/contactAccount_alone/contactAccountInfo',
    { custNo, businessName, userId },
  ],
}

export const accountApis: Record<Mode, AccountApi> = { dock, alone }
