/** Entry of orders, returns and purchases: customer or supplier, warehouse, and the step to the settlement. */
import { showToast } from 'vant'
import { computed, reactive, shallowRef } from 'vue'
import { showError } from '@/service/api'
import type { Data } from '@/service/http'
import { onShow, useScreen } from '@/shell/screen'
import { open, type Query, top } from '@/shell/stack'
import { pickers } from '@/store/pickers'
import type { SearchInfo, Warehouse } from '@/store/searchInfo'
import { type Records, read, write } from '@/store/storage'
import { useMode } from '@/store/user'
import type { Totals } from './serviceCart'
import { ownWarehouse, warehouseName } from './warehouse'

/** How the settlement of a cart is opened, and what is checked first. */
export interface SettlementOptions {
  /** Storage key of the warehouse. If set, a warehouse is required. */
  warehouse?: 'selectBranchOrder' | 'selectBranch' | 'selectBranchSupplier'
  /** Message for an empty cart. */
  emptyCartError: string
  /** Message for a total of 0. Without it, such a cart can be settled. */
  zeroTotalError?: string
  openSettlement(): void
  /** Called before `openSettlement`. */
  prepare?(): Promise<unknown>
}

export interface EntryOptions extends SettlementOptions {
  /** Storage keys of customer or supplier and warehouse, for the other screens and as defaults for the next entry. */
  partner: 'selectCustomer' | 'selectCustomerReturn' | 'selectSupplier'
  warehouse: NonNullable<SettlementOptions['warehouse']>
  /** Returns the supplier to use instead of the stored one, if there is one. */
  usablePartner?(stored?: SearchInfo['supplierInfo']): Promise<SearchInfo['supplierInfo']>
  /** The initial warehouse if none is stored. Default: the user's own. */
  ownWarehouse?(): Warehouse
  /** Returns the warehouse to use instead of the selected one. `isNew`: none was selected on this screen yet. */
  usableWarehouse?(chosen: Warehouse, isNew: boolean): Promise<Warehouse>
}

const customers = { field: 'customerList', picker: 'customerSelectList', pickerQuery: { required: true } } as const
const suppliers = { field: 'supplierInfo', picker: 'supplierInfoList', pickerQuery: { require: true } } as const

/**
 * Customer or supplier and warehouse of the cart on this screen. Calls `reloadCart` every time the screen is shown, and
 * when one of them is replaced.
 */
export function useParties(entry: EntryOptions, reloadCart: () => void) {
  const mode = useMode()
  const screen = useScreen()
  const { field, picker, pickerQuery } = entry.partner === 'selectSupplier' ? suppliers : customers
  const partner = shallowRef<Record<string, Data> | undefined>(read(entry.partner))
  const warehouse = shallowRef(read(entry.warehouse) ?? {})
  if (!Object.keys(warehouse.value).length) warehouse.value = entry.ownWarehouse?.() ?? ownWarehouse(mode)
  const nameOf = field === 'customerList' ? 'businessName' : mode === 'dock' ? 'branchName' : 'supplierName'
  let isPicking = false
  let isNew = true
  let check = Promise.resolve()

  function save() {
    if (partner.value) write(entry.partner, partner.value as Records[EntryOptions['partner']] & object)
    write(entry.warehouse, warehouse.value)
    write('searchInfo', { [field]: partner.value, branchInfo: warehouse.value }) // preselected in the pickers
  }

  function applyChoice() {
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
    save()
    if (usable.id !== chosen?.id) reloadCart()
  }

  async function checkWarehouse() {
    const chosen = warehouse.value
    const usable = await entry.usableWarehouse?.(chosen, isNew)
    if (!usable || warehouse.value !== chosen || screen !== top.value) return // a screen above already uses the old one
    isNew = false
    if (usable === chosen) return
    warehouse.value = usable
    save()
    reloadCart()
  }

  onShow(() => {
    if (isPicking) applyChoice()
    isPicking = false
    save()
    reloadCart()
    check = checkPartner().then(checkWarehouse).catch(showError)
  })

  function openPicker(name: 'customerSelectList' | 'supplierInfoList' | 'branchList', query: Query) {
    isPicking = true
    open(`${pickers[mode]}/${name}`, query)
  }

  return reactive({
    partnerName: computed(() => partner.value?.[nameOf]),
    warehouseName: computed(() => warehouseName(mode, warehouse.value)),
    choosePartner: () => openPicker(picker, pickerQuery),
    chooseWarehouse: () => openPicker('branchList', { required: true }),
    /** Waits until supplier and warehouse are checked. Returns false if the user has left the screen. */
    checked: () => check.then(() => screen === top.value),
  })
}

export type Parties = ReturnType<typeof useParties>

/** A cart or its goods chooser. */
interface CartOrChooser {
  lines: { waitUntilSaved(): Promise<boolean> }
  loadTotals(): Promise<Totals>
  isEmpty(): boolean
}

/** Checks the cart after all changes are saved. Returns the function that opens the settlement. */
export async function toSettlement(options: SettlementOptions, { lines, loadTotals, isEmpty }: CartOrChooser) {
  if (!(await lines.waitUntilSaved())) return
  const totals = await loadTotals().catch(showError)
  if (!totals) return
  if (isEmpty()) return showToast(options.emptyCartError)
  if (options.zeroTotalError && !Number(totals.totalAmount)) return showToast(options.zeroTotalError)
  if (options.warehouse && !Object.keys(read(options.warehouse) ?? {}).length) return showToast('请选择仓库')
  await options.prepare?.()
  return () => options.openSettlement()
}
