import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import type { CustomerRow } from '@/store/customer'
import { useMode } from '@/store/user'
import { useAction } from '@/utils/ask'
import { useList } from '@/utils/lists'
import { useRights } from '@/utils/rights'
import { signInIfStopped } from '@/utils/stopped'
import { submitPop } from '@/utils/submitPop'
import { customersOf, type Place, type Rights } from './customers'

/**
 * What all lists of customers share: rows with their actions, and the user's rights, which are asked on every show. `own` says
 * what the list begins with. A strict list, that of the tab, loads nothing before the rights allow it, and leads to the
 * sign-in when the salesman was stopped.
 */
export function useCustomerList(
  own: { keep?: 'customerSearchInfo'; keyWord?: string; choice?: { place: Place } },
  strict = false,
) {
  const customers = customersOf[useMode()]
  const { rights, known, guard } = useRights(() => customers.rights(strict))
  const list = useList({
    ...own,
    async page(asked): Promise<CustomerRow[]> {
      if (strict || customers.rightsFirst) await known()
      const rows = customers.page(asked, own.keep && asked.filter)
      return strict ? rows.catch((error) => signInIfStopped(error, true)) : rows
    },
    pageSize: 10,
    changed: 'refreshItemCustomer',
    async row({ userId }): Promise<CustomerRow | undefined> {
      const row = await customers.row(userId)
      const old = list.rows.find(({ id }) => id === row?.id)
      return row && { ...row, distance: row.distance ?? old?.distance } // which only whole pages tell
    },
  })
  guard(list, strict)
  void list.find()

  const otherRights = shallowRef<Partial<Rights>>()
  onShow(async () => {
    otherRights.value = await customers.otherRights?.()
  })

  const activate = useAction(async (row: CustomerRow, question: string) => {
    if (!rights.value?.activate) return showToast(customers.denial('激活'))
    if (!(await submitPop({ content: question }))) return
    const { msg } = await customers.activate(row)
    showSuccessToast(msg)
    list.update({ ...row, status: 1 })
  })

  const allRights = computed(() => rights.value && { ...rights.value, ...otherRights.value })
  return reactive({
    customers,
    list,
    rights: allRights,
    mayAdd: computed(() => (!strict && customers.everybodyAdds) || allRights.value?.add),
    activate,
  })
}

export type CustomerList = ReturnType<typeof useCustomerList>
