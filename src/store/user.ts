import { isTab, modeOf } from '@/shell/routes'
import { useScreen } from '@/shell/screen'
import { read, type UserInfo } from './storage'

/** The signed-in user, or an empty record. */
export const userInfo = () => read('zqSysUserInfo') ?? ({} as Partial<UserInfo> as UserInfo)

/** The company and the user, as most requests send them. */
export function userParams() {
  const { companyId, id: sysUserId } = userInfo()
  return { companyId, sysUserId }
}

/** Whether this user is signed in. Ids are only unique within a company. */
export function isUser({ id, companyId }: UserInfo) {
  const user = userInfo()
  return user.id === id && user.companyId === companyId
}

export type Mode = 'dock' | 'alone'

/**
 * The mode of the screen, connected or standalone. For tabs it depends on the user, for other screens on their folder,
 * because links and the service open screens by path.
 */
export function useMode(): Mode {
  const { path } = useScreen()
  if (isTab(path)) return userInfo().dock ? 'dock' : 'alone'
  return modeOf(path)
}
