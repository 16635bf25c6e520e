import { useScreen } from '@/shell/screen'
import { read } from '@/store/storage'
import { useMode } from '@/store/user'
import type { Purchase } from './purchase'
import { alone } from './purchaseAlone'
import { dock } from './purchaseDock'
import { useEditedPurchase } from './purchaseEdited'
import { refund } from './purchaseRefund'

/** The folder tells what a new order is: a purchase of either kind of company, or goods that go back. */
export function useNewPurchase() {
  const mode = useMode()
  return useScreen().path.startsWith(refund.folder) ? refund : { dock, alone }[mode]
}

/** Standalone companies edit purchases on the same screens. */
export function usePurchase(): Purchase {
  const purchase = useNewPurchase()
  return purchase === alone && read('operType') === 2 ? useEditedPurchase() : purchase
}
