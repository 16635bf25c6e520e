/** Payments by customers of standalone companies: the payment types, and the accounts that receive the money. */
import { ref } from 'vue'
import { NoResponseError, request, requestList, showError } from '@/service/api'
import { pickers, usePicker } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { userInfo, userParams } from '@/store/user'

/**
 * Values of `payType`, and of `payWay` in payments, but not in orders. WeChat and Alipay are paid by QR code, `prepaid`
 * from the customer's balance.
 */
export const payTypes = { weChat: 1, alipay: 2, prepaid: 3, cash: 5, nothingDue: 6 } as const

export interface PaymentType {
  id: number
  receivePaymentName: string
  payType: number
  showPage: string
  isShowOnlinePay: boolean
}

/** The payment types for orders: those with 1 in `showPage`. */
export async function paymentTypes(): Promise<PaymentType[]> {
  const list = await requestList<PaymentType>('getReceivePaymentTypeList', userParams())
  return list.filter((type) => String(type.showPage).split(',').includes('1'))
}

interface Account {
  id: number
  accountName: string
  /** The account for prepaid balances. */
  isMemberStoredDefault?: boolean
}

interface Accounts {
  list?: Account[]
  defaultMap?: { orderDefault?: number }
}

async function loadAccounts(): Promise<Accounts> {
  return (await request('getPaymentAccountListAlone', { companyId: userInfo().companyId })) ?? {}
}

/** The default account for orders. */
export async function findDefaultAccount(accounts = loadAccounts()) {
  const { list, defaultMap } = await accounts
  return list?.find(({ id }) => String(id) === String(defaultMap?.orderDefault))
}

/** The account that receives a payment: the default one for orders, until the user selects another. */
export function usePaymentAccount() {
  const account = ref<SearchInfo['paymentAccountInfo']>()
  let accounts: Promise<Accounts> | undefined
  const getAccounts = () => {
    accounts ??= loadAccounts().catch((error) => {
      accounts = undefined
      throw error
    })
    return accounts
  }
  async function waitForAccount() {
    if (account.value) return
    try {
      const defaultAccount = await findDefaultAccount(getAccounts())
      account.value ??= defaultAccount
    } catch (error) {
      if (error instanceof NoResponseError) throw error
      showError(error) // an account isn't required
    }
  }
  waitForAccount().catch(() => {}) // retried before a payment
  const pick = usePicker()
  return {
    account,
    /** Call before a payment: waits until the default account is loaded. */
    waitForAccount,
    /** Returns the account for prepaid balances. */
    loadPrepaidAccount: async () => (await getAccounts()).list?.filter((item) => item.isMemberStoredDefault).pop(),
    async choose() {
      const picker = `${pickers.alone}/paymentAccountList` as const
      const { paymentAccountInfo } = await pick(picker, { paymentAccountInfo: account.value })
      if (paymentAccountInfo?.id) account.value = paymentAccountInfo
    },
  }
}
