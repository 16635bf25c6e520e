import type * as icons from '@/shell/icons'

export type Icon = keyof typeof icons

/** A button with a picture and a name. */
export interface Tile {
  /** For tiles whose names aren't unique. */
  id?: number
  name: string
  icon?: Icon
  /** URL of the picture, for tiles that the service sends. */
  picture?: string
  /** Shown as a badge. */
  count?: number | string
  open(): unknown
}
