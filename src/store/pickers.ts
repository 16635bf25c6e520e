import type { Page } from '@/shell/routes'
import { useVisit } from '@/shell/screen'
import type { Query } from '@/shell/stack'
import type { SearchInfo } from './searchInfo'
import { take, write } from './storage'

/** Where the pickers stand for the two kinds of company. */
export const pickers = {
  dock: '/pages/commonPage/searchCommonPage',
  alone: '/pages/commonPage/searchCommonPage_alone',
} as const

/**
 * Gives a function that opens a picker, which marks what `chosen` holds. It answers when this screen is shown again:
 * with the user's choice in its field, or with `chosen` as it was when the user went back.
 */
export function usePicker() {
  const visit = useVisit()
  return async (picker: Page, chosen: SearchInfo, query?: Query): Promise<SearchInfo> => {
    write('searchInfo', chosen)
    await visit(picker, query)
    return take('searchInfo') ?? {}
  }
}
