import { reactive, watch } from 'vue'
import { request } from '@/service/api'
import type { LevelPrice, OrderRuleType, Specification } from './goodsParts'
import type { ReviewLine } from './review'
import type { SortOrder, TypedPicks } from './sortOrder'
import { read, write } from './storage'
import { userInfo } from './user'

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
  /** The sort order that is open on the picking screens. It and `typedPicks` survive a reload of the app by the phone. */
  pickInfo?: SortOrder
  typedPicks: TypedPicks
  /** The driver selected on the timeline of a track, for the map below. */
  refreshSelectDriver?: { sysUserId: number; name: string }
  /** Number of the waybill that was loaded onto a car on the detail screen. The list updates its row. */
  refreshsheetNoItem?: string
  /** Id of the waybill that was signed for there. */
  replaceItemId?: number
  /** Id of the delivery task that was assigned to a driver on the detail screen. */
  spliceItemId?: number
  /** The list of sort orders has to reload when it is shown. */
  refreshPickList?: boolean
  /** Id of the sort order whose shortage was refunded. The list removes its row. */
  refundedSortOrder?: number
  /** Goods in the packing review with less packed than picked. */
  differGoodsList: ReviewLine[]
  /** The connected company has several stores. */
  isStartOrganization?: boolean
  /** Specifications of the edited goods, for the screen that selects them and back. */
  selectList: Specification[]
  /** Saved specifications that were removed there. */
  delectSpecific: Specification[]
  /** Prices of one specification by customer level, for the screen that edits them and back. */
  levelSpecificationInfoList: LevelPrice[]
  /** The order rule that was selected for a specification. */
  lessFlagInfo: { value?: OrderRuleType; label?: string }
  /** Index of the row whose prices or rule were changed, or -1. */
  changeIndex: number | string
}>({
  companyConfig: {},
  pickInfo: read('pickInfo'),
  typedPicks: read('typedPicks') ?? {},
  differGoodsList: [],
  selectList: [],
  delectSpecific: [],
  levelSpecificationInfoList: [],
  lessFlagInfo: {},
  changeIndex: -1,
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

/** Returns a value that another screen has left for this one, and removes it. */
export function takeShared<K extends 'refreshsheetNoItem' | 'replaceItemId' | 'spliceItemId' | 'refundedSortOrder'>(
  key: K,
) {
  const value = store[key]
  delete store[key]
  return value
}

/** Reloads the configuration. The store keeps the old one until the response arrives, and if the request fails. */
export async function getCompanyConfiguration() {
  const { companyId } = userInfo()
  store.companyConfig = (await request<CompanyConfig | null>('getCompanyConfiguration', { companyId })) ?? {}
  return store.companyConfig
}

export async function getSysConfig() {
  store.isStartOrganization =
    (await request('getSysConfig', { companyId: userInfo().companyId }))?.isStartOrganization ?? false
}
