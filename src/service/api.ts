/** Requests to the service as promises, and the messages for their errors. */
import { showToast } from 'vant'
import { PositionError } from '@/platform/position'
import { isDecisionPending, until } from '@/shell/popups'
import { delay } from '@/utils/timing'
import type { ApiName } from './endpoints'
import { type Data, type RequestOptions, type ServiceReply, sendRequest } from './http'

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

export const hasStatus = (error: unknown, status: number): error is ServiceError =>
  error instanceof ServiceError && error.status === status

/** No response arrived. The service may have processed the request all the same. */
export class NoResponseError extends Error {}

/** The user's role lacks a right. The screen shows this itself. */
export class AccessDeniedError extends Error {}

export const isAccessDenied = (error: unknown) => error instanceof AccessDeniedError || hasStatus(error, 100)

/** The request layer has already shown the message in a dialog. */
export class AlreadyShownError extends Error {}

/** The work was given up, for example because the user has left the screen. Needs no message. */
export class CancelledError extends Error {}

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

/** Extracts the rows of a response. Null and empty text mean an empty list; any other type is an error. */
export function rowsOf<Row>(data?: Row[] | { list?: Row[] } | null): Row[] {
  const isRecord = !!data && typeof data === 'object' && !Array.isArray(data)
  const rows = (isRecord ? data.list : data) || []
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
    sendRequest(name, params, {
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
  await delay() // lets the dialog's own request go out first
}

/** Shows an error message. All uncaught errors end here. `onClose` isn't called if another message replaces this one. */
export function showError(error: unknown, onClose?: () => void) {
  if (error instanceof AlreadyShownError || error instanceof CancelledError || error instanceof AccessDeniedError)
    return
  if (error instanceof NoResponseError) return void showToast('网络异常，请稍后重试')
  const isExpected = error instanceof ServiceError || error instanceof PositionError
  if (!isExpected) console.error(error)
  showToast({ message: (isExpected && error.message) || '操作失败，请稍后重试', onClose })
}
