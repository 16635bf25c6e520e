import { Geolocation } from '@capacitor/geolocation'
import gcoord from 'gcoord'

export interface Point {
  latitude: number
  longitude: number
}

/** The position isn't available. The message is for the user. */
export class PositionError extends Error {}

/** Error codes of the browser and the phones if the user has denied access. */
const deniedCodes = [1, 'OS-PLUG-GLOC-0003']

/** Converts a GPS position (WGS-84) to the system of Chinese maps (GCJ-02). */
export function toGcj02(point: Point): Point {
  const [longitude, latitude] = gcoord.transform([point.longitude, point.latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}

/** Returns the position of the phone: in GCJ-02 for Chinese maps, or in WGS-84 as measured by GPS. */
export async function currentPoint(system: 'gcj02' | 'wgs84' = 'gcj02'): Promise<Point> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15000 }).catch(
    ({ code }) => {
      throw new PositionError(
        deniedCodes.includes(code)
          ? '没有定位权限，请在系统设置中允许使用位置'
          : '无法获取当前位置，请检查定位服务是否打开',
      )
    },
  )
  const { latitude, longitude } = coords
  return system === 'wgs84' ? { latitude, longitude } : toGcj02(coords)
}
