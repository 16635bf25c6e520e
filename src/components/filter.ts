import type { Page } from '@/shell/routes'
import type { SearchInfo } from '@/store/searchInfo'

/** A group of chips, of which any number may be marked. Their codes are kept in the order in which they stand here. */
export interface Chips<Filter> {
  title: string
  field: Extract<keyof Filter, string>
  options: [label: string, value: string | number][]
}

/** A row that opens a picker and shows the `label` of what was picked. */
export interface Choice {
  title: string
  field: keyof SearchInfo
  label: string
  picker: Page
}
