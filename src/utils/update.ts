/** A newer version of the app: found by the service, fetched and handed to the system. */
import { showConfirmDialog, showLoadingToast, showToast } from 'vant'
import { openLink } from '@/platform/apps'
import { isIOS } from '@/platform/device'
import { downloadPackage, installPackage } from '@/platform/installer'
import { relaunch } from '@/shell/stack'
import { version } from '@/store/constants'
import { clearStorage } from '@/store/storage'
import { ask, Refusal } from './ask'
import { serviceHost } from './request'
import { throttle } from './util'

interface NewVersion {
  version: string
  isForcedUpdate: boolean
}

/** The newer version, if there is one. */
export const findUpdate = () =>
  ask<NewVersion>('getAutomaticUpgradeInfoDock', { version, isIOS: isIOS ? 1 : 2 }, { errAlert: false }).catch(
    (error) => {
      if (!(error instanceof Refusal)) throw error
    },
  )

export const installUpdate = (found: NewVersion) => (isIOS ? openStorePage() : updateAndroidVersion(found.version))

const openStorePage = () =>
  openLink(`https://apps.apple.com/cn/app/id${import.meta.env.VITE_APP_STORE_ID}`).catch((error) =>
    console.debug(error),
  )

async function updateAndroidVersion(name: string) {
  const url = `${serviceHost}/vx_admin_app/vx_admin_app_new_${name.replace(/[^\w.-]/g, '')}.apk`
  const waiting = showLoadingToast({ message: '正在下载', forbidClick: true, duration: 0 })
  let file: string
  try {
    file = await downloadPackage(url, (percent) => (waiting.message = `版本更新,正在下载${percent}% `))
  } catch {
    return showToast({ message: '更新失败', duration: 1500 })
  } finally {
    waiting.close()
  }
  try {
    await installPackage(file)
  } catch {
    return showToast({ message: '安装失败', duration: 1500 })
  }
  clearStorage()
  showToast({ type: 'success', message: '更新成功,正在前往登录页面...' })
  relaunch('/pages/login/loginIndex')
}

/** Asks the user about a newer version. Nobody learns that there is none, or that the check failed. */
export const offerUpdate = throttle(async () => {
  const found = await findUpdate().catch(() => undefined)
  if (!found) return
  const wanted =
    found.isForcedUpdate ||
    (await showConfirmDialog({
      title: '版本更新',
      message: '有新的版本发布，是否立即进行新版本下载？',
      confirmButtonText: '立即更新',
      cancelButtonText: '稍后进行',
    }).then(
      () => true,
      () => false,
    ))
  if (wanted) await installUpdate(found)
})
