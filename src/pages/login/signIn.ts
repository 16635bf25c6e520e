/** Functions that sign-in and registration share. */
import { showToast } from 'vant'
import { pushClient } from '@/platform/push'
import { requestReply, ServiceError } from '@/service/api'
import { sendRequest } from '@/service/http'
import { homeTab } from '@/shell/routes'
import { relaunch } from '@/shell/stack'
import { clearStorage, type UserInfo, write } from '@/store/storage'
import { isUser } from '@/store/user'
import { delay } from '@/utils/timing'

/** Shows the first error message. Returns true if there is none. */
export function validate(...messages: (string | false)[]) {
  const message = messages.find(Boolean)
  if (message) showToast(message)
  return !message
}

/** Returns the matching users: for a mobile number, there may be one per company. */
export async function requestUsers(name: 'getLogin' | 'updateLoginInfo', params: object): Promise<UserInfo[]> {
  const reply = await requestReply(name, { ...params }, { errAlert: false, keepNulls: true })
  const users = [reply.data].flat().filter((user) => user?.companyId)
  if (!users.length) throw new ServiceError(reply)
  return users
}

export const showWelcome = () => showToast('登录成功，即将进入首页....ID!')

/** Stores the signed-in user and opens the home tab after `pause` milliseconds. */
export async function completeSignIn(user: UserInfo, pause = 0) {
  const { id: userId, companyId, businessCode, isDefault: isSuper } = user
  if (!isUser(user)) clearStorage()
  write('zqSysUserInfo', user)
  pushClient().then(
    (client) => sendRequest('saveSysUserClientInfo', { companyId, userId, businessCode, ...client, isSuper }),
    (error) => console.debug(error),
  )
  if (pause) await delay(pause)
  relaunch(homeTab)
}
