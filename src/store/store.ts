import { reactive, watch } from 'vue'
import { listen } from '@/shell/events'
import type { LevelPrice, OrderRuleType, Specification } from './goodsParts'
import type { PickingOrder, TypedPicks } from './pickingOrder'
import type { ReviewLine } from './review'
import { read, write } from './storage'

/** The company's configuration from the service. */
export interface CompanyConfig {
  /** Minutes between two reports of a driver's position. */
  pullPositioningInterval?: number | string
  sortingRules?: 1 | 2
  sortingMethodList?: unknown[]
  isShowSortPickTaskAmt?: boolean
  isOpenSorting?: boolean
  locationType?: 1 | 2
  checkInPrice?: number
  isOpenWarehouseDivisionMode?: boolean
  isShareShowPrice?: boolean
  onlinePayType?: number
  isShowOrderReceiptOvertakeAmount?: boolean
  isOpenAccept?: boolean
  isSubmitReviewGoodsOfZero?: boolean
  isPurchaseSetLastInPrice?: boolean
  supportNegative?: boolean
}

/** Data that screens share in memory. It is lost when the app is closed. */
export const store = reactive<{
  companyConfig: CompanyConfig
  /** For the screen that edits a customer's account. Passwords must not be in addresses or in storage. */
  customerPassword?: string
  /** The order that is being picked. It and `typedPicks` survive a reload of the app by the phone. */
  pickInfo?: PickingOrder
  typedPicks: TypedPicks
  /** The driver selected on the timeline of a track, for the map below. */
  trackedDriver?: { sysUserId: number; name: string }
  /** Number of the waybill that was loaded onto a car on the detail screen. The list updates its row. */
  loadedWaybillNo?: string
  /** Id of the waybill that was signed for there. */
  signedWaybillId?: number
  /** Id of the delivery task that was assigned to a driver on the detail screen. */
  assignedTaskId?: number
  /** The list of picking orders has to reload when it is shown. */
  isPickingListStale?: boolean
  /** Id of the picking order whose shortage was refunded. The list removes its row. */
  refundedPickingOrderId?: number
  /** Goods in the packing review with less packed than picked. */
  differingLines: ReviewLine[]
  /** The connected company has several stores. */
  isStartOrganization?: boolean
  /** Specifications of the edited goods, for the screen that selects them and back. */
  specifications: Specification[]
  /** Prices of one variant by customer level, for the screen that edits them and back. */
  levelPrices: LevelPrice[]
  /** The order rule that was selected for a variant. */
  orderRule: { value?: OrderRuleType; label?: string }
  /** Index of the row whose prices were changed, or -1. */
  changedIndex: number
}>({
  companyConfig: {},
  pickInfo: read('pickInfo'),
  typedPicks: read('typedPicks') ?? {},
  differingLines: [],
  specifications: [],
  levelPrices: [],
  orderRule: {},
  changedIndex: -1,
})

watch(
  () => store.pickInfo,
  (order) => order && write('pickInfo', order),
  { flush: 'sync' },
)
watch(
  () => store.typedPicks,
  (typedPicks) => write('typedPicks', typedPicks),
  { deep: true, flush: 'sync' },
)

listen('signedOut', () => {
  // The next user may belong to another company.
  store.companyConfig = {}
  store.isStartOrganization = undefined
  store.typedPicks = {}
})

/** Returns a value that another screen has left for this one, and removes it. */
export function takeShared<
  K extends 'loadedWaybillNo' | 'signedWaybillId' | 'assignedTaskId' | 'refundedPickingOrderId',
>(key: K) {
  const value = store[key]
  delete store[key]
  return value
}
