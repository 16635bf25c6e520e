/** Local storage: every key of the app stands here once, with the record that it holds as JSON text. */
import { emit } from '@/shell/events'
import type { Times } from '@/utils/times'
import type { CountDraft, CountedGoods } from './countedGoods'
import type { CustomerRow } from './customer'
import type { GoodsParts, GoodsUnit } from './goodsParts'
import type { EditedOrder, EditedRefund, GoodsFilter, GoodsSearch } from './orderGoods'
import type { SearchInfo, Warehouse } from './searchInfo'
import type { AlertGoods } from './stockAlerts'
import type { EditedPurchase, EditedStockIn } from './supplierGoods'

/** The signed-in user, as the service answered the sign-in. */
export interface UserInfo {
  id: number
  companyId: string
  roleId: number
  /** True: the company's orders live on an outside platform. */
  dock: boolean
  name: string
  companyName: string
  businessCode: string
  storeNo: string
  storeName: string
  /** The default warehouse of a connected company. */
  branchNo: string
  /** The default warehouse of a standalone company. */
  branchId: number
  branchName: string
  isDefault: boolean
  isDriver: boolean
  isDefaultPick: boolean
  isDefaultAuditor: boolean
  isSuper: boolean
  /** Hides the buttons that sync with the outside platform. */
  isOffLine: boolean
  /** Shows whether a connected purchase order is void. */
  isOffline: boolean
}

