import { Geolocation } from '@capacitor/geolocation'
import gcoord from 'gcoord'

export interface Point {
  latitude: number
  longitude: number
}

/** Where the phone is: for Chinese maps in GCJ-02, or as the satellites tell it in WGS-84. */
export async function currentPoint(system: 'gcj02' | 'wgs84' = 'gcj02'): Promise<Point> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15000 })
  if (system === 'wgs84') return { latitude: coords.latitude, longitude: coords.longitude }
  const [longitude, latitude] = gcoord.transform([coords.longitude, coords.latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}
