import { showToast } from 'vant'
import { showPlace } from '@/platform/map'
import { readPoint } from './distance'

/** Shows in the map app where a customer is: "longitude,latitude", as the service keeps it. */
export function getLocation(position: string | undefined, name: string) {
  if (position) showPlace(readPoint(position), name)
  else showToast('当前客户暂无定位')
}
