/** Options of the trip filter for delivery lists. */
import type { Records } from '@/store/storage'
import { getDay } from '@/utils/dates'

/** The index is the number of days ago. */
export const tripDays = ['今天', '昨天', '前天']
export const trips = Array.from({ length: 8 }, (_, index) => `第${index + 1}车`)

export const dayOfTrip = (carDay: string) => getDay(-tripDays.indexOf(carDay))

/** The chosen trip. One that was chosen on an earlier day no longer counts, because it would hide today's waybills. */
export const tripOf = ({ carDay, dateDay, trainNumber }: Partial<Records['distributionTaskInfo']>) =>
  carDay && dateDay === dayOfTrip(carDay) ? { carDay, dateDay, trainNumber } : undefined
