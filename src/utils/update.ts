/** A newer version of the app: found by the service, fetched and handed to the system. */
import { showToast } from 'vant'
import { reactive } from 'vue'
import { openLink } from '@/platform/apps'
import { isIOS } from '@/platform/device'
import { downloadPackage, installPackage } from '@/platform/installer'
import { cover } from '@/shell/cover'
import { clearStorage, read, write } from '@/store/storage'
import { version as packageVersion } from '../../package.json'
import { ask, Refusal } from './ask'
import { serviceHost } from './request'
import { submitPop } from './submitPop'
import { joined, throttle } from './util'

/** The app's version, as the service is told it and the user reads it. */
export const version = `v${packageVersion}`

export interface NewVersion {
  version: string
  isForcedUpdate: boolean
}

/** The newer version; null when there is none. */
export const findUpdate = (): Promise<NewVersion | null> =>
  ask<NewVersion>('getAutomaticUpgradeInfoDock', { version, isIOS: isIOS ? 1 : 2 }, { errAlert: false }).catch(
    (error) => {
      if (error instanceof Refusal) return null
      throw error
    },
  )

export const installUpdate = joined((found: NewVersion) =>
  isIOS ? openStorePage() : updateAndroidVersion(found.version),
)

const openStorePage = () =>
  openLink(`https://apps.apple.com/cn/app/id${import.meta.env.VITE_APP_STORE_ID}`).catch((error) =>
    console.debug(error),
  )

async function fetchPackage(name: string) {
  const url = `${serviceHost}/vx_admin_app/vx_admin_app_new_${name.replace(/[^\w.-]/g, '')}.apk`
  const wait = reactive({ message: '正在下载', mayLeave: true })
  return cover(() => downloadPackage(url, (percent) => (wait.message = `版本更新,正在下载${percent}% `)), wait)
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

/** What one version has stored may mean something else to the next: after an update everybody signs in anew. */
export function forgetOldVersion() {
  const old = read('appVersion')
  if (old && old !== version) {
    clearStorage()
    showToast({ type: 'success', message: '更新成功,正在前往登录页面...' })
  }
  write('appVersion', version)
}

/** Asks the user about a newer version. Nobody learns that there is none, or that the check failed. */
export const offerUpdate = throttle(
  joined(async () => {
    const found = await findUpdate().catch(() => null)
    if (!found) return
    const question = {
      header: '版本更新',
      content: '有新的版本发布，是否立即进行新版本下载？',
      confirmText: '立即更新',
      cancleText: '稍后进行',
      stays: true,
    }
    if (found.isForcedUpdate || (await submitPop(question))) await installUpdate(found)
  }),
)
