import type * as icons from '@/shell/icons'

export type Icon = keyof typeof icons

/** A picture with its name, which opens something. */
export interface Tile {
  /** Tells tiles of one name apart. */
  id?: number
  name: string
  icon?: Icon
  /** The address of the picture, for tiles that the service sends. */
  picture?: string
  /** Stands at the corner. */
  count?: number | string
  open(): unknown
}
