/** Phone calls to customers, and their position on the map. */
import { showToast } from 'vant'
import { choosePlace } from '@/components/map'
import { dial } from '@/platform/apps'
import type { CustomerRow } from '@/store/customer'

type CustomerPosition = Pick<CustomerRow, 'positioningAddress' | 'positioningLongitudeAndLatitude'>

export function makePhoneCall({ mobile }: Pick<CustomerRow, 'mobile'>) {
  if (mobile) dial(mobile)
  else showToast('当前客户暂无电话信息')
}

/** Opens the map picker and stores the selected position in the customer's record. */
export async function choosePosition(customer: CustomerPosition) {
  const place = await choosePlace()
  if (!place) return
  if (place.address) customer.positioningAddress = place.address // otherwise keep the typed address
  customer.positioningLongitudeAndLatitude = `${place.longitude},${place.latitude}`
}

/** Splits the position into the parameters that the service expects. */
export function coordinatesOf({ positioningLongitudeAndLatitude: position }: CustomerPosition) {
  const [longitude, latitude = ''] = position?.split(',') ?? ['']
  return { longitude, latitude }
}
