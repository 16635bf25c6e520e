/** Requests to the service as promises, click handlers for reads and writes, and the error messages for the user. */
import { showToast } from 'vant'
import { readonly, ref, shallowReactive } from 'vue'
import { PositionError } from '@/platform/position'
import { withOverlay } from '@/shell/cover'
import { isDecisionPending, until } from '@/shell/popups'
import { invalidateScreens } from '@/shell/screen'
import { stack, top } from '@/shell/stack'
import { notify } from '@/shell/submitPop'
import { type Data, lgRequest, type RequestOptions, type ServiceReply } from './request'
import type { ApiName } from './serverice'

/** The service replied with a status other than 200. */
export class ServiceError extends Error {
  readonly status: number
  readonly data: Data
  constructor({ status, msg, data }: ServiceReply) {
    super(msg ?? '')
    this.status = status
    this.data = data
  }
}

/** No response arrived. The service may have processed the request all the same. */
export class NoResponseError extends Error {}

/** The user's role lacks a right. The screen shows this itself. */
export class AccessDeniedError extends Error {}

export const isAccessDenied = (error: unknown) =>
  error instanceof AccessDeniedError || (error instanceof ServiceError && error.status === 100)

/** The request layer has already shown a message. */
class AlreadyShownError extends Error {}

/** The user has left the screen that was waiting for the result. */
class ScreenLeftError extends Error {}

/** Sends a request and returns the data of the reply. Uncaught errors are shown by `showError`. */
export const request = <T = Data>(...args: Parameters<typeof send>): Promise<T> =>
  send(...args).then(({ data }) => data)

/** Sends a request and returns the rows of the reply: its data is a list or contains one. */
export const requestList = <Row = Data>(...args: Parameters<typeof send>): Promise<Row[]> =>
  send(...args).then(({ data }) => rowsOf(data))

/**
 * Sends a request and returns the whole reply, for its `msg` or for the data of a new record. Missing data becomes an
 * empty record.
 */
export const requestReply = (...args: Parameters<typeof send>): Promise<ServiceReply> =>
  send(...args).then((reply) => ({ ...reply, data: reply.data ?? {} }))

/** Extracts the rows of a response. Null means an empty list; any other type is an error. */
export function rowsOf<Row>(data?: Row[] | { list?: Row[] } | null): Row[] {
  const isRecord = !!data && typeof data === 'object' && !Array.isArray(data)
  const rows = (isRecord ? data.list : data) ?? []
  if (!Array.isArray(rows)) throw new TypeError('The service sent no list')
  return rows
}

/** The service sends null for an empty list. Replaces null with [] in all fields that are named like a list. */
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
    /** For a record that is sent back as a whole: its empty lists stay null. */
    keepNulls?: boolean
  },
): Promise<ServiceReply> {
  const reply = new Promise<ServiceReply>((resolve, reject) => {
    lgRequest(name, params, {
      ...options,
      doSuccess(reply) {
        if (!options?.keepNulls) fillLists(reply.data)
        if (reply.status === 200) resolve(reply)
        else reject(new ServiceError(reply))
      },
      doComplete: (outcome) =>
        reject((outcome as ServiceReply)?.status ? new AlreadyShownError() : new NoResponseError()),
    })
  })
  return reply.finally(dialogClosed)
}

/** Holds responses back while a dialog is open: the data behind it must not change before the user has decided. */
async function dialogClosed() {
  if (!isDecisionPending.value) return
  await until(() => !isDecisionPending.value)
  await new Promise((resolve) => setTimeout(resolve)) // lets the dialog's own request go out first
}

/** Shows an error message. All uncaught errors end here. */
export function showError(error: unknown) {
  if (error instanceof AlreadyShownError || error instanceof ScreenLeftError || error instanceof AccessDeniedError)
    return
  if (error instanceof NoResponseError) return void showToast('网络异常，请稍后重试')
  const isExpected = error instanceof ServiceError || error instanceof PositionError
  if (!isExpected) console.error(error)
  showToast((isExpected && error.message) || '操作失败，请稍后重试')
}

