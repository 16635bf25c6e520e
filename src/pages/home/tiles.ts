import type { Tile } from '@/components/tiles'
import type { LoadState } from '@/composables/asyncData'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { type FilterKey, type Records, write } from '@/store/storage'

/** A function on the home tab of a standalone company, as returned by the service. */
export interface HomeFunction {
  id: number
  functionId?: number
  functionName: string
  iconUrl?: string
  jumpUrl: string
}

/** Some lists contain the functions themselves: then their `id` is the function id. */
export const functionIdOf = ({ functionId, id }: HomeFunction) => functionId ?? id

/** The content of the home tab, for both connected and standalone companies. */
export interface Workspace {
  /** Buttons in the title bar. */
  actions: Tile[]
  /** Figures of today. Undefined until they have loaded. */
  figures: { total?: number | string; people?: number | string; paid?: number | string; refunded?: number | string }
  todos: Tile[]
  functions: Tile[]
  functionsState: LoadState
  load(): void
  showAll?(): void
}

/** Opens a list with this filter. */
export function openFiltered<K extends FilterKey>(list: Page, key: K, filter: Records[K]) {
  write(key, filter)
  open(list, { type: 1 })
}

/** For to-do tiles: like `openFiltered`, but also makes the list reload. */
export function openTodos<K extends FilterKey>(list: Page, key: K, filter: Records[K]) {
  openFiltered(list, key, filter)
  write('refreshList', true)
}
