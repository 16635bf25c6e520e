/** What all ways of signing in share. */
import { showToast } from 'vant'
import { pushClient } from '@/platform/push'
import { entry } from '@/shell/routes'
import { relaunch } from '@/shell/stack'
import { clearStorage, type UserInfo, write } from '@/store/storage'
import { isUser } from '@/store/user'
import { askReply, Refusal } from '@/utils/ask'
import { lgRequest } from '@/utils/request'

/** Shows the first message, if there is one; true when there is none. */
export function passes(...messages: (string | false)[]) {
  const message = messages.find(Boolean)
  if (message) showToast(message)
  return !message
}

/** The users that the answer offers: one, or for a mobile number one per company. */
export async function askUsers(name: 'getLogin' | 'updateLoginInfo', params: object): Promise<UserInfo[]> {
  const reply = await askReply(name, { ...params }, { errAlert: false })
  const users = [reply.data].flat().filter((user) => user?.companyId)
  if (!users.length) throw new Refusal(reply)
  return users
}

export const welcome = () => showToast('登录成功，即将进入首页....ID!')

/** How every sign-in ends: at the home tab, after a pause if wanted. */
export async function enter(user: UserInfo, pause = 0) {
  const { id: userId, companyId, businessCode, isDefault: isSuper } = user
  if (!isUser(user)) clearStorage()
  write('zqSysUserInfo', user)
  pushClient().then(
    (client) => lgRequest('saveSysUserClientInfo', { companyId, userId, businessCode, ...client, isSuper }),
    (error) => console.debug(error),
  )
  if (pause) await new Promise((resolve) => setTimeout(resolve, pause))
  relaunch(entry)
}
