import { reactive } from 'vue'

/** The company's configuration, as the service sends it. */
export interface CompanyConfig {
  /** Minutes between two reports of a driver's position. */
  pullPositioningInterval?: number | ''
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
}>({ companyConfig: {} })
