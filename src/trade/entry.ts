/** The way through an entry: whom its cart is for and which warehouse, then on to its settlement. */
import { showToast } from 'vant'
import { computed, reactive, shallowRef } from 'vue'
import { onShow, useScreen } from '@/shell/screen'
import { open, type Query, top } from '@/shell/stack'
import { pickers } from '@/store/pickers'
import type { SearchInfo, Warehouse } from '@/store/searchInfo'
import { type Records, read, write } from '@/store/storage'
import { useMode } from '@/store/user'
import { tell } from '@/utils/ask'
import type { Data } from '@/utils/request'
import type { Totals } from './serviceCart'
import { ownWarehouse, warehouseName } from './warehouse'

/** From a cart to its settlement. */
export interface Way {
  /** Where the warehouse is kept without which nothing can be settled. */
  warehouse?: 'selectBranchOrder' | 'selectBranch' | 'selectBranchSupplier'
  /** What the user reads whose cart is empty. */
  empty: string
  /** What he reads whose cart costs nothing, where that can't be settled. */
  free?: string
  /** Opens the settlement. */
  settle(): void
  /** Comes before. */
  prepare?(): Promise<unknown>
}

export interface Entry extends Way {
  /** Where it keeps its customer or supplier and its warehouse, for its other screens and for the next time. */
  partner: 'selectCustomer' | 'selectCustomerReturn' | 'selectSupplier'
  warehouse: NonNullable<Way['warehouse']>
  /** The supplier that is to be used in place of the one of the last time, if there is any. */
  usablePartner?(kept?: SearchInfo['supplierInfo']): Promise<SearchInfo['supplierInfo']>
  /** The warehouse with which it begins when none is kept: the user's own, unless the entry says otherwise. */
  ownWarehouse?(): Warehouse
  /** The warehouse that is to be used in place of the chosen one. `isNew`: the user hasn't chosen one here yet. */
  usableWarehouse?(chosen: Warehouse, isNew: boolean): Promise<Warehouse>
}

const customers = { field: 'customerList', picker: 'customerSelectList', needs: { required: true } } as const
const suppliers = { field: 'supplierInfo', picker: 'supplierInfoList', needs: { require: true } } as const

/** Whom the cart on this screen is for and which warehouse. The cart is read on every show, and when they change. */
export function useParties(entry: Entry, readCart: () => void) {
  const mode = useMode()
  const screen = useScreen()
  const { field, picker, needs } = entry.partner === 'selectSupplier' ? suppliers : customers
  const partner = shallowRef<Record<string, Data> | undefined>(read(entry.partner))
  const warehouse = shallowRef(read(entry.warehouse) ?? {})
  if (!Object.keys(warehouse.value).length) warehouse.value = entry.ownWarehouse?.() ?? ownWarehouse(mode)
  const nameOf = field === 'customerList' ? 'businessName' : mode === 'dock' ? 'branchName' : 'supplierName'
  let isPicking = false
  let isNew = true
  let check = Promise.resolve()

  function keep() {
    if (partner.value) write(entry.partner, partner.value as Records[Entry['partner']] & object)
    write(entry.warehouse, warehouse.value)
    write('searchInfo', { [field]: partner.value, branchInfo: warehouse.value }) // the pickers begin with them
  }

  function takeChoice() {
    const { [field]: chosen = partner.value, branchInfo = warehouse.value } = read('searchInfo') ?? {}
    partner.value = chosen
    if (JSON.stringify(branchInfo) === JSON.stringify(warehouse.value)) return
    warehouse.value = branchInfo
    isNew = false
  }

  async function checkPartner() {
    const chosen = partner.value
    const usable = await entry.usablePartner?.(chosen).catch(() => undefined)
    if (!usable || partner.value !== chosen || screen !== top.value) return
    partner.value = usable
    keep()
    if (usable.id !== chosen?.id) readCart()
  }

  async function checkWarehouse() {
    const chosen = warehouse.value
    const usable = await entry.usableWarehouse?.(chosen, isNew)
    if (!usable || warehouse.value !== chosen || screen !== top.value) return // other screens stay with what they began with
    isNew = false
    if (usable === chosen) return
    warehouse.value = usable
    keep()
    readCart()
  }

  onShow(() => {
    if (isPicking) takeChoice()
    isPicking = false
    keep()
    readCart()
    check = checkPartner().then(checkWarehouse).catch(tell)
  })

  function choose(from: 'customerSelectList' | 'supplierInfoList' | 'branchList', query: Query) {
    isPicking = true
    open(`${pickers[mode]}/${from}`, query)
  }

  return reactive({
    partnerName: computed(() => partner.value?.[nameOf]),
    warehouseName: computed(() => warehouseName(mode, warehouse.value)),
    choosePartner: () => choose(picker, needs),
    chooseWarehouse: () => choose('branchList', { required: true }),
    /** Waits until supplier and warehouse are those that will be used. False: the user has left meanwhile. */
    checked: () => check.then(() => screen === top.value),
  })
}

export type Parties = ReturnType<typeof useParties>

/** A cart, or the chooser that fills it. */
interface Filled {
  lines: { settled(): Promise<boolean> }
  sum(): Promise<Totals>
  isEmpty(): boolean
}

/** What leads on to the settlement, when every change has reached the service and nothing is missing. */
export async function toSettlement(way: Way, { lines, sum, isEmpty }: Filled) {
  if (!(await lines.settled())) return
  const totals = await sum().catch(tell)
  if (!totals) return // nobody knows what is in it
  if (isEmpty()) return showToast(way.empty)
  if (way.free && !Number(totals.totalAmount)) return showToast(way.free)
  if (way.warehouse && !Object.keys(read(way.warehouse) ?? {}).length) return showToast('请选择仓库')
  await way.prepare?.()
  return () => way.settle()
}
