import { shallowRef } from 'vue'
import { onShow } from '@/shell/screen'
import { userInfo } from '@/store/user'
import { shareRunning } from '@/utils/timing'
import { isAccessDenied, request, ServiceError, showError } from './api'

/** The rights of the user's role. A right that the service doesn't mention is not granted. */
export type Rights = Record<string, boolean>

/**
 * Repeats a failed request once: without the rights, buttons are missing until the screen is opened again. A refused
 * request says nothing about the rights themselves, so it isn't an `AccessDeniedError`.
 */
async function requestRights(...[name, params]: Parameters<typeof request>): Promise<Rights> {
  const rights = await request(name, params, { errAlert: false })
    .catch(() => request(name, params))
    .catch((error) => {
      throw isAccessDenied(error) ? new ServiceError({ status: 300, msg: error.message, data: null }) : error
    })
  return rights ?? {}
}

/** Rights in a connected company. */
export function loadDockRights() {
  const { companyId, roleId } = userInfo()
  return requestRights('getPhonePowerInfoByUserDock', { companyId, roleId })
}

/** Rights in a standalone company, by area: 1 goods, 2 orders, 3 customers, 4 analysis, 7 purchases and stock-in. */
export function loadAloneRights(type: 1 | 2 | 3 | 4 | 7) {
  const { companyId, roleId } = userInfo()
  return requestRights('getPowerInfoByUserAlone', { companyId, roleId, type, place: 2 })
}

/**
 * The rights for a list that not every user may see: `load` throws `AccessDeniedError` if access is denied. The rights
 * are reloaded whenever the list is shown, and without access its rows disappear.
 */
export function useRights<T>(load: () => Promise<T>) {
  const rights = shallowRef<T>()
  let isStale = true

  const reload = shareRunning(async () => {
    try {
      rights.value = await load()
      isStale = false
    } catch (error) {
      if (isAccessDenied(error)) rights.value = undefined
      throw error
    }
  })

  return {
    rights,
    /** Waits until the rights are loaded. For `loadPage`. */
    async waitUntilLoaded() {
      if (isStale || !rights.value) await reload()
    },
    /** Makes the next call of `waitUntilLoaded` load them again. */
    invalidate() {
      isStale = true
    },
    /** Reloads the rights whenever the list is shown. `refills`: the list also reloads if it is empty. */
    reloadOnShow(list: { rows: unknown[]; state: string; denyAccess(): void; search(): unknown }, refills = false) {
      onShow(async () => {
        try {
          await reload()
        } catch (error) {
          return isAccessDenied(error) ? list.denyAccess() : showError(error)
        }
        const isEmpty = !list.rows.length && list.state !== 'loading'
        if (list.state === 'denied' || (refills && isEmpty)) void list.search()
      })
    },
  }
}
