import { Geolocation } from '@capacitor/geolocation'
import gcoord from 'gcoord'

export interface Point {
  latitude: number
  longitude: number
}

/** Its message is for the user. */
export class NoPosition extends Error {}

/** The browser's and the phones' codes for a user who refuses. */
const refused = [1, 'OS-PLUG-GLOC-0003']

/** From what the satellites tell to Chinese maps. */
export function toChinese(point: Point): Point {
  const [longitude, latitude] = gcoord.transform([point.longitude, point.latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}

/** Where the phone is: for Chinese maps in GCJ-02, or as the satellites tell it in WGS-84. */
export async function currentPoint(system: 'gcj02' | 'wgs84' = 'gcj02'): Promise<Point> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15000 }).catch(
    ({ code }) => {
      throw new NoPosition(
        refused.includes(code)
          ? '没有定位权限，请在系统设置中允许使用位置'
          : '无法获取当前位置，请检查定位服务是否打开',
      )
    },
  )
  const { latitude, longitude } = coords
  return system === 'wgs84' ? { latitude, longitude } : toChinese(coords)
}
