/** The documents for which one customer still owes something. */
import { computed } from 'vue'
import { useQuery } from '@/shell/screen'
import { type Mode, userInfo } from '@/store/user'
import { ask, rowsOf } from '@/utils/ask'
import { useList } from '@/utils/lists'
import { toCents, toYuan } from '@/utils/money'
import type { Data } from '@/utils/request'

/** Named as standalone companies do. */
export interface Debt {
  sheetNo: string
  gmtCreate: string
  saleManName?: string
  arrearsAmount?: number | string
  amountReceivable?: number | string
  receiptAmount?: number | string
  isRefundOrder?: boolean
}

export interface Debts {
  list: Debt[]
  /** All that the customer has bought, and what he owes of it. */
  totalAmount?: number | string
  arrearsAmount?: number | string
  /** Only standalone companies count them. */
  totalCount?: number
}

const read: Record<Mode, (params: Record<string, unknown>) => Promise<Debts>> = {
  async dock(params) {
    const answer = await ask('getCurrentAccountInfoByCustDock', params)
    const list = rowsOf<Data>(answer).map((row) => ({
      ...row,
      gmtCreate: row.gmtOper,
      arrearsAmount: row.arrearAmount,
      receiptAmount: row.paidAmount,
    }))
    return { ...answer, list }
  },
  alone: (params) => ask('getUserArrearsDocumentsInfoAlone', params),
}

export function useDebts(mode: Mode) {
  const { custNo, userId, orderSheetNo, wholesaleSheetNo } = useQuery()
  const { companyId, id: sysUserId } = userInfo()
  const customer = mode === 'dock' ? { custNo } : { userId }
  const list = useList({
    page: ({ keyWord, pageNum, pageSize }) =>
      read[mode]({ companyId, ...customer, sysUserId, keyWord, pageNum, pageSize, orderSheetNo, wholesaleSheetNo }),
    pageSize: 10,
    by: 'sheetNo',
  })
  void list.find()

  return { list, count: computed(() => list.first.data?.totalCount ?? 0) }
}

export const centsOf = (debts: Debt[]) => debts.reduce((sum, { arrearsAmount }) => sum + toCents(arrearsAmount), 0)

/** What is booked for several debts at once, when the customer pays `amount` for what comes to `total` cents. */
export function receiptOf(debts: Debt[], total: number, amount: string) {
  const difference = total - toCents(amount)
  return {
    isDeduction: difference > 0 ? 2 : 1,
    deductionTotalAmount: difference > 0 ? toYuan(difference) : 0,
    premiumAmount: difference < 0 ? toYuan(-difference) : 0,
    receiptAmountList: debts.map(({ sheetNo, arrearsAmount: receiptAmount }) => ({ sheetNo, receiptAmount })),
  }
}

/** For the screen on which he pays by a code. */
export interface CodeRequest extends ReturnType<typeof receiptOf> {
  businessName: string
  /** Their numbers, joined. */
  sheetNoList: string
  payAmount: string
}
