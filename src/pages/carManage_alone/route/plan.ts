/** Data that the route planning screen exchanges with the page in its iframe. */
import type { Step } from '@/platform/driving'
import type { Point } from '@/platform/position'

/** A customer on the driver's routes. */
export interface RouteCustomer {
  id: number
  realName?: string
  positioningLongitudeAndLatitude: string
  positioningAddress?: string
  /** Straight-line distance from the phone in metres. */
  distance: number
}

export interface RoutePlan {
  /** Nearest first. */
  customerList: RouteCustomer[]
  /** Position of the phone. */
  locationPoint: Point
  /** Sum of all distances in metres. */
  distanceCount: number
}

/** Functions that the app provides, because native features aren't available in an iframe. */
export interface AppFunctions {
  findWay(stops: Point[]): Promise<Step[]>
  showPlace(point: Point, name: string): void
}

declare global {
  interface Window {
    /** Defined by the page, called by the app to show a plan. */
    jsfunction?(plan: RoutePlan, app: AppFunctions): void
  }
}
