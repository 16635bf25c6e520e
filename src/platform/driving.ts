/** The service that finds the way for a car. All positions here are in GCJ-02. */
import type { Point } from './position'

/** Distance in metres and duration in seconds come as texts. */
export interface Step {
  distance: string
  duration: string
  /** Names the turn. */
  action: string
  instruction: string
  /** "longitude,latitude" of each point, parted by ";". */
  polyline: string
}

/** So many places lie between start and end of one request. */
const most = 16

async function askService(stops: Point[]): Promise<Step[]> {
  const [origin, ...others] = stops.map((stop) => `${stop.longitude.toFixed(6)},${stop.latitude.toFixed(6)}`)
  const destination = others.pop()!
  const waypoints = others.join(';')
  const query = new URLSearchParams({
    origin,
    destination,
    ...(waypoints && { waypoints }),
    extensions: 'all',
    key: import.meta.env.VITE_ROUTE_KEY,
  })
  const answer = fetch(`${import.meta.env.VITE_ROUTE_SERVICE}/v3/direction/driving?${query}`)
  const { info, route } = await answer.then((reply) => reply.json()).catch(() => ({ info: '网络异常' }))
  if (!route?.paths?.length) throw new Error(info)
  // It sends an empty list for an empty text.
  return route.paths[0].steps.map((step: Step) => ({
    ...step,
    action: String(step.action),
    instruction: String(step.instruction),
  }))
}

/** The steps of the way through all stops, in their order. An error tells the user why there is none. */
export async function findWay(stops: Point[]) {
  const steps: Step[] = []
  for (let start = 0; start < stops.length - 1; start += most + 1) {
    steps.push(...(await askService(stops.slice(start, start + most + 2))))
  }
  return steps
}
