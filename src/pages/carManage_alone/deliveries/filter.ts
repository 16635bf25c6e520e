/** Options of the trip filter for delivery lists. */
import { getDay } from '@/utils/util'

/** The index is the number of days ago. */
export const tripDays = ['今天', '昨天', '前天']
export const trips = Array.from({ length: 8 }, (_, index) => `第${index + 1}车`)

export const dayOfTrip = (carDay?: string) => (carDay ? getDay(-tripDays.indexOf(carDay)) : '')
