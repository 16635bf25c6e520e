import { shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import { userInfo } from '@/store/user'
import { ask, tell } from './ask'
import { isDenied } from './lists'
import { joined } from './util'

/** What the user's role may do: a flag for each deed. What the service doesn't name is not allowed. */
export type Rights = Record<string, boolean>

/** In a connected company. */
export async function dockRights(): Promise<Rights> {
  const { companyId, roleId } = userInfo()
  return (await ask('getPhonePowerInfoByUserDock', { companyId, roleId })) ?? {}
}

/** In a standalone company, by area: 1 goods, 2 orders, 3 customers, 4 analysis, 7 purchases and stock-in. */
export async function aloneRights(type: 1 | 2 | 3 | 4 | 7): Promise<Rights> {
  const { companyId, roleId } = userInfo()
  return (await ask('getPowerInfoByUserAlone', { companyId, roleId, type, place: 2 })) ?? {}
}

/**
 * What the user may do with the rows of a list that not everybody may see; `load` throws `Denied` for who may not. It is asked
 * on every show: whoever has lost the right sees no rows any more.
 */
export function useRights<Known>(load: () => Promise<Known>) {
  const rights = shallowRef<Known>()
  let isOld = true

  const reload = joined(async () => {
    try {
      rights.value = await load()
      isOld = false
    } catch (error) {
      if (isDenied(error)) rights.value = undefined
      throw error
    }
  })

  return {
    rights,
    /** For a page that has to wait until they are known. */
    async known() {
      if (isOld || !rights.value) await reload()
    },
    /** Has the next page wait for them again. */
    forget() {
      isOld = true
    },
    /** `refills`: a list that is shown without rows loads anew. */
    guard(list: { rows: unknown[]; state: string; deny(): void; find(): unknown }, refills = false) {
      onShow(async () => {
        try {
          await reload()
        } catch (error) {
          return isDenied(error) ? list.deny() : tell(error)
        }
        const isEmpty = !list.rows.length && list.state !== 'loading'
        if (list.state === 'denied' || (refills && isEmpty)) void list.find()
      })
    },
  }
}
