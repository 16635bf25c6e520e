import { getDay } from './util'

/** The time of a filter: two days, or with `selectTimeImdex` 4 two minutes. */
export interface Times {
  selectTimeImdex?: number
  timeRange?: [start: string, end: string]
}

/** The times as the service takes them; the last 30 days when none are chosen. */
export function timesOf({ timeRange = [getDay(-30), getDay(0)] }: Times = {}) {
  const [start, end] = timeRange
  // a day lacks hours, minutes and seconds; a minute lacks only the seconds
  return {
    startTime: start + ' 00:00:00'.slice(start.length - 10),
    endTime: end + ' 23:59:59'.slice(end.length - 10),
  }
}
