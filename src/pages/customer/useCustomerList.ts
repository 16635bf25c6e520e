import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, shallowRef } from 'vue'
import { useAction } from '@/composables/actions'
import { useList } from '@/composables/lists'
import { signInIfDisabled } from '@/service/disabledSalesman'
import { useRights } from '@/service/rights'
import { askToConfirm } from '@/shell/dialogs'
import { onShow } from '@/shell/screen'
import type { CustomerRow } from '@/store/customer'
import { write } from '@/store/storage'
import { useMode } from '@/store/user'
import { type CustomerRights, customerApis, type GetPosition } from './customers'

/**
 * The rows, actions and rights that all customer lists share. The rights are reloaded every time the screen is shown.
 * On the customer tab (`isTab`), no customers are loaded without the right to see them, and disabled salesmen have to
 * sign in again.
 */
export function useCustomerList(
  options: { filterKey?: 'customerSearchInfo'; keyWord?: string; initial?: { getPosition: GetPosition } },
  isTab = false,
) {
  const api = customerApis[useMode()]
  const { rights, waitUntilLoaded, reloadOnShow } = useRights(() => api.loadRights(isTab))
  const list = useList({
    ...options,
    async loadPage(query): Promise<CustomerRow[]> {
      if (isTab || api.needsRightsToLoad) await waitUntilLoaded()
      const rows = api.loadPage(query, options.filterKey && query.filter)
      return isTab ? rows.catch((error) => signInIfDisabled(error, true)) : rows
    },
    pageSize: 10,
    changedRowKey: 'refreshItemCustomer',
    async loadRow({ userId }): Promise<CustomerRow | undefined> {
      if (options.filterKey) write('refreshList', false) // set after changes to addresses, which aren't in the list
      const row = await api.loadRow(userId)
      const old = list.rows.find(({ id }) => id === row?.id)
      return row && { ...row, distance: row.distance ?? old?.distance } // a single row is loaded without the position
    },
  })
  reloadOnShow(list, isTab)
  list.search()

  const otherRights = shallowRef<Partial<CustomerRights>>()
  onShow(async () => {
    otherRights.value = await api.loadOtherRights?.()
  })

  const activate = useAction(async (row: CustomerRow, question: string) => {
    if (!rights.value?.activate) return showToast(api.deniedText('激活'))
    if (!(await askToConfirm({ content: question }))) return
    const { msg } = await api.activate(row)
    showSuccessToast(msg)
    list.replaceRow({ ...row, status: 1 })
  })

  const allRights = computed(() => rights.value && { ...rights.value, ...otherRights.value })
  return reactive({
    api,
    list,
    rights: allRights,
    canAdd: computed(() => (!isTab && api.anyoneCanAdd) || allRights.value?.add),
    activate,
  })
}

export type CustomerList = ReturnType<typeof useCustomerList>
