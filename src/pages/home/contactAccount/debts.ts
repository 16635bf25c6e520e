/** The unpaid documents of one customer. */
import { computed } from 'vue'
import { useList } from '@/composables/lists'
import { request, rowsOf } from '@/service/api'
import type { Data } from '@/service/http'
import { useQuery } from '@/shell/screen'
import { type Mode, userParams } from '@/store/user'
import { toCents, toYuan } from '@/utils/money'

/** Uses the field names of standalone companies. */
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
  /** The total sales to the customer, and the part that is still unpaid. */
  totalAmount?: number | string
  arrearsAmount?: number | string
  /** The number of documents, only in standalone companies. */
  totalCount?: number
}

const loaders: Record<Mode, (params: Record<string, unknown>) => Promise<Debts>> = {
  async dock(params) {
    const response = await request('getCurrentAccountInfoByCustDock', params)
    const list = rowsOf<Data>(response).map((row) => ({
      ...row,
      gmtCreate: row.gmtOper,
      arrearsAmount: row.arrearAmount,
      receiptAmount: row.paidAmount,
    }))
    return { ...response, list }
  },
  alone: (params) => request('getUserArrearsDocumentsInfoAlone', params),
}

export function useDebts(mode: Mode) {
  const { custNo, userId, orderSheetNo, wholesaleSheetNo } = useQuery()
  const customer = mode === 'dock' ? { custNo } : { userId }
  const list = useList({
    loadPage: ({ keyWord, pageNum, pageSize }) =>
      loaders[mode]({ ...userParams(), ...customer, keyWord, pageNum, pageSize, orderSheetNo, wholesaleSheetNo }),
    pageSize: 10,
    rowKey: 'sheetNo',
  })
  list.search()

  return { list, count: computed(() => list.firstPage.data?.totalCount ?? 0) }
}

export const centsOf = (debts: Debt[]) => debts.reduce((sum, { arrearsAmount }) => sum + toCents(arrearsAmount), 0)

/** Parameters for the payment of several debts. `total` is their sum in cents, `amount` what the customer pays. */
export function toReceiptParams(debts: Debt[], total: number, amount: string) {
  const difference = total - toCents(amount)
  return {
    isDeduction: difference > 0 ? 2 : 1,
    deductionTotalAmount: difference > 0 ? toYuan(difference) : 0,
    premiumAmount: difference < 0 ? toYuan(-difference) : 0,
    receiptAmountList: debts.map(({ sheetNo, arrearsAmount: receiptAmount }) => ({ sheetNo, receiptAmount })),
  }
}

/** Parameters of the screen with the payment code. */
export interface CodeRequest extends ReturnType<typeof toReceiptParams> {
  businessName: string
  /** The numbers of the documents, separated by commas. */
  sheetNoList: string
  payAmount: string
}
