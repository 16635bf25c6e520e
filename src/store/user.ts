import { isTab } from '@/shell/routes'
import { useScreen } from '@/shell/screen'
import { read, type UserInfo } from './storage'

/** An empty record when nobody is signed in. */
export const userInfo = () => read('zqSysUserInfo') ?? ({} as Partial<UserInfo> as UserInfo)

/** Whether this one is signed in. A user of another company may have the same number. */
export function isUser({ id, companyId }: UserInfo) {
  const user = userInfo()
  return user.id === id && user.companyId === companyId
}

export type Mode = 'dock' | 'alone'

/** The folders of standalone companies. */
const standalone = /(_alone|\/(systemConfig|pickeProcess|recheckPackage|warehouseOrder))\//

/**
 * Which of the two kinds of company the screen is for: the tabs follow the user; of the others the folder decides,
 * since it is what other screens, links and the service name.
 */
export function useMode(): Mode {
  const { path } = useScreen()
  return (isTab(path) ? userInfo().dock : !standalone.test(path)) ? 'dock' : 'alone'
}
