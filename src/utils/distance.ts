import type { Point } from '@/platform/position'

type Place = { [axis in keyof Point]?: number | string }

const earthRadius = 6378137

/** Metres between two places; 9999999 when one of them is not known. */
export function getDistance(from: Place, to: Place) {
  const [lat1, lng1, lat2, lng2] = [from.latitude, from.longitude, to.latitude, to.longitude].map(
    (degrees) => (Number(degrees) * Math.PI) / 180,
  )
  if (!lat1 || !lng1 || !lat2 || !lng2) return 9999999
  const haversine =
    Math.sin((lat1 - lat2) / 2) ** 2 + Math.cos(lat1) * Math.cos(lat2) * Math.sin((lng1 - lng2) / 2) ** 2
  return Math.round(2 * earthRadius * Math.asin(Math.sqrt(haversine)) * 10) / 10
}

/** Reads "longitude,latitude", as the service keeps positions. */
export function readPoint(text = ''): Place {
  const [longitude, latitude] = text.split(',')
  return { longitude, latitude }
}

/** The same for a map; nothing when the text lacks a part. */
export function mapPoint(text?: string): Point | undefined {
  const [longitude, latitude] = (text ?? '').split(',').map(Number)
  return longitude && latitude ? { longitude, latitude } : undefined
}
