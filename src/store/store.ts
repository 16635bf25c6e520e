import { reactive } from 'vue'
import { ask } from '@/utils/ask'
import type { LevelPrice, OrderRule, Specification } from './goodsParts'
import type { ReviewLine } from './review'
import type { SortOrder } from './sortOrder'
import { userInfo } from './user'

/** The company's configuration, as the service sends it. */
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

/** What the screens of one flow hand to each other in memory. It ends with the app. */
export const store = reactive<{
  companyConfig: CompanyConfig
  /** That of the customer whose sign-in is edited: passwords go neither into addresses nor into storage. */
  customerPassword?: string
  /** The sort order on the picking screens. */
  pickInfo?: SortOrder
  /** What the picker has typed, by line, until it is recorded: it outlasts tabs, searches and a visit to other screens. */
  typedPicks: Map<number, string>
  /** The driver last chosen on the timeline of a track, on the way back to the map. */
  refreshSelectDriver?: { sysUserId: number; name: string }
  /** The waybill that has been loaded on its detail, by its number. */
  refreshsheetNoItem?: string
  /** The one that has been signed for there. */
  replaceItemId?: number
  /** The task that has got a driver on its detail. */
  spliceItemId?: number
  /** The list of what is to be picked loads anew when it is shown. */
  refreshPickList?: boolean
  /** The sort order whose shortage has been refunded, for the list of these. */
  refundedSortOrder?: number
  /** What was reviewed short of what was picked. */
  differGoodsList: ReviewLine[]
  /** Whether the connected company runs several stores. */
  isStartOrganization?: boolean
  /** What new goods come in, on the way to the screen where it is chosen and back. */
  selectList: Specification[]
  /** What has been taken away there of stored goods. */
  delectSpecific: Specification[]
  /** What the levels pay for one specification, on the way to the screen of these prices and back. */
  levelSpecificationInfoList: LevelPrice[]
  /** How a specification may be ordered, on the way back. */
  lessFlagInfo: { value?: OrderRule; label?: string }
  /** The row whose prices or rule come back; -1 when none does. */
  changeIndex: number | string
}>({
  companyConfig: {},
  typedPicks: new Map(),
  differGoodsList: [],
  selectList: [],
  delectSpecific: [],
  levelSpecificationInfoList: [],
  lessFlagInfo: {},
  changeIndex: -1,
})

/** Asks for the configuration anew. Until it has come, and when it doesn't, the last one stands in the store. */
export async function getCompanyConfiguration() {
  const { companyId } = userInfo()
  store.companyConfig = (await ask<CompanyConfig | null>('getCompanyConfiguration', { companyId })) ?? {}
  return store.companyConfig
}

export async function getSysConfig() {
  store.isStartOrganization =
    (await ask('getSysConfig', { companyId: userInfo().companyId }))?.isStartOrganization ?? false
}
