/** What the screen of the route and the page in it hand each other. */
import type { Step } from '@/platform/driving'
import type { Point } from '@/platform/position'

/** A customer on the driver's routes. */
export interface RouteCustomer {
  id: number
  realName?: string
  positioningLongitudeAndLatitude: string
  positioningAddress?: string
  /** Metres from the phone, as the crow flies. */
  distance: number
}

export interface RoutePlan {
  /** The nearest first. */
  customerList: RouteCustomer[]
  /** Where the phone is, in WGS-84. */
  locationPoint: Point
  /** The sum of all distances. */
  distanceCount: number
}

/** What the app does for the page: in a frame, phones lend no page their own powers. */
export interface Helper {
  findWay(stops: Point[]): Promise<Step[]>
  showPlace(point: Point, name: string): void
}

declare global {
  interface Window {
    /** The page draws the plan. */
    jsfunction?(plan: RoutePlan, helper: Helper): void
  }
}
