import { ref } from 'vue'
import type { CustomerPart } from '@/pages/customer/customerInfo/editor'
import { useQuery } from '@/shell/screen'
import { back } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { write } from '@/store/storage'
import { store } from '@/store/store'
import { useUnsaved } from '@/utils/unsaved'

/** A few fields of a customer, which the editor has handed over; `keep` hands them back. Nothing is sent from here. */
export function usePart() {
  const part = ref<CustomerPart>({ ...JSON.parse(useQuery().customerInfo!), password: store.customerPassword })
  const settle = useUnsaved(() => part.value)
  function keep() {
    const { password, ...others } = part.value
    store.customerPassword = password
    write('searchInfo', others as SearchInfo)
    settle()
    back()
  }
  return { part, keep, fill: settle.fill }
}
