/** "yyyy-MM-dd hh:mm:ss", as the service writes times. */
export const stamp = (date = new Date()) => date.toLocaleString('sv')

export const daysAgo = (days: number) => stamp(new Date(Date.now() - days * 86400000))
export const daysSince = (time: string) => Math.floor((Date.now() - Date.parse(time)) / 86400000)

/** A moment of a day: today's lie before now, those of other days in business hours. `share` goes from 0 to 1. */
export function moment(daysAgo: number, share: number) {
  const day = new Date()
  day.setDate(day.getDate() - daysAgo)
  const [from, until] = daysAgo
    ? [day.setHours(7, 0, 0, 0), day.setHours(20, 0, 0, 0)]
    : [day.setHours(0, 0, 0, 0), Date.now()]
  return stamp(new Date(from + (until - from) * share))
}

/** The number of a document: its kind, its day and its id. */
export const numberOf = (kind: string, time: string, id: number) => kind + time.slice(0, 10).replace(/-/g, '') + id
