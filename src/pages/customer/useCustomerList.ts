import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import type { CustomerRow } from '@/store/customer'
import { take } from '@/store/storage'
import { useMode } from '@/store/user'
import { tell, useAction } from '@/utils/ask'
import { useGuardedList } from '@/utils/guarded'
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
  const { list, rights } = useGuardedList({
    rights: () => customers.rights(strict),
    rightsFirst: strict || customers.rightsFirst,
    page(page) {
      const rows = customers.page(page, wanted())
      return strict ? rows.catch(signInIfStopped) : rows
    },
    pageSize,
    refills: strict,
  })

  const otherRights = shallowRef<Partial<Rights>>()
  onShow(async () => {
    const changed = take('refreshItemCustomer')
    if (changed) customers.row(changed.userId).then(list.update, tell)
    otherRights.value = await customers.otherRights?.(strict)
  })

  const activate = useAction(async (row: CustomerRow, question: string) => {
    if (!rights.value?.activate) return showToast(customers.denial('激活'))
    if (!(await submitPop({ content: question }))) return
    const { msg } = await customers.activate(row)
    showSuccessToast(msg)
    list.update({ ...row, status: 1 })
  })

  return reactive({
    customers,
    list,
    rights: computed(() => rights.value && { ...rights.value, ...otherRights.value }),
    activate,
  })
}

export type CustomerList = ReturnType<typeof useCustomerList>
