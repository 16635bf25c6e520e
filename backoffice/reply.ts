import type { ApiName } from '../src/service/endpoints.ts'
import type { Model } from './model.ts'

// biome-ignore lint/suspicious/noExplicitAny: parameters are as the screens sent them, mostly strings
export type Params = Record<string, any>

/** Returns the data of the reply. `defaultReply` returns the stand-in's own answer, for tests that replace it. */
export type Answer = (params: Params, model: Model, defaultReply: () => unknown) => unknown

export type Answers = Partial<Record<ApiName, Answer>>

/** Thrown by an answer to reply with a status other than 200. */
export class ErrorReply extends Error {
  constructor(
    readonly status: number,
    msg: string,
    readonly data?: unknown,
  ) {
    super(msg)
  }
}

/** Like the real service, sends null for empty texts, and amounts as text with at least two decimals. */
export function toServiceValue(name: string, value: unknown) {
  if (value === '') return null
  const isAmount = typeof value === 'number' && /(price|amount|amt|money)\d?$/i.test(name) && name !== 'checkInPrice'
  if (!isAmount) return value
  const text = value.toFixed(2)
  return Number(text) === value ? text : String(value)
}

/** One page of rows, or all rows if the request names no page. */
export const pageOf = <Row>(rows: Row[], { pageNum = 1, pageSize = rows.length }: Params) =>
  rows.slice((pageNum - 1) * pageSize, pageNum * pageSize)

/** Returns the row with this id, a number or a text. For an optional reference, which may be 0, add `?.`. */
export const findById = <Row extends { id: number }>(rows: Row[], id: unknown) =>
  rows.find((row) => row.id === Number(id))!

/** Whether a comma-separated filter contains the code. An empty filter matches everything. */
export const includesCode = (codes: string | undefined, code: unknown) =>
  !codes || codes.split(',').includes(String(code))
export const matchesId = (id: unknown, filterId: unknown) => !filterId || String(id) === String(filterId)
