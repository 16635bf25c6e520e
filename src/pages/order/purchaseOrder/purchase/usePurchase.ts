import { useScreen } from '@/shell/screen'
import { read } from '@/store/storage'
import { useMode } from '@/store/user'
import type { Purchase } from './purchase'
import { alone } from './purchaseAlone'
import { dock } from './purchaseDock'
import { useEditedPurchase } from './purchaseEdited'
import { refund } from './purchaseRefund'

/** The folder of the screen decides whether this is a purchase or a return to a supplier. */
export function useNewPurchase() {
  const mode = useMode()
  return useScreen().path.startsWith(refund.folder) ? refund : { dock, alone }[mode]
}

/** Standalone companies use the same screens for editing a purchase. */
export function usePurchase(): Purchase {
  const purchase = useNewPurchase()
  return purchase === alone && read('operType') === 2 ? useEditedPurchase() : purchase
}
