/** Updates of the app: checks for a new version, downloads and installs it. */
import { showToast } from 'vant'
import { reactive } from 'vue'
import { openLink } from '@/platform/apps'
import { isIOS } from '@/platform/device'
import { downloadPackage, installPackage } from '@/platform/installer'
import { askToConfirm } from '@/shell/dialogs'
import { withOverlay } from '@/shell/overlays'
import { clearStorage, read, write } from '@/store/storage'
import { shareRunning, throttle } from '@/utils/timing'
import { version as packageVersion } from '../../package.json'
import { request, ServiceError } from './api'
import { serviceHost } from './http'

/** The version of the app, as sent to the service and shown to the user. */
export const version = `v${packageVersion}`

export interface NewVersion {
  version: string
  isForcedUpdate: boolean
}

/** Returns the newer version, or null if there is none. */
export const findUpdate = (): Promise<NewVersion | null> =>
  request<NewVersion>('getAutomaticUpgradeInfoDock', { version, isIOS: isIOS ? 1 : 2 }, { errAlert: false }).catch(
    (error) => {
      if (error instanceof ServiceError) return null
      throw error
    },
  )

export const installUpdate = shareRunning((update: NewVersion) =>
  isIOS ? openStorePage() : updateAndroidVersion(update.version),
)

const openStorePage = () =>
  openLink(`https://apps.apple.com/cn/app/id${import.meta.env.VITE_APP_STORE_ID}`).catch((error) =>
    console.debug(error),
  )

async function fetchPackage(name: string) {
  const url = `${serviceHost}/vx_admin_app/vx_admin_app_new_${name.replace(/[^\w.-]/g, '')}.apk`
  const overlay = reactive({ message: '正在下载', canLeave: true, stays: true })
  return withOverlay(
    () => downloadPackage(url, (percent) => (overlay.message = `版本更新,正在下载${percent}% `)),
    overlay,
  )
}

async function updateAndroidVersion(name: string) {
  let failure = '更新失败'
  try {
    const file = await fetchPackage(name)
    failure = '安装失败'
    await installPackage(file)
  } catch (error) {
    console.debug(error)
    showToast({ message: failure, duration: 1500 })
  }
}

/** Clears the storage after an update: the new version may use it differently. The user has to sign in again. */
export function forgetOldVersion() {
  const lastVersion = read('appVersion')
  if (lastVersion && lastVersion !== version) {
    clearStorage()
    showToast({ type: 'success', message: '更新成功,正在前往登录页面...' })
  }
  write('appVersion', version)
}

/** Offers a newer version to the user. Shows nothing if there is none or the check fails. */
export const offerUpdate = throttle(
  shareRunning(async () => {
    const update = await findUpdate().catch(() => null)
    if (!update) return
    const dialog = {
      header: '版本更新',
      content: '有新的版本发布，是否立即进行新版本下载？',
      confirmText: '立即更新',
      cancelText: '稍后进行',
      stays: true,
    }
    if (update.isForcedUpdate || (await askToConfirm(dialog))) await installUpdate(update)
  }),
)
