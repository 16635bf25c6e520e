/** The settlement of a cart: the checks before it, the summary on its screen, and the submission of the order. */
import { showSuccessToast, showToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { useAsyncData } from '@/composables/asyncData'
import { showError } from '@/service/api'
import { onShow } from '@/shell/screen'
import { read } from '@/store/storage'
import { type CartId, invalidateCart, loadCart } from '../cart/cart'
import type { Totals } from '../cart/serviceCart'
import type { CartSummary } from '../cart/summary'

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

/** A cart or its goods chooser. */
interface CartOrChooser {
  lines: { waitUntilSaved(scans?: Promise<void>, tapTime?: number): Promise<boolean> }
  /** Only carts to which goods can be scanned have this queue. */
  scanInTurn?(work: () => Promise<void>): Promise<void>
  loadTotals(): Promise<Totals>
  isEmpty(): boolean
}

/** Checks the cart after all scanned codes and changes are saved. Returns the function that opens the settlement. */
export async function checkOut(
  options: SettlementOptions,
  { lines, scanInTurn, loadTotals, isEmpty }: CartOrChooser,
  tapTime = performance.now(),
) {
  const isSaved = () => {
    const scans = scanInTurn?.(async () => {})
    return lines.waitUntilSaved(scans, tapTime)
  }
  if (!(await isSaved())) return
  const totals = await loadTotals().catch(showError)
  if (!totals || !(await isSaved())) return // the user may have gone on while the totals were loading
  if (isEmpty()) return showToast(options.emptyCartError)
  if (options.zeroTotalError && !Number(totals.totalAmount)) return showToast(options.zeroTotalError)
  if (options.warehouse && !Object.keys(read(options.warehouse) ?? {}).length) return showToast('请选择仓库')
  await options.prepare?.()
  return () => options.openSettlement()
}

export interface Bill<Input> extends CartSummary {
  /** Sends the order. */
  submit(input: Input): Promise<SubmittedOrder>
}

export interface SubmittedOrder {
  /** Tells the user that the order was saved. */
  message: string
  openNext(): void
}

/** The bill on the settlement screen. It is reloaded every time the screen is shown: the user may have changed the cart. */
export function useBill<B extends CartSummary>(cart: CartId, loadBill: () => Promise<B>) {
  const bill = useAsyncData(() => loadCart(cart, loadBill))
  onShow(bill.reload)
  return bill
}

/** Submits an order and opens the next screen. */
export async function submitOrder(cart: CartId, submit: () => Promise<SubmittedOrder>, waiting = '创建中，请稍等...') {
  invalidateCart(cart)
  const { message, openNext } = await whileLoading(waiting, submit())
  showSuccessToast(message)
  openNext()
}
