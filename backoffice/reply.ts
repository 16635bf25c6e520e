import type { ApiName } from '../src/utils/serverice.ts'
import type { Model } from './model.ts'

// biome-ignore lint/suspicious/noExplicitAny: parameters arrive as the screens sent them, mostly as texts
export type Params = Record<string, any>

/** Returns the reply's data. `usual` gives what the stand-in would have answered, for tests that replace an answer. */
export type Answer = (params: Params, model: Model, usual: () => unknown) => unknown

export type Answers = Partial<Record<ApiName, Answer>>

/** Thrown by an answer: a reply with another status than 200. */
export class Refuse extends Error {
  constructor(
    readonly status: number,
    msg: string,
    readonly data?: unknown,
  ) {
    super(msg)
  }
}

/** The service isn't strict about what it sends: what is empty comes as null, an amount with decimals as a text. */
export function loosely(name: string, value: unknown) {
  if (value === '') return null
  const isAmount = typeof value === 'number' && !Number.isInteger(value) && /(price|amount|amt|money)$/i.test(name)
  return isAmount ? String(value) : value
}

/** One page of the rows that an answer found; all of them for screens that ask for no page. */
export const pageOf = <Row>(rows: Row[], { pageNum = 1, pageSize = rows.length }: Params) =>
  rows.slice((pageNum - 1) * pageSize, pageNum * pageSize)