export interface Records extends Required<CountDraft> {
  /** The signed-in user. */
  zqSysUserInfo: UserInfo
  /** The account offered at the next sign-in. Its password lies in the protected store of the device; old versions kept it here. */
  remberUserAccount: { companyId: string; userName: string; password?: string } | ''
  /** The version of the app that has stored all this. */
  appVersion: string
  /** The last printer: its name, ":" and its device id. */
  last_connected_device: string
  /** A list that finds true when it is shown reloads. */
  refreshList: boolean
  /** What is chosen on the picker that is open, and for a filter all that is chosen so far. */
  searchInfo: SearchInfo
  /** A picker has been used: the customer map and the sales statistics load anew. */
  refreshSalesGoods: boolean
  /** The warehouses of the stock alerts and of new alerts. */
  branchInfo_inventoryAlertList: Warehouse
  branchInfo_addAlertGoods: Warehouse
  /** The goods of new alerts, and the warehouse that they are for. */
  goodsList_inventoryAlert: AlertGoods[]
  warehouse_inventoryAlert: Warehouse
  /** A changed alert, for their list. */
  editItem_inventoryAlertList: AlertGoods
  /** Whether the choice of goods keeps to those with specifications (1). */
  isSpecification_inventoryAlert: { value: number; label?: string }
  /** The filter of the customer lists. */
  customerSearchInfo: SearchInfo & {
    customerStyle?: number[]
    customerFrom?: number[]
    customerType?: number[]
    payType?: (number | string)[]
  }
  /** The filter of the sales order lists, and of the visits. */
  orderSearchInfo: SearchInfo &
    Times & {
      statusList?: number[]
      /** Where an order came from. */
      orderWay?: number[]
      /** The kinds of document of connected companies. */
      orderTypeStr?: number[]
      isPaidStr?: number[]
      payWayStr?: number[]
      isAcceptList?: number[]
    }
  /** The filter of the wholesale and outbound orders. */
  wholeSearchInfo: SearchInfo &
    Times & { statusList?: number[]; isPaidStr?: number[]; payWayStr?: number[]; typesList?: number[] }
  /** The filter of the return order lists. */
  refundSearchInfo: SearchInfo & Times & { statusList?: number[]; refundStatusList?: boolean[] }
  /** The filter of the orders that came short. It stays until the user ends it. */
  shortageRefunSearch: SearchInfo & Times & { orderWay?: number[]; orderTypeStr?: number[]; payWayStr?: number[] }
  /** The order whose shortage has been refunded, for their list. */
  refreshRefundList: { refresh: true; sheetNo: string }
  /** The filter of the customers who owe something. It stays until the user ends it. */
  contactAccountSearchInfo: SearchInfo & { statusList?: number[]; orderWay?: number[]; customerTypeStr?: number[] }
  /** Documents that a customer owes for may have been paid: the list of them reads anew. */
  isReset: true
  /** The filter of purchases, and of what went back to suppliers. */
  purseSearchInfo: SearchInfo & Times & { statusList?: number[]; isPaidStr?: number[] }
  /** The filter of the stock-in orders. */
  stockSearchInfo: SearchInfo & Times & { stockType?: number[]; sheetStatus?: number[] }
  /** The customer whose row in a list has changed. */
  refreshItemCustomer: { userId: number }
  /** The filter of the delivery tasks and of the waybills. That of the waybills stays until the user ends it. */
  distributionTaskInfo: SearchInfo &
    Times & {
      /** The day and the trip on which a driver took his waybills, and what he calls that day. */
      dateDay?: string
      trainNumber?: string
      carDay?: string
    }
  /** The filter of the dispatched trips. It stays until the user ends it. */
  dispatchSearchInfo: Times & {
    selectSysUser?: { sysUserId: number; name: string }
    carInfo?: { id: number; carNumber: string }
  }
  /** The driver whose row in a list has changed, by his record, and the one whose routes have, by his user. */
  refreshDriverId: string
  refreshRouteId: string
  /** The filter of the customers' ranking, and that of the statistics on deliveries and purchases. */
  consumRankInfo: Pick<SearchInfo, 'regionInfo' | 'priceInfo'>
  statisticSearchInfo: SearchInfo
  /** How many metres from the phone new customers are looked for; an empty record when nothing is chosen. */
  selectDistance: { label?: string; disTance?: number; value?: number }
  /** What customers were searched by, the newest first. */
  historyList: string[]
  /** The document whose row in a list has changed, by its number; the other is for purchases and what went back. */
  editOrderSheetNo: string
  editPurseSheetNo: string
  /** When they were last synced with the outside platform. */
  SyncCustomerInfo: number
  syncHbOrderInfoDock: number
  onlineSyncWholeSaleOrderInfo: number
  SyncGoodsInfo: number
  onlineSyncHbRefundOrder: number
  /** What the user may do, for the screens that can't ask themselves: whoever writes it writes it whole. */
  powerInfoByUserDock: { userPasswordUpdate?: boolean; userPasswordLook?: boolean; orderPrint?: boolean }
  /** The customer whose purchases are to be analysed by class, on the way to that report. */
  chooseUser: CustomerRow
  /** The customer that an order is entered for. */
  selectCustomer: CustomerRow
  /** The warehouse that the order is for. It stays for the next one; an empty record when none is known. */
  selectBranchOrder: Warehouse
  /** The customer who gives goods back, and the warehouse that takes them. */
  selectCustomerReturn: CustomerRow
  selectBranch: Warehouse
  /** The goods chooser of standalone returns fills the cart (1), or adds to the refund order that is being edited (2). */
  refundGoodsOperType: 1 | 2
  refundGoodsOrderDetailInfo: EditedRefund
  /** The supplier and the warehouse of purchases, of what goes back to suppliers, and of stock-in. */
  selectSupplier: NonNullable<SearchInfo['supplierInfo']>
  selectBranchSupplier: Warehouse
  /** The supplier whose cart the goods chooser of standalone companies fills, whosever goods it lists. */
  outSupplierInfo: NonNullable<SearchInfo['supplierInfo']>
  /** The purchase screens of standalone companies start a new order (1) or edit one (2). */
  operType: 1 | 2
  purchaseOrderDetailInfo: EditedPurchase
  /** The filter of the goods lists, and of the goods to put at a storage location. */
  goodsSearchInfo: GoodsSearch
  /** The goods whose row in the list of a connected or a standalone company has changed. */
  refreshInfo: number
  refreshInfoGoods: number
  /** The filter of the goods to order. */
  chooseGoodsSearchInfo: GoodsFilter
  /** The goods to order have a new filter. */
  refreshList1: boolean
  /** What the editor of goods and the screens of its parts hand each other. */
  goodsInfo: GoodsParts
  /** The unit that gets a name, with its place among the units. */
  chooseItemGoodsUnit: GoodsUnit & { index: number }
  /** The sales order that is being edited, for the screen on which goods are added to it. */
  orderGoodsOrderDetailInfo: EditedOrder
  /** The stock-in screens start a new order (1) or edit one (2). */
  warehouseAction: 1 | 2
  warehouseOrderDetail: EditedStockIn
  /** Whose the draft of a count is that lies in storage, and those of other documents, by their names. */
  inventoryDraftOf: string
  inventoryDrafts: Record<string, CountDraft>
  /** Goods of a document that are to be counted again. */
  editGoods: CountedGoods
  /** What has become of a sheet, -1 when it is gone; of an entry just its id, since it can only become void. */
  dealInventoryOrderAlone: { id: number; status: number } | number
}

export type StorageKey = keyof Records
/** The filters of lists. */
export type FilterKey = Extract<
  StorageKey,
  `${string}SearchInfo` | 'searchInfo' | 'shortageRefunSearch' | 'distributionTaskInfo' | 'consumRankInfo'
>
/** When something was last done, in milliseconds. */
export type TimeKey = { [K in StorageKey]: Records[K] extends number ? K : never }[StorageKey]

export function read<K extends StorageKey>(key: K): Records[K] | undefined {
  const text = localStorage.getItem(key)
  try {
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}

export const write = <K extends StorageKey>(key: K, record: Records[K]) =>
  localStorage.setItem(key, JSON.stringify(record))

/** Reads a record that is meant for one reader. */
export function take<K extends StorageKey>(key: K) {
  const record = read(key)
  remove(key)
  return record
}

export const remove = (...keys: StorageKey[]) => {
  for (const key of keys) localStorage.removeItem(key)
}

/** Forgets the signed-in user with everything but the remembered account. The next one stores with the same version. */
export function clearStorage() {
  emit('signedOut')
  const account = read('remberUserAccount') ?? ''
  const version = read('appVersion')
  localStorage.clear()
  write('remberUserAccount', account)
  if (version) write('appVersion', version)
}
