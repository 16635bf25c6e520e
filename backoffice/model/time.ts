/** The service's format: "yyyy-MM-dd hh:mm:ss". */
export const formatTime = (date = new Date()) => date.toLocaleString('sv')

export const daysAgo = (days: number) => formatTime(new Date(Date.now() - days * 86400000))
/** Periods such as "the last 30 days" begin with a whole day, as in the app. */
export const startOfDay = (daysBack: number) => `${daysAgo(daysBack).slice(0, 10)} 00:00:00`
export const daysSince = (time: string) => Math.floor((Date.now() - Date.parse(time)) / 86400000)

/** A later time, but not in the future. */
export const minutesAfter = (time: string, minutes: number) =>
  formatTime(new Date(Math.min(Date.parse(time) + minutes * 60000, Date.now())))

/** A time on an earlier day, within business hours, or on today until now. `share` is between 0 and 1. */
export function timeOnDay(daysAgo: number, share: number) {
  const day = new Date()
  day.setDate(day.getDate() - daysAgo)
  const [from, until] = daysAgo
    ? [day.setHours(7, 0, 0, 0), day.setHours(20, 0, 0, 0)]
    : [day.setHours(0, 0, 0, 0), Date.now()]
  return formatTime(new Date(from + (until - from) * share))
}

/** Prefix of the kind of document, date, id. */
export const documentNumber = (kind: string, time: string, id: number) =>
  kind + time.slice(0, 10).replace(/-/g, '') + id
