/** What screens use to speak to the service: promises, and one place that tells the user what went wrong. */
import { showDialog, showLoadingToast, showToast } from 'vant'
import { readonly, ref } from 'vue'
import { NoPosition } from '@/platform/position'
import { type Data, lgRequest, type RequestOptions, type ServiceReply } from './request'
import type { ApiName } from './serverice'

/** The service answered, but not with status 200. */
export class Refusal extends Error {
  readonly status: number
  readonly data: Data
  constructor({ status, msg, data }: ServiceReply) {
    super(msg ?? '')
    this.status = status
    this.data = data
  }
}

/** No answer came: nobody knows whether the request arrived. */
export class NoAnswer extends Error {}

/** The user's role lacks a right: the screen shows that by itself. */
export class Denied extends Error {}

/** The request layer has told the user already. */
class Told extends Error {}

/** The data of a reply with status 200. Whoever doesn't catch the others leaves them to `tell`. */
export const ask = <T = Data>(...request: Parameters<typeof send>): Promise<T> =>
  send(...request).then(({ data }) => data)

/** The rows of an answer that is a list, or has one. */
export const askList = <Row = Data>(...request: Parameters<typeof send>): Promise<Row[]> =>
  send(...request).then(({ data }) => rowsOf(data))

/**
 * The whole reply, for those that show its `msg`, and for what creates a record: without one it is a success all the same,
 * with an empty record.
 */
export const askReply = (...request: Parameters<typeof send>): Promise<ServiceReply> =>
  send(...request).then((reply) => ({ ...reply, data: reply.data ?? {} }))

/** Nothing stands for no rows. What is no list at all has gone wrong. */
export function rowsOf<Row>(data?: Row[] | { list?: Row[] } | null): Row[] {
  const rows = (data as { list?: Row[] } | undefined)?.list ?? data ?? []
  if (!Array.isArray(rows)) throw new TypeError('The service sent no list')
  return rows
}

/** The service sends null for a list without rows. The name tells that it is one. */
function fillLists(record: Data) {
  if (!record || typeof record !== 'object') return
  for (const [name, value] of Object.entries(record)) {
    if (value === null && /^list|list$|DTOS$/i.test(name)) record[name] = []
    else fillLists(value)
  }
}

function send(
  name: ApiName,
  params?: Record<string, unknown>,
  options?: Pick<RequestOptions, 'errAlert' | 'stringify'>,
): Promise<ServiceReply> {
  return new Promise((resolve, reject) => {
    lgRequest(name, params, {
      ...options,
      doSuccess(reply) {
        fillLists(reply.data)
        if (reply.status === 200) resolve(reply)
        else reject(new Refusal(reply))
      },
      doComplete: (outcome) => reject((outcome as ServiceReply)?.status ? new Told() : new NoAnswer()),
    })
  })
}

/** Says what went wrong. Every error that no screen catches ends here. */
export function tell(error: unknown) {
  if (error instanceof Told || error instanceof Denied) return
  if (error instanceof NoAnswer) return void showToast('网络异常，请稍后重试')
  const isPlain = error instanceof Refusal || error instanceof NoPosition
  if (!isPlain) console.error(error)
  showToast((isPlain && error.message) || '操作失败，请稍后重试')
}

/** Covers the screen with a message until the work has ended, however it ends. */
export async function whileLoading<T>(message: string, work: Promise<T>): Promise<T> {
  const mask = showLoadingToast({ message, forbidClick: true, duration: 0 })
  try {
    return await work
  } finally {
    mask.close()
  }
}

/**
 * A handler that creates, changes or books something: it runs once at a time, and taps in quick succession count as one.
 * A run that ends at once, as when a field is empty, leaves the next tap free. `busy` tells its button to wait. `reread`
 * brings the screen up to date when no answer came, so that the user sees where things stand.
 */
export function useAction<A extends unknown[]>(run: (...args: A) => Promise<unknown>, reread?: () => unknown) {
  const busy = ref(false)
  let last = Number.NEGATIVE_INFINITY
  async function act(...args: A) {
    if (busy.value || Date.now() - last <= 300) return
    const now = Date.now()
    const lasting = setTimeout(() => (last = now))
    busy.value = true
    try {
      await run(...args)
    } catch (error) {
      if (!(error instanceof NoAnswer)) throw error
      showDialog({ title: '提示', message: '网络异常，不确定操作是否已经生效。请先核对，再决定是否重新提交。' })
      reread?.()
    } finally {
      clearTimeout(lasting)
      busy.value = false
    }
  }
  return Object.assign(act, { busy: readonly(busy) })
}

/** For a question that stays open until its work is done. Refused, the work can be tried again; a lost answer ends the question. */
export const attempt =
  <A extends unknown[]>(work: (...args: A) => Promise<unknown>) =>
  async (...args: A) => {
    try {
      await work(...args)
      return true
    } catch (error) {
      if (error instanceof NoAnswer) throw error
      tell(error)
      return false
    }
  }
