/**
 * What is being counted lies in storage: it outlives the app, and after each count the editor is opened anew. There is room for
 * one document. What another one, or another user, has left there is put aside and comes back with it.
 */
import { reactive, watch } from 'vue'
import { onShow } from '@/shell/screen'
import type { CountDraft } from '@/store/countedGoods'
import { read, remove, take, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { merge } from './count'

/** Sheets are counted by one, or made of the entries of several. */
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

const look = () => Object.fromEntries(keys.map((key) => [key, read(key)])) as CountDraft
function put<K extends keyof CountDraft>(key: K, value: CountDraft[K]) {
  if (value === undefined) remove(key)
  else write(key, value as never)
}

/** Nothing was chosen, typed or counted yet. */
const isBlank = ({ id, sheetNo, uniqueFlagId, ...work }: CountDraft) =>
  Object.values(work).every((value) => value === undefined)
const mine = (kind: Kind) => `${userInfo().id} ${kind}`
const ownerOf = (kind: Kind) => read('inventoryDraftOf') ?? mine(kind)

/** Makes room for a document that the service holds, or for a new one. */
export function openDraft(kind: Kind, document: Pick<CountDraft, 'id' | 'sheetNo'> = {}) {
  const open = look()
  const openName = `${ownerOf(kind)} ${open.id ?? ''}`
  const name = `${mine(kind)} ${document.id ?? ''}`
  write('inventoryDraftOf', mine(kind))
  if (name === openName && !isBlank(open)) return
  const { [name]: draft = document as CountDraft, ...others } = read('inventoryDrafts') ?? {}
  write('inventoryDrafts', isBlank(open) ? others : { ...others, [openName]: open })
  for (const key of keys) put(key, draft[key])
}

/** The draft on the screen of its editor, with the goods that have just been counted. Each change goes into storage at once. */
export function useDraft(kind: Kind) {
  if (ownerOf(kind) !== mine(kind)) openDraft(kind)
  const counted = take('submitGoods')
  if (counted) write('inventoryGoodsList', merge(read('inventoryGoodsList') ?? [], counted))
  const draft = reactive(look())
  const renew = () => void Object.assign(draft, look())
  for (const key of keys) {
    watch(
      () => draft[key],
      (value) => put(key, value),
      { deep: true, flush: 'sync' },
    )
  }
  onShow(renew)
  return { draft, renew, hasCounted: !!counted }
}
