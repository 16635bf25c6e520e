/** Sends all requests to the service and handles disabled accounts. */
import { pushClient } from '@/platform/push'
import { askToConfirm, notify } from '@/shell/dialogs'
import { pendingResponses, whenUnlocked } from '@/shell/overlays'
import { drawn, relaunch } from '@/shell/stack'
import { clearStorage } from '@/store/storage'
import { isUser, userInfo } from '@/store/user'
import { debounce, shareRunning } from '@/utils/timing'
import { type ApiName, endpoints } from './endpoints'
import { encodeForm } from './formEncoding'

// biome-ignore lint/suspicious/noExplicitAny: only the caller knows the data of an API
export type Data = any

export interface ServiceReply {
  status: number
  msg: string
  data: Data
}

export interface RequestOptions {
  /** Called with every reply that isn't handled here, whatever its status. */
  doSuccess?: (reply: ServiceReply) => void
  /** Called if no response arrived. */
  doFail?: (error: unknown) => void
  /** Always called last, with the reply or the error. */
  doComplete?: (outcome: unknown) => void
  /** Shows the message of a server error (status 500). Default: true. */
  errAlert?: boolean
  /** False: send JSON instead of a form. */
  stringify?: boolean
}

const noConnection = '连接服务器失败,请稍后重试'
/** For these APIs, status 302 (account disabled) doesn't end the session. */
const exemptApis: ApiName[] = ['getLogin', 'getAutomaticUpgradeInfoDock', 'delSysUserClientInfo']

/** Address of the service. If it is empty, requests go to the app's own origin. */
export const serviceHost = import.meta.env.VITE_SERVICE_HOST

/**
 * Rejects if there is no response within a minute, or when the user stops waiting. An abort signal wouldn't be enough:
 * it doesn't end requests that the phone sends for the web page.
 */
export function withTimeout<T>(response: Promise<T>): Promise<T> {
  let stopWaiting = () => {}
  const timeout = new Promise<never>((_, reject) => {
    stopWaiting = () => reject(new Error('timeout'))
  })
  const timer = setTimeout(stopWaiting, 60000)
  pendingResponses.add(stopWaiting)
  return Promise.race([response, timeout]).finally(() => {
    clearTimeout(timer)
    pendingResponses.delete(stopWaiting)
  })
}

/** Sends a body that is encoded already: a picture, or the parameters of `sendRequest`. */
export async function post(path: string, body: BodyInit, headers?: Record<string, string>): Promise<unknown> {
  if (drawn) await drawn
  const request = fetch(serviceHost + path, { method: 'POST', headers, body })
  const text = await withTimeout(request.then((response) => response.text()))
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export function sendRequest(name: ApiName, params: Record<string, unknown> = {}, options: RequestOptions = {}) {
  const { doSuccess, doFail, doComplete, errAlert = true, stringify = true } = options
  const path = endpoints[name]
  if (!path) return console.debug(`no such API: ${name}`)

  const user = userInfo()
  const { id } = user
  const allParams = name === 'getPowerInfoByUserAlone' ? { ...params, sysUserId: id } : params
  const headers = {
    'content-type': stringify ? 'application/x-www-form-urlencoded;charset=utf-8' : 'application/json;charset=UTF-8',
    isFromMobileAdmin: 'true',
    ...(id !== undefined && { interceptSysUserId: String(id) }),
  }
  post(path, stringify ? encodeForm(allParams) : JSON.stringify(allParams), headers)
    .then(
      (response) => {
        const reply = response as ServiceReply | undefined
        if (!reply?.status) console.debug(noConnection)
        else if (reply.status === 500 && errAlert) notify(reply.msg || noConnection)
        else if (reply.status === 302 && !exemptApis.includes(name)) {
          if (isUser(user)) whenUnlocked(() => showAccountDisabled(reply.msg)) // otherwise the reply is for the previous user
        } else doSuccess?.(reply)
        return response
      },
      (error) => {
        doFail?.(error)
        return error
      },
    )
    .then(doComplete)
}

/** Several requests may report at the same time that the account is disabled. The user sees one message. */
const showAccountDisabled = debounce(
  shareRunning(async (msg: string) => {
    const content = msg || '该账号已被停用，请重新登录！'
    await askToConfirm({ content, confirmText: '重新登录', canCancel: false, stays: true })
    signOut()
  }),
  500,
)

export function signOut() {
  const { id: userId } = userInfo()
  pushClient().then(
    ({ clientId }) => sendRequest('delSysUserClientInfo', { userId, clientId }),
    (error) => console.debug(error),
  )
  clearStorage()
  relaunch('/pages/login/login')
}
