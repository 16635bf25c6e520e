import { userInfo } from '@/store/user'
import { ask } from './ask'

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
