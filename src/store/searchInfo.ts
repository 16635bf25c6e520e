/**
 * Data that a screen exchanges with its pickers. The screen saves the current selection in `searchInfo`, and the picker
 * replaces one field with the selected row of the service.
 */
import type { CustomerRow } from './customer'

/** Connected companies use `branchNo` and `branchName`, standalone ones `id` and `warehouseName`. */
export interface Warehouse {
  branchNo?: string
  branchName?: string
  id?: number
  warehouseName?: string
}

/** A unit or variant of goods. Each has its own storage location. */
export interface StoredGoods {
  goodsId: number
  isSpecification: boolean
  packId?: number
  specificationId?: number
  goodsName: string
  goodsCode?: string
  barcode: string
  /** Name of the unit or variant. */
  goodsUnit: string
  goodsImageUrl?: string
}

/**
 * The selected rows, by kind. Connected and standalone companies use different fields. An empty selection may be
 * undefined, an empty record or an empty text: check its key, such as `branchInfo?.id`.
 */
export interface SearchInfo {
  branchInfo?: Warehouse
  departmentInfo?: { id?: number; deptName?: string }
  /** One salesman, despite the name. */
  businessList?: { id?: number; businessCode?: string; name?: string; mobile?: string }
  /** A price level of connected companies, or a customer level of standalone ones. */
  priceInfo?: { value?: number | string; label?: string; id?: number; levelName?: string }
  paymentAccountInfo?: { id?: number; accountName?: string; isDefault?: boolean }
  /** One customer, despite the name. */
  customerList?: Partial<CustomerRow>
  regionInfo?: { regionNo?: string; regionName?: string; id?: number; regionId?: number | '' }
  customerTypeInfo?: { id?: number; supTypeNo?: string; supTypeName?: string }
  routeInfo?: { id?: number; routeName?: string }
  lineInfo?: { id?: number; routeName?: string }
  goodsInfo?: { goodsId?: number; goodsName?: string }
  goodsBrand?: { id?: number; label?: string; typeNo?: string }
  supplierInfo?: { id?: number; supplierName?: string; branchNo?: string; branchName?: string }
  storeInfo?: { storeNo?: string; storeName?: string }
  goodsPromoInfo?: { id?: number; goodsPromoName?: string }
  goodsClassify?: { id?: number; name?: string }
  /** A delivery trip on one day. In the filter of the dispatched trips it is a car. */
  carInfo?: {
    dateDay?: string
    trainNum?: number
    label?: string
    /** The day on which the trip was chosen. */
    chosenOn?: string
    id?: number
    carNumber?: string
  }
  /** Which goods of a picking order are shown: whole packs, single pieces or both. */
  wholeTypeInfo?: { value: number; label: string }[]
  /** Goods to assign to a storage location. */
  selectItemList?: StoredGoods[]
  /** Tells the customer editor which sub-screen has returned. Pickers don't change it. */
  type?: number
}

/** Value for a request: empty if nothing was ever selected, undefined (not sent) if the selection was cleared. */
export const toFilterParam = <T extends object>(selected: T | undefined, field: keyof T) =>
  selected ? selected[field] : ''
