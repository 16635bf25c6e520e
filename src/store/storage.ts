/** Local storage. `Records` lists all keys with their types; values are saved as JSON. */
import { emit } from '@/shell/events'
import type { Times } from '@/utils/times'
import type { CountDraft, CountedGoods } from './countedGoods'
import type { CustomerRow } from './customer'
import type { GoodsParts, GoodsUnit } from './goodsParts'
import type { EditedOrder, EditedRefund, GoodsFilter, GoodsSearch } from './orderGoods'
import type { PickingOrder, TypedPicks } from './pickingOrder'
import type { SearchInfo, Warehouse } from './searchInfo'
import type { AlertGoods } from './stockAlerts'
import type { EditedPurchase, EditedStockIn } from './supplierGoods'

/** The signed-in user, from the response of the sign-in. */
export interface UserInfo {
  id: number
  companyId: string
  roleId: number
  /** True for connected companies, which manage their orders on an outside platform. */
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
  /** Decides which field of a connected purchase order marks it as void. */
  isOffline: boolean
}

export interface Records extends Required<CountDraft> {
  /** The signed-in user. */
  zqSysUserInfo: UserInfo
  /** Fills the next sign-in. The password is in the protected storage of the phone; only old versions saved it here. */
  remberUserAccount: { companyId: string; userName: string; password?: string } | ''
  /** Version of the app that saved the data. */
  appVersion: string
  /** The last printer: "name:deviceId". */
  last_connected_device: string
  /** True: the next list that is shown has to reload. */
  refreshList: boolean
  /** The selection of the open picker. For a filter: its current values. */
  searchInfo: SearchInfo
  /** Set by pickers: the customer map or the sales statistics have to reload. */
  refreshSalesGoods: boolean
  /** Selected warehouse in the list of stock alerts, and for new alerts. */
  branchInfo_inventoryAlertList: Warehouse
  branchInfo_addAlertGoods: Warehouse
  /** Goods of new alerts, and their warehouse. */
  goodsList_inventoryAlert: AlertGoods[]
  warehouse_inventoryAlert: Warehouse
  /** A changed alert. The list updates its row. */
  editItem_inventoryAlertList: AlertGoods
  /** Filter for the goods of new alerts: 1 shows only those with variants. */
  isSpecification_inventoryAlert: { value: number; label?: string }
  /** Filter of the customer lists. */
  customerSearchInfo: SearchInfo & {
    customerStyle?: number[]
    customerFrom?: number[]
    customerType?: number[]
    payType?: (number | string)[]
  }
  /** Filter of sales orders and visits. */
  orderSearchInfo: SearchInfo &
    Times & {
      statusList?: number[]
      /** Source of the order. */
      orderWay?: number[]
      /** Document types of connected companies. */
      orderTypeStr?: number[]
      isPaidStr?: number[]
      payWayStr?: number[]
      isAcceptList?: number[]
    }
  /** Filter of wholesale and outbound orders. */
  wholeSearchInfo: SearchInfo &
    Times & { statusList?: number[]; isPaidStr?: number[]; payWayStr?: number[]; typesList?: number[] }
  /** Filter of customer returns. */
  refundSearchInfo: SearchInfo & Times & { statusList?: number[]; refundStatusList?: boolean[] }
  /** Filter of shortage refunds. It is kept until the user clears it. */
  shortageRefunSearch: SearchInfo & Times & { orderWay?: number[]; orderTypeStr?: number[]; payWayStr?: number[] }
  /** An order whose shortage was refunded. The list removes its row. */
  refreshRefundList: { refresh: true; sheetNo: string }
  /** Filter of customer debts. It is kept until the user clears it. */
  contactAccountSearchInfo: SearchInfo & { statusList?: number[]; orderWay?: number[]; customerTypeStr?: number[] }
  /** A customer may have paid: the list of unpaid documents has to reload. */
  isReset: true
  /** Filter of purchases, returns to suppliers and stock-taking. */
  purseSearchInfo: SearchInfo & Times & { statusList?: number[]; isPaidStr?: number[] }
  /** Filter of stock-in orders. */
  stockSearchInfo: SearchInfo & Times & { stockType?: number[]; sheetStatus?: number[] }
  /** A changed customer. Only the first list that is shown reloads its row. */
  refreshItemCustomer: { userId: number }
  /** Filter of delivery tasks and waybills. For waybills it is kept until the user clears it. */
  distributionTaskInfo: SearchInfo &
    Times & {
      /** Date and number of the trip. */
      dateDay?: string
      trainNumber?: string
      /** Name of the day, such as "今天". */
      carDay?: string
    }
  /** Filter of dispatched trips. It is kept until the user clears it. */
  dispatchSearchInfo: Times & {
    selectSysUser?: { sysUserId: number; name: string }
    carInfo?: { id: number; carNumber: string }
  }
  /** Record id of a changed driver. The list reloads the row. */
  refreshDriverId: string
  /** User id of a driver with changed routes. The list reloads the row. */
  refreshRouteId: string
  /** The order that is being picked, and its typed quantities. */
  pickInfo: PickingOrder
  typedPicks: TypedPicks
  /** Filter of the customer ranking. */
  consumRankInfo: Pick<SearchInfo, 'regionInfo' | 'priceInfo'>
  /** Filter of the delivery and purchase statistics. */
  statisticSearchInfo: SearchInfo
  /** Search radius for new customers, in metres. An empty record if none is selected. */
  selectDistance: { label?: string; disTance?: number; value?: number }
  /** Earlier search texts for customers, the latest first. */
  historyList: string[]
  /** Number of a changed document. Lists reload its row. */
  editOrderSheetNo: string
  /** The same for purchases and returns to suppliers. */
  editPurseSheetNo: string
  /** Time of the last sync with the outside platform: customers, orders, outbound orders, goods, returns. */
  SyncCustomerInfo: number
  syncHbOrderInfoDock: number
  onlineSyncWholeSaleOrderInfo: number
  SyncGoodsInfo: number
  onlineSyncHbRefundOrder: number
  /** Rights for the screens that don't request them. Each write replaces all of them. */
  powerInfoByUserDock: { userPasswordUpdate?: boolean; userPasswordLook?: boolean; orderPrint?: boolean }
  /** The customer selected for the goods report. */
  chooseUser: CustomerRow
  /** The customer of a new order. */
  selectCustomer: CustomerRow
  /** The warehouse of a new order. It is kept for the next one. An empty record if unknown. */
  selectBranchOrder: Warehouse
  /** Customer and warehouse of a new return. */
  selectCustomerReturn: CustomerRow
  selectBranch: Warehouse
  /** The goods chooser of standalone returns adds to the cart (1) or to the return that is being edited (2). */
  refundGoodsOperType: 1 | 2
  refundGoodsOrderDetailInfo: EditedRefund
  /** Supplier and warehouse of new purchases, returns to suppliers and stock-in orders. */
  selectSupplier: NonNullable<SearchInfo['supplierInfo']>
  selectBranchSupplier: Warehouse
  /** The supplier whose cart the goods chooser fills, even if it shows goods of others (standalone companies). */
  outSupplierInfo: NonNullable<SearchInfo['supplierInfo']>
  /** The purchase screens create a new order (1) or edit one (2). Only for standalone companies. */
  operType: 1 | 2
  purchaseOrderDetailInfo: EditedPurchase
  /** Filter of the goods lists, and of the goods for a storage location. */
  goodsSearchInfo: GoodsSearch
  /** Id of changed goods of a connected company. The list reloads the row. */
  refreshInfo: number
  /** The same for standalone companies. */
  refreshInfoGoods: number
  /** Filter of the goods chooser. */
  chooseGoodsSearchInfo: GoodsFilter
  /** The filter of the goods chooser was changed. */
  refreshList1: boolean
  /** Data that the goods editor exchanges with its sub-screens. */
  goodsInfo: GoodsParts
  /** The unit whose name is being selected, with its index. */
  chooseItemGoodsUnit: GoodsUnit & { index: number }
  /** The sales order that is being edited, for the screen that adds goods. */
  orderGoodsOrderDetailInfo: EditedOrder
  /** The stock-in screens create a new order (1) or edit one (2). */
  warehouseAction: 1 | 2
  warehouseOrderDetail: EditedStockIn
  /** Owner of the stock-taking draft in storage: user id and kind of document. */
  inventoryDraftOf: string
  /** Drafts of other documents, by owner and id. */
  inventoryDrafts: Record<string, CountDraft>
  /** Goods of a document that are being counted again. */
  editGoods: CountedGoods
  /** New status of a count sheet, -1 if it was deleted. For an entry only its id: it was voided. */
  dealInventoryOrderAlone: { id: number; status: number } | number
}

export type StorageKey = keyof Records
/** Keys of list filters. */
export type FilterKey = Extract<
  StorageKey,
  `${string}SearchInfo` | 'searchInfo' | 'shortageRefunSearch' | 'distributionTaskInfo' | 'consumRankInfo'
>
/** Keys with a number. Used for the time of the last sync, in milliseconds. */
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

/** Reads a record and removes it. */
export function take<K extends StorageKey>(key: K) {
  const record = read(key)
  remove(key)
  return record
}

export const remove = (...keys: StorageKey[]) => {
  for (const key of keys) localStorage.removeItem(key)
}

/** Signs the user out: deletes everything except the remembered account and the version of the app. */
export function clearStorage() {
  emit('signedOut')
  const account = read('remberUserAccount') ?? ''
  const version = read('appVersion')
  localStorage.clear()
  write('remberUserAccount', account)
  if (version) write('appVersion', version)
}
