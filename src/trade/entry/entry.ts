/** Entry of orders, returns and purchases, and the choice of their customer or supplier and warehouse. */
import { computed, reactive, shallowRef } from 'vue'
import { useAsyncNavigation } from '@/composables/actions'
import { showError } from '@/service/api'
import type { Data } from '@/service/http'
import { onShow, useScreen, useSetQuery } from '@/shell/screen'
import { open, type Query, stack, top } from '@/shell/stack'
import { pickers } from '@/store/pickers'
import type { SearchInfo, Warehouse } from '@/store/searchInfo'
import { type Records, read, write } from '@/store/storage'
import { useMode } from '@/store/user'
import { type CartFlow, type CartGoods, useCart } from '../cart/cart'
import type { ChooserFlow } from '../cart/chooser'
import type { CartSummary } from '../cart/summary'
import { checkOut, type SettlementOptions } from './settlement'
import { ownWarehouse, warehouseName } from './warehouse'

interface Settlement {
  loadBill(): Promise<CartSummary>
}

/**
 * Valet orders, returns, purchases and stock-in orders are entered in the same way: the user chooses a customer or
 * supplier, fills a cart and submits it on the settlement screen. Each kind has a composable that returns this.
 */
export interface OrderEntry<S extends Settlement = Settlement> {
  /** Customer or supplier and warehouse. Calls `reloadCart` whenever the screen is shown or one of them is replaced. */
  useParties(reloadCart: () => void): EntryParties
  cart: CartFlow<CartGoods, Data>
  /** The cart on the screen that shows all of it. */
  cartList: CartFlow<CartGoods, Data>
  /** The goods chooser for this cart. */
  goods: ChooserFlow<CartGoods, Data>
  openGoods(): void
  settlementOptions: SettlementOptions
  /** For the settlement screen. */
  useSettlement(): S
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
  const setQuery = useSetQuery()
  let isNew = !screen.query.hasWarehouse // the phone may reload the app
  let check = Promise.resolve()

  function save() {
    if (partner.value) write(entry.partner, partner.value as Records[EntryOptions['partner']] & object)
    write(entry.warehouse, warehouse.value)
    write('searchInfo', { [field]: partner.value, branchInfo: warehouse.value }) // preselected in the pickers
  }

  function applyChoice() {
    setQuery({ isPicking: '' })
    const { [field]: chosen = partner.value, branchInfo = warehouse.value } = read('searchInfo') ?? {}
    partner.value = chosen
    if (JSON.stringify(branchInfo) === JSON.stringify(warehouse.value)) return
    warehouse.value = branchInfo
    isNew = false
    setQuery({ hasWarehouse: 'true' })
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
    if (screen.query.isPicking) applyChoice()
    save()
    reloadCart()
    check = checkPartner().then(checkWarehouse).catch(showError)
  })

  function openPicker(name: 'customerSelectList' | 'supplierInfoList' | 'branchList', query: Query) {
    setQuery({ isPicking: 'true' }) // the phone may reload the app while the picker is open
    open(`${pickers[mode]}/${name}`, query)
  }

  return reactive({
    partnerName: computed(() => partner.value?.[nameOf]),
    warehouseName: computed(() => warehouseName(mode, warehouse.value)),
    choosePartner: () => openPicker(picker, pickerQuery),
    chooseWarehouse: () => openPicker('branchList', { required: true }),
    /** Waits until supplier and warehouse are checked. Returns false if the user has left the screen in the meantime. */
    checked() {
      const startStack = stack.value
      return check.then(() => startStack === stack.value)
    },
  })
}

/** For the entry screen: the cart, and the handlers of its buttons for choosing goods and for ordering. */
export function useEntry(entry: OrderEntry) {
  const cart = shallowRef(useCart(entry.cart, true))
  /** Switches to another cart if customer, supplier or warehouse have changed. */
  function reload() {
    if (JSON.stringify(entry.cart.key()) !== JSON.stringify(cart.value.key)) cart.value = useCart(entry.cart, true)
    cart.value.reload()
  }
  const parties = entry.useParties(reload)
  return {
    cart,
    reload,
    parties,
    choose: useAsyncNavigation(async () => (await parties.checked()) && entry.openGoods),
    order: useAsyncNavigation(async () => {
      const tapTime = performance.now()
      const tappedCart = cart.value
      const openSettlement = (await parties.checked()) && (await checkOut(entry.settlementOptions, cart.value, tapTime))
      return cart.value === tappedCart && openSettlement // the user hasn't seen the cart of another warehouse yet
    }),
  }
}

export type Parties = ReturnType<typeof useParties>

/**
 * While an order is edited, its warehouse and sometimes its supplier are fixed: the functions for choosing them are
 * missing.
 */
type EntryParties = Partial<Parties> & Pick<Parties, 'checked'>
