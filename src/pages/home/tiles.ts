import type { Tile } from '@/components/tiles'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { type FilterKey, type Records, write } from '@/store/storage'
import type { LoadState } from '@/utils/lists'

/** A function that a standalone company gives its staff, as the service sends it. */
export interface HomeFunction {
  id: number
  functionId?: number
  functionName: string
  iconUrl?: string
  jumpUrl: string
}

/** A record without a function id is that of the function itself. */
export const functionIdOf = ({ functionId, id }: HomeFunction) => functionId ?? id

/** What the home tab shows, for either kind of company. */
export interface Workspace {
  /** At the right of the title. */
  actions: Tile[]
  /** Of today; each is missing until the service has told it. */
  figures: { total?: number | string; people?: number | string; paid?: number | string; refunded?: number | string }
  todos: Tile[]
  functions: Tile[]
  functionsState: LoadState
  load(): void
  showAll?(): void
}

/** Opens a list that shows only what the filter lets through. */
export function openFiltered<K extends FilterKey>(list: Page, key: K, filter: Records[K]) {
  write(key, filter)
  open(list, { type: 1 })
}

/** The same from a to-do tile: the list also loads anew. */
export function openWaiting<K extends FilterKey>(list: Page, key: K, filter: Records[K]) {
  openFiltered(list, key, filter)
  write('refreshList', true)
}
