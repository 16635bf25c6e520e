/** The only way to the service. */
import { pushClient } from '@/platform/push'
import { awaited, whenFree } from '@/shell/cover'
import { drawn, relaunch } from '@/shell/stack'
import { clearStorage } from '@/store/storage'
import { isUser, userInfo } from '@/store/user'
import { encodeForm } from './form'
import { type ApiName, serverice } from './serverice'
import { notify, submitPop } from './submitPop'
import { debounce, joined } from './util'

// biome-ignore lint/suspicious/noExplicitAny: what an API answers is known to its caller only
export type Data = any

export interface ServiceReply {
  status: number
  msg: string
  data: Data
}

export interface RequestOptions {
  /** Every reply with a status that the layer doesn't handle itself. */
  doSuccess?: (reply: ServiceReply) => void
  /** Nothing came back. */
  doFail?: (error: unknown) => void
  /** Last, whatever happened: with the reply or the error. */
  doComplete?: (outcome: unknown) => void
  /** Whether the layer shows a server error itself. */
  errAlert?: boolean
  /** False sends JSON instead of a form. */
  stringify?: boolean
}

const noConnection = '连接服务器失败,请稍后重试'
/** These may answer that the account is stopped without ending the session. */
const exempt: ApiName[] = ['getLogin', 'getAutomaticUpgradeInfoDock', 'delSysUserClientInfo']

/** The address of the service; the app's own origin when none is set. */
export const serviceHost = import.meta.env.VITE_SERVICE_HOST

/**
 * Waits a minute for an answer, or as long as the user does. An abort signal would not end a request that the phone sends for
 * the page, so the wait itself ends.
 */
export function inTime<T>(answer: Promise<T>): Promise<T> {
  let end = () => {}
  const tooLate = new Promise<never>((_, reject) => {
    end = () => reject(new Error('timeout'))
  })
  const timer = setTimeout(end, 60000)
  awaited.add(end)
  return Promise.race([answer, tooLate]).finally(() => {
    clearTimeout(timer)
    awaited.delete(end)
  })
}

/** Sends a body as it is: a picture, or what lgRequest has encoded. */
export async function post(path: string, body: BodyInit, headers?: Record<string, string>): Promise<unknown> {
  await drawn
  const answer = fetch(serviceHost + path, { method: 'POST', headers, body })
  const text = await inTime(answer.then((response) => response.text()))
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export function lgRequest(name: ApiName, params: Record<string, unknown> = {}, options: RequestOptions = {}) {
  const { doSuccess, doFail, doComplete, errAlert = true, stringify = true } = options
  const path = serverice[name]
  if (!path) return console.debug(`no such API: ${name}`)

  const user = userInfo()
  const { id } = user
  const sent = name === 'getPowerInfoByUserAlone' ? { ...params, sysUserId: id } : params
  const headers = {
    'content-type': stringify ? 'application/x-www-form-urlencoded;charset=utf-8' : 'application/json;charset=UTF-8',
    isFromMobileAdmin: 'true',
    ...(id !== undefined && { interceptSysUserId: String(id) }),
  }
  post(path, stringify ? encodeForm(sent) : JSON.stringify(sent), headers)
    .then(
      (answer) => {
        const reply = answer as ServiceReply | undefined
        if (!reply?.status) console.debug(noConnection)
        else if (reply.status === 500 && errAlert) notify(reply.msg || noConnection)
        else if (reply.status === 302 && !exempt.includes(name)) {
          if (isUser(user)) whenFree(() => announceStop(reply.msg)) // else it is about who was signed in before
        } else doSuccess?.(reply)
        return answer
      },
      (error) => {
        doFail?.(error)
        return error
      },
    )
    .then(doComplete)
}

/** Several screens learn at the same time that the account was stopped: the user reads it once. */
const announceStop = debounce(
  joined(async (msg: string) => {
    const content = msg || '该账号已被停用，请重新登录！'
    await submitPop({ content, confirmText: '重新登录', cancelBtn: false, stays: true })
    loginOut()
  }),
  500,
)

export function loginOut() {
  const { id: userId } = userInfo()
  pushClient().then(
    ({ clientId }) => lgRequest('delSysUserClientInfo', { userId, clientId }),
    (error) => console.debug(error),
  )
  clearStorage()
  relaunch('/pages/login/login')
}
