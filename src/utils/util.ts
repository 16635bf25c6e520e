/** Small functions that every screen may need. */
import { showToast } from 'vant'

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The day that lies so many days from today, as "YYYY-MM-DD" or, short, as "MM月DD". */
export function getDay(days: number, short = false) {
  return format(new Date(Date.now() + days * 86400000), short ? 'MM月dd' : 'yyyy-MM-dd')
}

/** The first and the last day, as "yyyy-MM-dd". */
export interface Period {
  startTime: string
  endTime: string
}

/** From so many days ago until today. */
export const lastDays = (days: number): Period => ({ startTime: getDay(-days), endTime: getDay(0) })

/** The period as the service takes it. */
export const wholeDays = ({ startTime, endTime }: Period): Period => ({
  startTime: `${startTime} 00:00:00`,
  endTime: `${endTime} 23:59:59`,
})

/** The first and the last day of a month; the first month is 1. */
export const monthOf = (year: number, month: number): Period => ({
  startTime: format(new Date(year, month - 1), 'yyyy-MM-dd'),
  endTime: format(new Date(year, month, 0), 'yyyy-MM-dd'),
})

/** The period as a button shows it: "MM月DD-MM月DD", or with something behind each day. */
export const periodLabel = ({ startTime, endTime }: Period, unit = '') =>
  [startTime, endTime].map((day) => day.slice(5).replace('-', '月') + unit).join('-')

/** Fills a pattern such as "yyyy-MM-dd hh:mm:ss" with the date's fields; hours count to 23. */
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

/** True for everything that equals the empty text when types are mixed, 0 and [] included, and for the text "null"; false for {}. */
export const isEmpty = (value: unknown) =>
  // biome-ignore lint/suspicious/noDoubleEquals: what counts as empty follows the mixed comparison
  value === null || value === undefined || value === 'null' || value == ''

/** Runs the handler only when more than `wait` ms have passed since its last accepted call; a refused one shows `text`. */
export function throttle<A extends unknown[], R>(handler: (...args: A) => R, wait = 300, text?: string) {
  let last = Number.NEGATIVE_INFINITY
  return (...args: A): R | undefined => {
    const now = performance.now()
    if (now - last <= wait) {
      if (text) showToast(text)
      return
    }
    last = now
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

/** Runs the work once at a time: whoever asks for it meanwhile joins in. */
export function joined<A extends unknown[], R>(work: (...args: A) => Promise<R>) {
  let underWay: Promise<R> | undefined
  return (...args: A) => {
    underWay ??= work(...args).finally(() => (underWay = undefined))
    return underWay
  }
}

/** Cleans a typed number. Modes 2, 3 and 4 keep one, two and three decimals; any other keeps no point, but the digits after it. */
export function changeNum(typed: string | number, mode: number, most = 999999) {
  const number = String(typed).match(/\d+(\.\d{0,3})?/)?.[0] ?? ''
  const capped = Number(number) > most ? String(most) : number
  const [whole, decimals] = capped.split('.')
  if (decimals === undefined) return whole
  return mode >= 2 && mode <= 4 ? `${whole}.${decimals.slice(0, mode - 1)}` : whole + decimals
}

/** For what isn't worth a long wait: after a few seconds there is none. */
export const soon = <T>(answer: Promise<T>) =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, 5000))])

/** A text made of what the service tells: what is missing leaves a gap. */
export const phrase = (texts: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: texts }, ...values.map((value) => (Number.isNaN(value) ? '' : (value ?? ''))))

/** Removes emoji and pictographs. */
export const speciahCharacters = (text: string) =>
  text.replace(
    /[\u{1F000}-\u{1FBFF}][\u200D\uFE0F]?|[\d*#]\uFE0F\u20E3|[\d#]\u20E3|[\u203C-\u3299]\uFE0F\u200D?|[\u2122-\u2B55\u303D\u3030\u00A9\u00AE]/gu,
    '',
  )

/** `@focus` of a field whose text is mostly typed anew. */
export const selectAll = ({ target }: Event) => (target as HTMLInputElement).select()

/** Hides `count` characters after the first `start`; short, everything after the first character. */
export function secretMemberName(text: string, start = 1, count = 4, short = false) {
  if (!text) return text
  return short ? `${text[0]}**` : text.slice(0, start) + '*'.repeat(count) + text.slice(start + count)
}

/** A number of bytes as people read it, cut to two decimals. */
export function sizeOf(bytes: number) {
  const cut = (size: number) => Math.floor(size * 100) / 100
  if (bytes < 1024) return `${bytes}B`
  return bytes < 1024 ** 2 ? `${cut(bytes / 1024)}KB` : `${cut(bytes / 1024 ** 2)}M`
}

/** The link to a picture of goods in the size in which lists show it. A signed link has a query already. */
export const sized = (link: string) => `${link}${link.includes('?') ? '&' : '?'}w=240&h=240`
