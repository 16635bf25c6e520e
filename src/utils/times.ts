import { getDay } from './dates'

/** The period of a filter. `selectTimeImdex` is an index of `spans`, or 4 for a custom period with times of day. */
export interface Times {
  selectTimeImdex?: number
  timeRange?: [start: string, end: string]
}

/** Converts a period to request parameters. Default: the last `days` days. */
export function timesOf({ selectTimeImdex = 4, timeRange }: Times = {}, days = 30) {
  const span = timeRange && spans[selectTimeImdex] // calculated again: a stored "今天" may be from yesterday
  const [start, end] = span ? [getDay(span[1]), getDay(span[2])] : (timeRange ?? [getDay(-days), getDay(0)])
  // adds what is missing: the whole time, or only the seconds
  return {
    startTime: start + ' 00:00:00'.slice(start.length - 10),
    endTime: end + ' 23:59:59'.slice(end.length - 10),
  }
}

/** The periods that a filter offers. Their first and last day are relative to today. */
export const spans: [label: string, from: number, to: number][] = [
  ['今天', 0, 0],
  ['昨天', -1, -1],
  ['近7天', -7, 0],
  ['近30天', -30, 0],
]
