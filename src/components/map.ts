import { shallowRef } from 'vue'
import type { Point } from '@/platform/position'
import type * as icons from '@/shell/icons'
import { asking } from '@/shell/popups'

/** A place that a map marks. */
export interface Mark {
  id: number | string
  point: Point
  label?: string
  /** What a tap shows. */
  title?: string
  /** Without one it is a dot: the phone's own position. */
  icon?: keyof typeof icons
  /** One of very many: a small dot. */
  small?: boolean
  chosen?: boolean
}

/** The places that a map brings into sight, but no nearer than `zoom`; without one, than it is now. */
export interface View {
  points: Point[]
  zoom?: number
}

/** What maps show while no position is known. */
export const somewhere: Point = { latitude: 24.803264, longitude: 120.78764 }

/** A position in GCJ-02 with its address, which is empty when nobody knows it. */
export interface ChosenPlace extends Point {
  address: string
}

/** Takes the chosen place, as long as somebody waits for it: that opens the sheet. */
export const chosen = shallowRef<(place?: ChosenPlace) => void>()

/** Lets the user choose a place on a map, from the phone's position on. Nothing comes back when the user leaves the map. */
export const choosePlace = () =>
  asking(
    new Promise<ChosenPlace | undefined>((resolve) => {
      chosen.value = (place) => {
        chosen.value = undefined
        resolve(place)
      }
    }),
  )
