/** What lists of deliveries are narrowed to, besides the time and the route. */
import { getDay } from '@/utils/util'

/** The days of the trips that can be chosen; their places tell how long ago they were. */
export const tripDays = ['今天', '昨天', '前天']
export const trips = Array.from({ length: 8 }, (_, index) => `第${index + 1}车`)

export const dayOfTrip = (carDay?: string) => (carDay ? getDay(-tripDays.indexOf(carDay)) : '')
