/** Where customers are, and how they are reached. */
import { showToast } from 'vant'
import { choosePlace } from '@/components/map'
import { dial } from '@/platform/apps'
import type { CustomerRow } from '@/store/customer'

export type Placed = Pick<CustomerRow, 'positioningAddress' | 'positioningLongitudeAndLatitude'>

export function makePhoneCall({ mobile }: Pick<CustomerRow, 'mobile'>) {
  if (mobile) dial(mobile)
  else showToast('当前客户暂无电话信息')
}

/** Lets the user choose the customer's place on a map. */
export async function choosePosition(customer: Placed) {
  const place = await choosePlace()
  if (!place) return
  if (place.address) customer.positioningAddress = place.address // else what was typed may be right
  customer.positioningLongitudeAndLatitude = `${place.longitude},${place.latitude}`
}

/** The position as the service takes it. */
export function coordinatesOf({ positioningLongitudeAndLatitude: position }: Placed) {
  const [longitude, latitude = ''] = position?.split(',') ?? ['']
  return { longitude, latitude }
}
