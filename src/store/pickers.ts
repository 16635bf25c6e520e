import type { Page } from '@/shell/routes'
import { useOpenAndWait } from '@/shell/screen'
import type { Query } from '@/shell/stack'
import type { SearchInfo } from './searchInfo'
import { take, write } from './storage'

/** Folders of the picker screens. */
export const pickers = {
  dock: '/pages/commonPage/searchCommonPage',
  alone: '/pages/commonPage/searchCommonPage_alone',
} as const

/**
 * Returns a function that opens a picker with the current selection. Its promise resolves when this screen is shown
 * again: with the new selection, or with the old one if the user went back.
 */
export function usePicker() {
  const openAndWait = useOpenAndWait()
  return async (picker: Page, selected: SearchInfo, query?: Query): Promise<SearchInfo> => {
    write('searchInfo', selected)
    await openAndWait(picker, query)
    return take('searchInfo') ?? {}
  }
}
