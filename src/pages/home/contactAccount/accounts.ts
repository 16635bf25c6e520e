/** What customers owe, as both kinds of company tell it. */
import type { Page } from '@/shell/routes'
import type { Query } from '@/shell/stack'
import { computedPlainAmountCompanyId } from '@/store/companySwitches'
import { custLevelTag } from '@/store/customer'
import type { Records } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import { ask, rowsOf } from '@/utils/ask'
import type { Asked } from '@/utils/lists'
import type { Data } from '@/utils/request'

export type AccountFilter = Records['contactAccountSearchInfo']

/** A customer who owes something. */
export interface Account {
  custNo: string
  userId?: number
  businessName: string
  level?: string
  realName?: string
  mobile?: string
  saleManName?: string
  /** His credit, or what he has paid in advance. */
  credit: [label: string, yuan?: number | string]
  arrearsAmount?: number | string
  notPayDays?: number
  lastPaid?: string
  lastAmount?: number | string
}

type Wanted = Asked<object, 'contactAccountSearchInfo'>

interface Accounts {
  filter: Page
  page(wanted: Wanted): Promise<{ list: Account[]; total?: number | string; count?: number }>
  detail(account: Account): [page: Page, query: Query]
  /** Above this totals are told in units of 10000. */
  most(): number
}

const common = ({ pageNum, pageSize, keyWord, filter }: Wanted) => {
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

const dock: Accounts = {
  filter: '/pages/home/contactAccount/contactAccountSearch',
  most: () => (computedPlainAmountCompanyId() ? Number.POSITIVE_INFINITY : 10000),

  async page(wanted) {
    const { filter } = wanted
    const answer = await ask('getCurrentAccountInfoListDock', {
      ...common(wanted),
      custTypeStr: String(filter.customerTypeStr ?? ''),
      isPaidStr: '',
      payWayStr: '',
      branchNo: filter.branchInfo?.branchNo ?? '',
      businessCode: filter.businessList?.businessCode ?? '',
      custLevel: filter.priceInfo?.value ?? '',
      regionNo: filter.regionInfo?.regionNo ?? '',
      supTypeNo: filter.customerTypeInfo?.supTypeNo ?? '',
    })
    const list = rowsOf<Data>(answer).map((row) => ({
      ...row,
      level: custLevelTag(row.custLevel),
      credit: ['信誉度：', row.creditAmt],
      lastPaid: row.gmtPay,
      lastAmount: row.paidAmount,
    }))
    return { list, total: answer.arrearsTotalAmount, count: answer.arrearsCustNum }
  },
  detail: ({ custNo, businessName }) => ['/pages/home/contactAccount/contactAccountInfo', { custNo, businessName }],
}

const alone: Accounts = {
  filter: '/pages/home/contactAccount_alone/contactAccountSearch',
  most: () => 10000,

  async page(wanted) {
    const { filter } = wanted
    const answer = await ask('getCurrentAccountInfoListAlone', {
      ...common(wanted),
      warehouseId: filter.branchInfo?.id ?? '',
      searchSysUserId: filter.businessList?.id ?? '',
      LevelId: filter.priceInfo?.id ?? '',
      regionId: filter.regionInfo?.id ?? '',
    })
    const list = rowsOf<Data>(answer).map((row) => ({
      ...row,
      level: row.levelName,
      credit: ['储值余额：', row.balance],
      lastPaid: row.gmtReceipt,
      lastAmount: row.receiptAmount,
    }))
    return { list, total: answer.arrearsTotalAmount, count: answer.arrearsUserNum }
  },
  detail: ({ custNo, businessName, userId }) => [
    '/pages/home/contactAccount_alone/contactAccountInfo',
    { custNo, businessName, userId },
  ],
}

export const accountsOf: Record<Mode, Accounts> = { dock, alone }
