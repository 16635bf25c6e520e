import { showToast } from 'vant'
import { dial } from '@/platform/apps'
import { showPlace } from '@/platform/map'
import type { CustomerRow } from '@/store/customer'
import { readPoint } from '@/utils/distance'

export function makePhoneCall({ mobile }: Pick<CustomerRow, 'mobile'>) {
  if (mobile) dial(mobile)
  else showToast('当前客户暂无电话信息')
}

type Placed = Pick<CustomerRow, 'positioningLongitudeAndLatitude' | 'businessName'>

export function getLocation({ positioningLongitudeAndLatitude: place, businessName }: Placed) {
  if (place) showPlace(readPoint(place), businessName)
  else showToast('当前客户暂无定位')
}
