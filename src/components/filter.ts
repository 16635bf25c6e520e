import type { Page } from '@/shell/routes'
import type { SearchInfo } from '@/store/searchInfo'

/** What a chip stands for: a code, or a record that is told apart by its id or its value. */
export type Mark = string | number | boolean | { id: number } | { value: number | string }

export const codeOf = (mark: Mark) => String(typeof mark === 'object' ? ('id' in mark ? mark.id : mark.value) : mark)

/** A group of chips, of which any number may be marked. What they stand for is kept in the order of the chips. */
export interface Chips<Filter> {
  title: string
  field: Extract<keyof Filter, string>
  options: [label: string, value: Mark][]
  /** One at most is marked, and kept by itself. */
  isSingle?: boolean
  /** Of a single mark: it is never missing, and this when the user has chosen none. */
  usual?: Mark
}

/** A row that opens a picker and shows the `label` of what was picked. */
export interface Choice {
  title: string
  field: keyof SearchInfo
  label: string
  picker: Page
}
