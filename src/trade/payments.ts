/** How customers pay in standalone companies: the ways that the company offers, and the account that takes the money. */
import { ref } from 'vue'
import { pickers, usePicker } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { userInfo } from '@/store/user'
import { ask, askList } from '@/utils/ask'

export interface PaymentType {
  id: number
  receivePaymentName: string
  /** 1 and 2 by a code, 3 from what the customer has paid in advance, 5 the usual one. */
  payType: number
  showPage: string
  isShowOnlinePay: boolean
}

/** The ways to pay for an order. */
export async function paymentTypes(): Promise<PaymentType[]> {
  const { companyId, id: sysUserId } = userInfo()
  const list = await askList<PaymentType>('getReceivePaymentTypeList', { companyId, sysUserId })
  return list.filter((one) => String(one.showPage).split(',').includes('1'))
}

interface Account {
  id: number
  accountName: string
  /** Takes what customers have paid in advance. */
  isMemberStoredDefault?: boolean
}

interface Accounts {
  list: Account[]
  defaultMap?: { orderDefault?: number }
}

const readAccounts = () => ask<Accounts>('getPaymentAccountListAlone', { companyId: userInfo().companyId })

/** The account for orders. */
export async function usualAccount(accounts = readAccounts()) {
  const { list, defaultMap } = await accounts
  return list.find(({ id }) => String(id) === String(defaultMap?.orderDefault))
}

/** The account that takes a payment: that for orders, until the user chooses another. */
export function usePaymentAccount() {
  const account = ref<SearchInfo['paymentAccountInfo']>()
  let accounts: Promise<Accounts> | undefined
  const read = () => {
    accounts ??= readAccounts().catch((error) => {
      accounts = undefined
      throw error
    })
    return accounts
  }
  async function known() {
    const usual = account.value ?? (await usualAccount(read()))
    account.value ??= usual
  }
  known().catch(() => {}) // asked again before a payment
  const pick = usePicker()
  return {
    account,
    /** Comes before a payment, which would go out without an account that is still on its way. */
    known,
    /** That for what customers have paid in advance. */
    stored: async () => (await read()).list.filter((one) => one.isMemberStoredDefault).pop(),
    async choose() {
      const picker = `${pickers.alone}/paymentAccountList` as const
      const { paymentAccountInfo } = await pick(picker, { paymentAccountInfo: account.value })
      if (paymentAccountInfo?.id) account.value = paymentAccountInfo
    },
  }
}
