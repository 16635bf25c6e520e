import { shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import type { FilterKey, StorageKey } from '@/store/storage'
import { tell } from './ask'
import { isDenied, type ListFlow, useList } from './lists'
import { joined } from './util'

interface Guard<Rights> {
  /** What the user may do with the rows. Throws `Denied` when he may not even see them. */
  rights(): Promise<Rights>
  /** Whether the first page waits for the rights. */
  rightsFirst: boolean
  /** Whether a list that is shown without rows loads anew. */
  refills?: boolean
}

/** A list that not everybody may see. The rights are asked on every show: whoever has lost them sees no rows any more. */
export function useGuardedList<
  Row,
  Rights,
  Choice extends object = object,
  Rest extends object = object,
  K extends FilterKey = FilterKey,
  C extends StorageKey = StorageKey,
>(flow: ListFlow<Row, Choice, Rest, K, C> & Guard<Rights>) {
  const rights = shallowRef<Rights>()
  let isOutdated = false

  const askRights = joined(async () => {
    try {
      rights.value = await flow.rights()
      isOutdated = false
    } catch (error) {
      if (isDenied(error)) rights.value = undefined
      throw error
    }
  })

  const list = useList({
    ...flow,
    async page(asked) {
      if (flow.rightsFirst && (isOutdated || !rights.value)) await askRights()
      return flow.page(asked)
    },
  })

  onShow(async () => {
    try {
      await askRights()
    } catch (error) {
      return isDenied(error) ? list.deny() : tell(error)
    }
    const isEmpty = !list.rows.length && list.state !== 'loading'
    if (list.state === 'denied' || (flow.refills && isEmpty)) void list.find()
  })

  return {
    list,
    rights,
    /** Has the next first page wait for the rights again. */
    forget() {
      isOutdated = true
    },
  }
}
