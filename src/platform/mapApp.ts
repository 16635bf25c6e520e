import { showToast } from 'vant'
import { readPoint } from '@/utils/distance'
import { showPlace } from './map'

/** Opens the position of a customer in the map app. `position` is "longitude,latitude". */
export function openInMapApp(position: string | undefined, name: string) {
  if (position) showPlace(readPoint(position), name)
  else showToast('当前客户暂无定位')
}
