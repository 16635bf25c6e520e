import { showSuccessToast, showToast } from 'vant'
import { reactive, ref } from 'vue'
import { onShow } from '@/shell/screen'
import type { CustomerRow } from '@/store/customer'
import { take } from '@/store/storage'
import { useMode } from '@/store/user'
import { Denied, tell, useAction } from '@/utils/ask'
import { usePagedList } from '@/utils/lists'
import { signInIfStopped } from '@/utils/stopped'
import { submitPop } from '@/utils/submitPop'
import { customersOf, pageSize, type Rights, type Wanted } from './customers'

/**
 * What all lists of customers share: rows with their actions, and the user's rights, which are asked on every show.
 * `wanted` says what the next page is to hold. A strict list, that of the tab, loads nothing before the rights allow it,
 * and leads to the sign-in when the salesman was stopped.
 */
export function useCustomerList(wanted: () => Wanted, strict = false) {
  const customers = customersOf[useMode()]
  const rights = ref<Rights>()
  let asking: Promise<Rights> | undefined

  async function askRights() {
    asking ??= customers.rights(strict).finally(() => (asking = undefined))
    try {
      rights.value = { ...rights.value, ...(await asking) }
    } catch (error) {
      if (error instanceof Denied) rights.value = undefined
      throw error
    }
  }

  const list = usePagedList(async (page) => {
    if ((strict || customers.rightsFirst) && !rights.value) await askRights()
    const rows = customers.page(page, wanted())
    return strict ? rows.catch(signInIfStopped) : rows
  }, pageSize)

  async function refreshRow(userId: number) {
    const row = await customers.row(userId)
    const old = row && list.rows.find((one) => one.id === row.id)
    if (old) list.replace(old, row)
  }

  onShow(() => {
    const changed = take('refreshItemCustomer')
    if (changed) refreshRow(changed.userId).catch(tell)
    askRights().then(
      async () => {
        if (strict && !list.rows.length && list.state !== 'loading') list.reload()
        Object.assign(rights.value!, await customers.otherRights?.(strict))
      },
      (error) => (error instanceof Denied ? list.deny() : tell(error)),
    )
  })

  const activate = useAction(async (row: CustomerRow, question: string) => {
    if (!rights.value?.activate) return showToast(customers.denial('激活'))
    if (!(await submitPop({ content: question }))) return
    const { msg } = await customers.activate(row)
    showSuccessToast(msg)
    const listed = list.rows.find((one) => one.id === row.id)
    if (listed) list.replace(listed, { ...listed, status: 1 })
  })

  return reactive({ customers, list, rights, activate })
}

export type CustomerList = ReturnType<typeof useCustomerList>
