/**
 * The draft of a stock-taking document. It is kept in storage, because the app may be closed and the editor opens again
 * after each count. The storage keys have room for one document: the drafts of other documents and users are set aside
 * under their names, and restored when they are opened again.
 */
import { reactive, watch } from 'vue'
import { onShow } from '@/shell/screen'
import type { CountDraft } from '@/store/countedGoods'
import { read, remove, take, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { mergeCount } from './count'

/** A sheet contains the counts of one user, or is merged from the entries of several. */
export type Kind = 'sheet' | 'entry'

const keys = [
  'id',
  'sheetNo',
  'selectOrder',
  'inventoryGoodsList',
  'submitGoods',
  'inventoryOrderName',
  'remark',
  'inventoryParties',
  'inventoryOrderRemark',
  'uniqueFlagId',
] as const satisfies (keyof CountDraft)[]

export const dropDraft = () => remove(...keys)

const readDraft = () => Object.fromEntries(keys.map((key) => [key, read(key)])) as CountDraft
function writeField<K extends keyof CountDraft>(key: K, value: CountDraft[K]) {
  if (value === undefined) remove(key)
  else write(key, value as never)
}

/** Nothing has been chosen, entered or counted yet. */
const isBlank = ({ id, sheetNo, uniqueFlagId, ...input }: CountDraft) =>
  Object.values(input).every((value) => value === undefined)
const ownName = (kind: Kind) => `${userInfo().id} ${kind}`
const storedName = (kind: Kind) => read('inventoryDraftOf') ?? ownName(kind)

/** Opens the draft of a saved or new document, and sets the current one aside. */
export function openDraft(kind: Kind, document: Pick<CountDraft, 'id' | 'sheetNo'> = {}) {
  const current = readDraft()
  const currentName = `${storedName(kind)} ${current.id ?? ''}`
  const name = `${ownName(kind)} ${document.id ?? ''}`
  write('inventoryDraftOf', ownName(kind))
  if (name === currentName && !isBlank(current)) return
  const { [name]: draft = document as CountDraft, ...others } = read('inventoryDrafts') ?? {}
  write('inventoryDrafts', isBlank(current) ? others : { ...others, [currentName]: current })
  for (const key of keys) writeField(key, draft[key])
}

/** The draft for its editor, including goods that were just counted. Every change is written to storage at once. */
export function useDraft(kind: Kind) {
  if (storedName(kind) !== ownName(kind)) openDraft(kind)
  const counted = take('submitGoods')
  if (counted) write('inventoryGoodsList', mergeCount(read('inventoryGoodsList') ?? [], counted))
  const draft = reactive(readDraft())
  const reload = () => void Object.assign(draft, readDraft())
  for (const key of keys) {
    watch(
      () => draft[key],
      (value) => writeField(key, value),
      { deep: true, flush: 'sync' },
    )
  }
  onShow(reload)
  return { draft, reload, hasCounted: !!counted }
}
