import { shallowRef } from 'vue'
import type { Point } from '@/platform/position'
import type * as icons from '@/shell/icons'
import { trackPrompt } from '@/shell/popups'

/** A marker on a map. */
export interface Mark {
  id: number | string
  point: Point
  label?: string
  /** Shown in a popup when the marker is tapped. */
  title?: string
  /** Without an icon, the marker is a dot for the phone's own position. */
  icon?: keyof typeof icons
  /** Draws a small dot, for maps with very many markers. */
  small?: boolean
  chosen?: boolean
}

/** The points that a map fits into view, zoomed in to level `zoom` at most. Default: the current level. */
export interface View {
  points: Point[]
  zoom?: number
}

/** The centre of a map while no position is known. */
export const defaultPoint: Point = { latitude: 24.803264, longitude: 120.78764 }

/** A position in GCJ-02. The address is empty if none was found. */
export interface ChosenPlace extends Point {
  address: string
}

/** Receives the chosen place. The map picker is open while this is set. */
export const onPlaceChosen = shallowRef<(place?: ChosenPlace) => void>()

/** Opens the map picker at the phone's position. Resolves with undefined if the user closes it. */
export const choosePlace = () =>
  trackPrompt(
    new Promise<ChosenPlace | undefined>((resolve) => {
      onPlaceChosen.value?.() // the user has tapped twice before the map picker was loaded
      onPlaceChosen.value = (place) => {
        onPlaceChosen.value = undefined
        resolve(place)
      }
    }),
  )
