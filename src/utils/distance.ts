import type { Point } from '@/platform/position'

type Position = { [axis in keyof Point]?: number | string }

const earthRadius = 6378137

/** Returns the distance in metres, or 9999999 if a position is unknown. */
export function getDistance(from: Position, to: Position) {
  const [lat1, lng1, lat2, lng2] = [from.latitude, from.longitude, to.latitude, to.longitude].map(
    (degrees) => (Number(degrees) * Math.PI) / 180,
  )
  if (!lat1 || !lng1 || !lat2 || !lng2) return 9999999
  const haversine =
    Math.sin((lat1 - lat2) / 2) ** 2 + Math.cos(lat1) * Math.cos(lat2) * Math.sin((lng1 - lng2) / 2) ** 2
  return Math.round(2 * earthRadius * Math.asin(Math.sqrt(haversine)) * 10) / 10
}

/** Parses a position of the service: "longitude,latitude". */
export function readPoint(text = ''): Position {
  const [longitude, latitude] = text.split(',')
  return { longitude, latitude }
}

/** Like `readPoint`, but with numbers for a map. Returns undefined if the position is incomplete. */
export function mapPoint(text?: string): Point | undefined {
  const [longitude, latitude] = (text ?? '').split(',').map(Number)
  return longitude && latitude ? { longitude, latitude } : undefined
}
