import { getDay } from './util'

/** The time of a filter: two days, or with `selectTimeImdex` 4 two minutes. */
export interface Times {
  selectTimeImdex?: number
  timeRange?: [start: string, end: string]
}

/** The times as the service takes them; the last days, 30 of them, when none are chosen. */
export function timesOf({ selectTimeImdex = 4, timeRange }: Times = {}, days = 30) {
  const span = timeRange && spans[selectTimeImdex] // tomorrow, "今天" is another day
  const [start, end] = span ? [getDay(span[1]), getDay(span[2])] : (timeRange ?? [getDay(-days), getDay(0)])
  // a day lacks hours, minutes and seconds; a minute lacks only the seconds
  return {
    startTime: start + ' 00:00:00'.slice(start.length - 10),
    endTime: end + ' 23:59:59'.slice(end.length - 10),
  }
}

/** The spans of time that a filter offers: their first and last day, counted from today. */
export const spans: [label: string, from: number, to: number][] = [
  ['今天', 0, 0],
  ['昨天', -1, -1],
  ['近7天', -7, 0],
  ['近30天', -30, 0],
]
