import { ref } from 'vue'
import { useUnsaved } from '@/composables/unsaved'
import type { CustomerPart } from '@/pages/customer/customerInfo/editor'
import { useQuery } from '@/shell/screen'
import { back } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { write } from '@/store/storage'
import { store } from '@/store/store'

/** The customer fields that a screen edits. `apply` returns them to the customer form, which saves them later. */
export function usePart() {
  const part = ref<CustomerPart>({ ...JSON.parse(useQuery().customerInfo!), password: store.customerPassword })
  const markSaved = useUnsaved(() => part.value)
  function apply() {
    const { password, ...others } = part.value
    store.customerPassword = password
    write('searchInfo', others as SearchInfo)
    markSaved()
    back()
  }
  return { part, apply, fill: markSaved.fill }
}
