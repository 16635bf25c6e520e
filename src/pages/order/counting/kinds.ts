import { useScreen } from '@/shell/screen'
import { type CountFlow, folders } from './documents'
import type { Kind } from './draft'
import { entry } from './entries'
import { sheet } from './sheets'

// biome-ignore lint/suspicious/noExplicitAny: a list has the rows of one kind of document
export const countsByKind: Record<Kind, CountFlow<any, any>> = { sheet, entry }

/** Both kinds share their screens. The folder in the path determines the kind. */
export const useKind = (): Kind => (useScreen().path.startsWith(folders.sheet) ? 'sheet' : 'entry')
