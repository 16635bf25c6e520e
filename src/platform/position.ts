import { Geolocation } from '@capacitor/geolocation'
import gcoord from 'gcoord'

/** A position in the coordinate system of Chinese maps (GCJ-02), which differs from GPS by a few hundred metres. */
export interface Point {
  latitude: number
  longitude: number
}

/** The position isn't available. The message is for the user. */
export class PositionError extends Error {}

/** Error codes of the browser and the phones if the user has denied access. */
const deniedCodes = [1, 'OS-PLUG-GLOC-0003']

/** Converts a position measured by GPS (WGS-84). */
export function toGcj02(measured: Point): Point {
  const [longitude, latitude] = gcoord.transform([measured.longitude, measured.latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}

/** Returns the position of the phone. */
export async function currentPoint() {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15000 }).catch(
    ({ code }) => {
      throw new PositionError(
        deniedCodes.includes(code)
          ? '没有定位权限，请在系统设置中允许使用位置'
          : '无法获取当前位置，请检查定位服务是否打开',
      )
    },
  )
  return toGcj02(coords)
}
