/** What lists of deliveries are narrowed to, besides the time and the route. */
import { type Records, read, write } from '@/store/storage'
import { fromToday } from '@/utils/times'
import { getDay } from '@/utils/util'

/** The days of the trips that can be chosen; their places tell how long ago they were. */
export const tripDays = ['今天', '昨天', '前天']
export const trips = Array.from({ length: 8 }, (_, index) => `第${index + 1}车`)

type Trip = Pick<Records['distributionTaskInfo'], 'carDay' | 'dateDay' | 'trainNumber'>
export const tripOf = (carDay: string, trainNumber?: string): Trip => ({
  dateDay: getDay(-tripDays.indexOf(carDay)),
  trainNumber,
  carDay,
})

/** A filter that was chosen on another day counts from today. */
export function renewFilter() {
  const filter = read('distributionTaskInfo')
  if (!filter) return
  const { carDay, trainNumber } = filter
  write('distributionTaskInfo', { ...fromToday(filter), ...(carDay && tripOf(carDay, trainNumber)) })
}
