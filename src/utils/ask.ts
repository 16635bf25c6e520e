/** What screens use to speak to the service: promises, and one place that tells the user what went wrong. */
import { showToast } from 'vant'
import { readonly, ref, shallowReactive } from 'vue'
import { NoPosition } from '@/platform/position'
import { cover } from '@/shell/cover'
import { isDeciding, until } from '@/shell/popups'
import { outdate } from '@/shell/screen'
import { stack, top } from '@/shell/stack'
import { type Data, lgRequest, type RequestOptions, type ServiceReply } from './request'
import type { ApiName } from './serverice'
import { notify } from './submitPop'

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

/** The user has left the screen: nothing more comes of what he waited for there. */
class Left extends Error {}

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

/** Nothing stands for no rows, also within a record. What is no list at all has gone wrong. */
export function rowsOf<Row>(data?: Row[] | { list?: Row[] } | null): Row[] {
  const isRecord = !!data && typeof data === 'object' && !Array.isArray(data)
  const rows = (isRecord ? data.list : data) ?? []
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
  options?: Pick<RequestOptions, 'errAlert' | 'stringify'> & {
    /** For a record that goes back whole: what is null in it stays so. */
    isSentBack?: boolean
  },
): Promise<ServiceReply> {
  const reply = new Promise<ServiceReply>((resolve, reject) => {
    lgRequest(name, params, {
      ...options,
      doSuccess(reply) {
        if (!options?.isSentBack) fillLists(reply.data)
        if (reply.status === 200) resolve(reply)
        else reject(new Refusal(reply))
      },
      doComplete: (outcome) => reject((outcome as ServiceReply)?.status ? new Told() : new NoAnswer()),
    })
  })
  return reply.finally(decided)
}

/** While the user decides on what he sees, the service's answers wait. */
async function decided() {
  if (!isDeciding.value) return
  await until(() => !isDeciding.value)
  await new Promise((resolve) => setTimeout(resolve)) // first goes out what he has decided
}

/** Says what went wrong. Every error that no screen catches ends here. */
export function tell(error: unknown) {
  if (error instanceof Told || error instanceof Left || error instanceof Denied) return
  if (error instanceof NoAnswer) return void showToast('网络异常，请稍后重试')
  const isPlain = error instanceof Refusal || error instanceof NoPosition
  if (!isPlain) console.error(error)
  showToast((isPlain && error.message) || '操作失败，请稍后重试')
}

/** Covers the screen with a message until the work has ended. Who goes back instead is not called for it any more. */
export async function whileLoading<T>(message: string, work: Promise<T>): Promise<T> {
  const place = stack.value
  const result = await cover(() => work, { message, mayLeave: true })
  if (place !== stack.value) throw new Left()
  return result
}

/**
 * A handler that runs once at a time; taps in quick succession count as one. A run that ends at once, as when a field is empty,
 * leaves the next tap free. `busy` tells its button to wait.
 */
export function useOnce<A extends unknown[]>(run: (...args: A) => Promise<unknown>) {
  const busy = ref(false)
  let last = Number.NEGATIVE_INFINITY
  async function act(...args: A) {
    const now = performance.now() // unlike the clock, nobody sets it back
    if (busy.value || now - last <= 300) return
    const lasting = setTimeout(() => (last = now))
    busy.value = true
    try {
      await run(...args)
    } finally {
      clearTimeout(lasting)
      busy.value = false
    }
  }
  return Object.assign(act, { busy: readonly(busy) })
}

/**
 * A handler that looks something up and gives what leads on from there. A user who has left meanwhile stays where he is, also
 * when he is back by then.
 */
export const useWay = <A extends unknown[]>(find: (...args: A) => Promise<unknown>) =>
  useOnce(async (...args: A) => {
    const place = stack.value
    const lead = await find(...args)
    if (typeof lead === 'function' && place === stack.value) lead()
  })

function useChange<A extends unknown[]>(run: (...args: A) => Promise<unknown>, reread?: () => unknown, list = '') {
  let reading: Promise<unknown> | undefined
  return useOnce(async (...args: A) => {
    if (reading) return cover(() => reading!, { mayLeave: true }) // nothing is done twice before he sees where things stand
    const screen = top.value
    try {
      await run(...args)
    } catch (error) {
      if (!(error instanceof NoAnswer)) {
        void outdate() // somebody else may have been faster
        throw error
      }
      notify(`网络异常，不确定操作是否已经生效。请先${list && `到“${list}”中`}核对，再决定是否重新提交。`)
      reading = outdate(screen === top.value ? reread : undefined).finally(() => {
        reading = undefined
      })
    }
  })
}

/** Lines of which the service is being told. */
const lines = shallowReactive(new Set<object>())

/**
 * A handler that creates, changes or books something. The user stays on the screen until it has ended, and sees what has become
 * of it. Refused or without an answer, it has all that screens have read read again; after a lost answer `reread` does that on a
 * screen with needs of its own. What can't be seen there is looked for in the `list` of that title.
 */
export const useAction = <A extends unknown[]>(
  run: (...args: A) => Promise<unknown>,
  reread?: () => unknown,
  list?: string,
) =>
  useChange(
    (...args: A) =>
      cover(async () => {
        if (lines.size) await until(() => !lines.size)
        await run(...args)
      }),
    reread,
    list,
  )

/** The same for one of many lines: its own button waits, by `busy`, and the user goes on with the others. */
export const useLineAction = <A extends unknown[]>(run: (...args: A) => Promise<unknown>, reread?: () => unknown) =>
  useChange(async (...args: A) => {
    const line = {}
    lines.add(line)
    await run(...args).finally(() => lines.delete(line))
  }, reread)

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
