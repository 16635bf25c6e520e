import { isTab } from '@/shell/routes'
import { useScreen } from '@/shell/screen'
import { read } from './storage'

/** The signed-in user, as the service answered the sign-in. */
export interface UserInfo {
  id: number
  companyId: string
  roleId: number
  /** True: the company's orders live on an outside platform. */
  dock: boolean
  name: string
  companyName: string
  businessCode: string
  storeNo: string
  storeName: string
  /** The default warehouse of a connected company. */
  branchNo: string
  /** The default warehouse of a standalone company. */
  branchId: number
  branchName: string
  isDefault: boolean
  isDriver: boolean
  isDefaultPick: boolean
  isDefaultAuditor: boolean
  isSuper: boolean
  /** Hides the buttons that sync with the outside platform. */
  isOffLine: boolean
  /** Shows whether a connected purchase order is void. */
  isOffline: boolean
}

/** An empty record when nobody is signed in. */
export const userInfo = () => read('zqSysUserInfo') ?? ({} as Partial<UserInfo> as UserInfo)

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