/** Shows `message` until the work has finished. If the user goes back earlier, the code after the call doesn't run. */
export async function whileLoading<T>(message: string, work: Promise<T>): Promise<T> {
  const startStack = stack.value
  const result = await withOverlay(() => work, { message, canLeave: true })
  if (startStack !== stack.value) throw new ScreenLeftError()
  return result
}

/**
 * Click handler that ignores clicks while it is running, and for 300 ms after it was started. The next click is not
 * ignored if the run ended immediately, for example because a field was empty. `busy` is for the button's loading
 * state.
 */
export function useThrottled<A extends unknown[]>(run: (...args: A) => Promise<unknown>) {
  const busy = ref(false)
  let lastStart = Number.NEGATIVE_INFINITY
  async function handler(...args: A) {
    const now = performance.now() // unlike Date.now(), never set back
    if (busy.value || now - lastStart <= 300) return
    const timer = setTimeout(() => (lastStart = now))
    busy.value = true
    try {
      await run(...args)
    } finally {
      clearTimeout(timer)
      busy.value = false
    }
  }
  return Object.assign(handler, { busy: readonly(busy) })
}

/**
 * Click handler that sends a request first and then navigates: `prepare` returns the function that opens the next
 * screen. That function isn't called if the user has left the screen in the meantime, even after coming back to it.
 */
export const useAsyncNavigation = <A extends unknown[]>(prepare: (...args: A) => Promise<unknown>) =>
  useThrottled(async (...args: A) => {
    const startStack = stack.value
    const navigate = await prepare(...args)
    if (typeof navigate === 'function' && startStack === stack.value) navigate()
  })

function useWrite<A extends unknown[]>(
  write: (...args: A) => Promise<unknown>,
  reload?: () => unknown,
  listTitle = '',
) {
  let reloading: Promise<unknown> | undefined
  return useThrottled(async (...args: A) => {
    // After a lost response, submitting again is only possible when the screen shows the current data.
    if (reloading) return withOverlay(() => reloading!, { canLeave: true })
    const screen = top.value
    try {
      await write(...args)
    } catch (error) {
      if (!(error instanceof NoResponseError)) {
        void invalidateScreens() // the reason may be that a colleague has changed the data
        throw error
      }
      notify(`网络异常，不确定操作是否已经生效。请先${listTitle && `到“${listTitle}”中`}核对，再决定是否重新提交。`)
      reloading = invalidateScreens(screen === top.value ? reload : undefined).finally(() => {
        reloading = undefined
      })
    }
  })
}

const pendingLineActions = shallowReactive(new Set<object>())

/**
 * Click handler for everything that creates, changes or books data. An overlay keeps the user on the screen until the
 * service has replied. If the request is refused or gets no response, all screens reload their data.
 *
 * After a lost response the user is asked to check whether the change was made. `reload` replaces the reload of this
 * screen. `listTitle` names the list to check if this screen doesn't show the result.
 */
export const useAction = <A extends unknown[]>(
  write: (...args: A) => Promise<unknown>,
  reload?: () => unknown,
  listTitle?: string,
) =>
  useWrite(
    (...args: A) =>
      withOverlay(async () => {
        if (pendingLineActions.size) await until(() => !pendingLineActions.size)
        await write(...args)
      }),
    reload,
    listTitle,
  )

/** Like `useAction`, for one line of many: only its own button is `busy`, the user can go on with the other lines. */
export const useLineAction = <A extends unknown[]>(write: (...args: A) => Promise<unknown>, reload?: () => unknown) =>
  useWrite(async (...args: A) => {
    const action = {}
    pendingLineActions.add(action)
    await write(...args).finally(() => pendingLineActions.delete(action))
  }, reload)

/** For the `act` of a dialog: it stays open after an error, so that the user can retry. A lost response closes it. */
export const keepOpenOnError =
  <A extends unknown[]>(work: (...args: A) => Promise<unknown>) =>
  async (...args: A) => {
    try {
      await work(...args)
      return true
    } catch (error) {
      if (error instanceof NoResponseError) throw error
      showError(error)
      return false
    }
  }
