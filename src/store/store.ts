import { reactive } from 'vue'
import { ask } from '@/utils/ask'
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

/** A sort order: the picking of one customer's order. */
export interface SortOrder {
  id: number
  sheetNo: string
  /** True: the user picks it; false: he helps the one who does. */
  isPicker: boolean
}

/** What the screens of one flow hand to each other in memory. It ends with the app. */
export const store = reactive<{
  companyConfig: CompanyConfig
  /** That of the customer whose sign-in is edited: passwords go neither into addresses nor into storage. */
  customerPassword?: string
  /** The sort order on the picking screens. */
  pickInfo?: SortOrder
  /** Whether the connected company runs several stores. */
  isStartOrganization?: boolean
}>({ companyConfig: {} })

/** Asks for the configuration anew. Until it has come, and when it doesn't, the last one stands in the store. */
export async function getCompanyConfiguration() {
  const { companyId } = userInfo()
  store.companyConfig = (await ask<CompanyConfig | null>('getCompanyConfiguration', { companyId })) ?? {}
  return store.companyConfig
}

export async function getSysConfig() {
  const { isStartOrganization } = await ask('getSysConfig', { companyId: userInfo().companyId })
  store.isStartOrganization = isStartOrganization
}
