/** General helpers: dates, timing of calls, texts. */

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Returns the date `days` days from today, as "yyyy-MM-dd" or, if `short`, as "MM月dd". */
export function getDay(days: number, short = false) {
  return format(new Date(Date.now() + days * 86400000), short ? 'MM月dd' : 'yyyy-MM-dd')
}

/** First and last day, as "yyyy-MM-dd". */
export interface Period {
  startTime: string
  endTime: string
}

/** The period from `days` days ago until today. */
export const lastDays = (days: number): Period => ({ startTime: getDay(-days), endTime: getDay(0) })

/** Converts a period to request parameters, with times from 00:00:00 to 23:59:59. */
export const wholeDays = ({ startTime, endTime }: Period): Period => ({
  startTime: `${startTime} 00:00:00`,
  endTime: `${endTime} 23:59:59`,
})

/** The first and last day of a month. January is 1. */
export const monthOf = (year: number, month: number): Period => ({
  startTime: format(new Date(year, month - 1), 'yyyy-MM-dd'),
  endTime: format(new Date(year, month, 0), 'yyyy-MM-dd'),
})

/** Formats a period as "MM月dd-MM月dd", with `unit` after each day. */
export const periodLabel = ({ startTime, endTime }: Period, unit = '') =>
  [startTime, endTime].map((day) => day.slice(5).replace('-', '月') + unit).join('-')

/** Formats a date with a pattern such as "yyyy-MM-dd hh:mm:ss". Hours are 0 to 23. */
export function format(date: Date, pattern: string) {
  const fields: Record<string, number> = {
    M: date.getMonth() + 1,
    d: date.getDate(),
    h: date.getHours(),
    m: date.getMinutes(),
    s: date.getSeconds(),
    q: Math.floor(date.getMonth() / 3) + 1,
    S: date.getMilliseconds(),
  }
  let text = pattern.replace(/y+/, (run) => String(date.getFullYear()).slice(-run.length))
  for (const [letter, value] of Object.entries(fields)) {
    text = text.replace(new RegExp(`${letter}+`), (run) => (run.length > 1 ? twoDigits(value) : String(value)))
  }
  return text
}

/** True for null, undefined, "null" and what loosely equals an empty text, such as 0 and []. False for {}. */
export const isEmpty = (value: unknown) =>
  // biome-ignore lint/suspicious/noDoubleEquals: the loose comparison is intended
  value === null || value === undefined || value === 'null' || value == ''

/** Ignores calls within 300 ms after the last accepted one. */
export function throttle<A extends unknown[], R>(handler: (...args: A) => R) {
  let lastCall = Number.NEGATIVE_INFINITY
  return (...args: A): R | undefined => {
    const now = performance.now()
    if (now - lastCall <= 300) return
    lastCall = now
    return handler(...args)
  }
}

/** Runs the handler once, `wait` ms after the last call. */
export function debounce<A extends unknown[]>(handler: (...args: A) => unknown, wait = 200) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: A) => {
    clearTimeout(timer)
    timer = setTimeout(() => handler(...args), wait)
  }
}

/** Doesn't start the work again while it is running: further calls get the pending promise. */
export function shareRunning<A extends unknown[], R>(work: (...args: A) => Promise<R>) {
  let pending: Promise<R> | undefined
  return (...args: A) => {
    pending ??= work(...args).finally(() => (pending = undefined))
    return pending
  }
}

/** Extracts a number from typed text. Modes 2 to 4 keep one to three decimals, others only drop the point (2.5: 25). */
export function extractNumber(typed: string | number, mode: number, most = 999999) {
  const number = String(typed).match(/\d+(\.\d{0,3})?/)?.[0] ?? ''
  const capped = Number(number) > most ? String(most) : number
  const [whole, decimals] = capped.split('.')
  if (decimals === undefined) return whole
  return mode >= 2 && mode <= 4 ? `${whole}.${decimals.slice(0, mode - 1)}` : whole + decimals
}

export const delay = (milliseconds = 0) => new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds))

/** Template tag for texts with data of the service: null, undefined and NaN become empty. */
export const phrase = (texts: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: texts }, ...values.map((value) => (Number.isNaN(value) ? '' : (value ?? ''))))

/** Removes emoji and pictographs. Symbols such as "Ⅱ", "①" and "™" stay, unless a variation selector makes them emoji. */
export const removeEmoji = (text: string) =>
  text.replace(/(\p{Emoji}[\uFE0F\u20E3]+|\p{Emoji_Presentation}|[\u{1F000}-\u{1FBFF}])\u200D?/gu, '')

/** Handler for `@focus` of an input whose text is usually replaced. */
export const selectAll = ({ target }: Event) => (target as HTMLInputElement).select()

/** Replaces the four characters after the first `start` with "*". */
export const maskText = (text: string, start: number) => text && `${text.slice(0, start)}****${text.slice(start + 4)}`

/** Formats a file size. Decimals are cut off, not rounded. */
export function formatFileSize(bytes: number) {
  const cut = (size: number) => Math.floor(size * 100) / 100
  if (bytes < 1024) return `${bytes}B`
  return bytes < 1024 ** 2 ? `${cut(bytes / 1024)}KB` : `${cut(bytes / 1024 ** 2)}M`
}

/** Returns the URL of a goods picture in the size for lists. Signed URLs already have a query. */
export const thumbnailUrl = (link: string) => `${link}${link.includes('?') ? '&' : '?'}w=240&h=240`
