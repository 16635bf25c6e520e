/**
 * What a screen and its picker hand each other: the screen leaves what is chosen so far in `searchInfo`, the picker writes
 * one field there, with the row as the service gave it.
 */
import type { CustomerRow } from './customer'

/** Connected companies know a warehouse by `branchNo` and `branchName`, standalone ones by `id` and `warehouseName`. */
export interface Warehouse {
  branchNo?: string
  branchName?: string
  id?: number
  warehouseName?: string
}

/** A unit of goods, or a specification of those that have some: each lies at a place of its own in the warehouse. */
export interface StoredGoods {
  goodsId: number
  isSpecification: boolean
  packId?: number
  specificationId?: number
  goodsName: string
  goodsCode?: string
  barcode: string
  /** Of a unit or a specification. */
  goodsUnit: string
  goodsImageUrl?: string
}

/**
 * Connected and standalone companies know the same thing by other fields. When nothing is chosen, a field has no key:
 * ask for that (`branchInfo?.id`), since the rest may be an empty record or an empty text.
 */
export interface SearchInfo {
  branchInfo?: Warehouse
  departmentInfo?: { id?: number; deptName?: string }
  /** One salesman. */
  businessList?: { id?: number; businessCode?: string; name?: string; mobile?: string }
  /** A price level of connected companies, or a customer level of standalone ones. */
  priceInfo?: { value?: number | string; label?: string; id?: number; levelName?: string }
  paymentAccountInfo?: { id?: number; accountName?: string; isDefault?: boolean }
  /** One customer. */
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
  /** A delivery trip of a day. The list of trips is filtered by a car. */
  carInfo?: { dateDay?: string; trainNum?: number; label?: string; id?: number; carNumber?: string }
  /** Whole packs, single pieces, or both: what of a sort order is to be picked. */
  wholeTypeInfo?: { value: number; label: string }[]
  /** What is to lie at a storage location. */
  selectItemList?: StoredGoods[]
  /** Tells the customer editors what comes back; pickers leave it as it is. */
  type?: number
}

/** A choice that was never made is sent empty, one that was cleared is not sent. */
export const sent = <T extends object>(choice: T | undefined, field: keyof T) => (choice ? choice[field] : '')
