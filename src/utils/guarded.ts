import { shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import { Denied, tell } from './ask'
import { usePagedList } from './lists'
import { joined } from './util'

interface Guarded<Row, Rights> {
  /** What the user may do with the rows. Throws `Denied` when he may not even see them. */
  rights(): Promise<Rights>
  /** Whether the first page waits for the rights. */
  rightsFirst: boolean
  page(pageNum: number): Promise<Row[]>
  pageSize: number
  /** What tells rows apart. */
  by?: string
  /** Whether a list that is shown without rows loads anew. */
  refills?: boolean
}

/** A list that not everybody may see. The rights are asked on every show: whoever has lost them sees no rows any more. */
export function useGuardedList<Row, Rights>(guarded: Guarded<Row, Rights>) {
  const rights = shallowRef<Rights>()
  let isOutdated = false

  const askRights = joined(async () => {
    try {
      rights.value = await guarded.rights()
      isOutdated = false
    } catch (error) {
      if (error instanceof Denied) rights.value = undefined
      throw error
    }
  })

  const list = usePagedList(
    async (pageNum) => {
      if (guarded.rightsFirst && (isOutdated || !rights.value)) await askRights()
      return guarded.page(pageNum)
    },
    guarded.pageSize,
    guarded.by,
  )

  onShow(async () => {
    try {
      await askRights()
    } catch (error) {
      return error instanceof Denied ? list.deny() : tell(error)
    }
    const isEmpty = !list.rows.length && list.state !== 'loading'
    if (list.state === 'denied' || (guarded.refills && isEmpty)) void list.reload()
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
