/** Driving directions from the route service. All positions are in GCJ-02. */
import type { Point } from './position'

/** Distance in metres and duration in seconds, both as text. */
export interface Step {
  distance: string
  duration: string
  /** The kind of turn. */
  action: string
  instruction: string
  /** "longitude,latitude" of each point, separated by ";". */
  polyline: string
}

/** Limit of the service for the stops between start and end. */
const maxWaypoints = 16

async function requestSteps(stops: Point[]): Promise<Step[]> {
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
  const response = fetch(`${import.meta.env.VITE_ROUTE_SERVICE}/v3/direction/driving?${query}`)
  const { info, route } = await response.then((reply) => reply.json()).catch(() => ({ info: '网络异常' }))
  if (!route?.paths?.length) throw new Error(info)
  // The service sends an empty list instead of an empty text.
  return route.paths[0].steps.map((step: Step) => ({
    ...step,
    action: String(step.action),
    instruction: String(step.instruction),
  }))
}

/** Returns the steps of a route through all stops, in their order. The message of an error is for the user. */
export async function findRoute(stops: Point[]) {
  const steps: Step[] = []
  for (let start = 0; start < stops.length - 1; start += maxWaypoints + 1) {
    steps.push(...(await requestSteps(stops.slice(start, start + maxWaypoints + 2))))
  }
  return steps
}
