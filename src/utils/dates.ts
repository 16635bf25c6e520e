/** Dates, and periods from one day to another. */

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
