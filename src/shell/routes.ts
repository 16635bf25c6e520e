interface Folder {
  /** Folders with the mode `alone` are for standalone companies, the others for connected ones or for both. */
  mode?: 'alone'
  /** Folder with the same screens, mostly for the other mode. A screen without a file of its own uses the file there. */
  twin?: string
  screens: readonly string[]
}

/** All screens of the app, by folder. The path of a screen is folder + '/' + name. */
const folders = {
  // Home tab and its tiles
  '/pages/home': {
    screens: ['home', 'storageLocationMap', 'allFunction', 'editFunction', 'sortManagement'],
  },
  // Goods tab
  '/pages/goods': {
    screens: ['goodsList'],
  },
  // Customer tab
  '/pages/customer': {
    screens: ['customerList'],
  },
  // Analysis tab
  '/pages/analysis': {
    screens: ['analysis'],
  },
  // Profile tab
  '/pages/mine': {
    screens: ['mine'],
  },
  // Sign-in
  '/pages/login': {
    screens: ['loginIndex', 'login', 'login2', 'register', 'agreement'],
  },
  // Reports
  '/pages/report': {
    screens: [
      'salesReport',
      'returnGoodsReport',
      'goodsReport',
      'orderTrend',
      'returnTrend',
      'grossProfitTrend',
      'bestSellerList',
      'promotionList',
      'classifiyRanking',
      'brandRanking',
      'unsalableGoods',
      'customerRport',
      'customerSituate',
      'customerConsumRank',
      'customerRePurchase',
      'customerWarning',
      'stockAnalysis',
      'stockAnalysisDetail',
    ],
  },
  // Customers, visits, and orders that a salesman enters for a customer
  '/pages/customer/customerInfo': {
    screens: [
      'searchCustomer',
      'searchCustomerList',
      'customerDetail',
      'editCustomer',
      'customerMap',
      'screenSearchCustomer',
      'addCustomer',
      'visitRecord',
      'visitRecordSearch',
      'addVisitRecord',
      'editVisitRecord',
      'visitRecordDetail',
      'valetOrder_dock',
      'scanGoods',
      'chooseGoodsList',
      'orderShopCar',
      'settlementDetail',
      'successOrder',
      'customerListOrder',
      'searchChooseGoods',
    ],
  },
  // Parts of the customer form
  '/pages/customer/customerInfo/editCustomerBasePage': {
    screens: [
      'allCustomerAddrList',
      'editAddres',
      'addAddress',
      'loginAccount',
      'customerPhone',
      'customerPosition',
      'machineNumberAndEmail',
    ],
  },
  // New customer returns
  '/pages/order/saleReturnGoods': {
    screens: [
      'selectCustomerList',
      'returnGoodsByCustomer',
      'chooseReturnGoodsList',
      'returnShopCart',
      'returnSettlementDetail',
      'successReturnOrder',
    ],
  },
  // Sales orders, outbound orders, returns and purchases: lists and details
  '/pages/order/orderList': {
    screens: [
      'orderList',
      'orderInfo',
      'wholesaleOrder',
      'wholesaleOrderInfo',
      'orderSearch',
      'wholeSaleSearch',
      'modifyOrder',
      'orderTransfer',
      'refundGoodsList',
      'refundOrderInfo',
      'refundSearch',
      'purseOrderInfo',
      'purchaseOrder',
      'purseSearch',
    ],
  },
  // Refunds for missing goods
  '/pages/order/shortageRefund': {
    screens: ['shortageRefundList', 'shortageRefunInfo', 'shortageRefunSearch'],
  },
  // New purchases
  '/pages/order/purchaseOrder': {
    screens: [
      'selectSupplierInfoList',
      'supplierBuck',
      'chooseSupplierGoodsList',
      'supplierShopCart',
      'supplierSettlement',
      'successSupplierOrder',
    ],
  },
  // Statistics of sold goods that have to be picked
  '/pages/order/sortList': {
    screens: ['salesGoodStatic', 'customerSorte', 'orderSorte', 'intelligenceSorte'],
  },
  // Customer debts
  '/pages/home/contactAccount': {
    screens: ['contactAccountList', 'contactAccountInfo', 'contactAccountSearch'],
  },
  // To-dos and new customers
  '/pages/home/homePage': {
    screens: ['toDoList', 'customerInvitate', 'newPassengerRadar', 'newPassengerSearch', 'nearCustomers'],
  },
  // Details and search of goods
  '/pages/goods/goods_dock': {
    screens: ['goodsDetail', 'editGoodsDetail', 'goodsSearch'],
  },
  // Receipt printer
  '/pages/blueToothPrint': {
    screens: ['blueToothPrint'],
  },
  // Choice of a customer, supplier, warehouse …, mostly for filters
  '/pages/commonPage/searchCommonPage': {
    screens: [
      'branchList',
      'departmentList',
      'businessList',
      'priceList',
      'customerRegionList',
      'customerTypeList',
      'customerSelectList',
      'goodsSearchList',
      'brandList',
      'supplierInfoList',
      'storeInfoList',
    ],
  },
  '/pages/commonPage/searchCommonPage_alone': {
    mode: 'alone',
    twin: '/pages/commonPage/searchCommonPage',
    screens: [
      'branchList',
      'paymentAccountList',
      'departmentList',
      'businessList',
      'priceList',
      'customerRegionList',
      'customerTypeList',
      'customerSelectList',
      'goodsSearchList',
      'brandList',
      'supplierInfoList',
      'routeInfoList',
      'goodsPromoList',
      'lineList',
      'goodsClassify',
    ],
  },
  '/pages/report_alone': {
    mode: 'alone',
    twin: '/pages/report',
    screens: [
      'salesReport',
      'returnGoodsReport',
      'goodsReport',
      'orderTrend',
      'returnTrend',
      'grossProfitTrend',
      'bestSellerList',
      'promotionList',
      'classifiyRanking',
      'brandRanking',
      'sysUserRank',
      'unsalableGoods',
      'customerRport',
      'customerSituate',
      'customerConsumRank',
      'customerRePurchase',
      'customerWarning',
      'stockAnalysis',
      'stockAnalysisDetail',
      'searchCustomerPage',
      'deliverStatistic',
      'purchaseAndSalesStatistics',
      'filterCondition',
    ],
  },
  // Report on the sales to one customer
  '/pages/report_alone/goodsReport_alone': {
    mode: 'alone',
    screens: ['goodsReport_alone', 'chooseCustomer_alone'],
  },
  // Settings
  '/pages/mine/aboutMine': {
    screens: [
      'changePassword',
      'systemConfig',
      'goodsSetting',
      'customerSetting',
      'updateVersion',
      'messageNotification',
    ],
  },
  '/pages/mine/systemConfig': {
    mode: 'alone',
    twin: '/pages/mine/aboutMine',
    screens: ['systemConfig', 'goodsSetting', 'customerSetting'],
  },
  '/pages/customer/customerInfo_alone': {
    mode: 'alone',
    twin: '/pages/customer/customerInfo',
    screens: [
      'searchCustomer',
      'searchCustomerList',
      'customerDetail',
      'editCustomer',
      'customerMap',
      'screenSearchCustomer',
      'addCustomer',
      'valetOrder_dock',
      'scanGoods',
      'chooseGoodsList',
      'orderShopCar',
      'settlementDetail',
      'successOrder',
      'customerListOrder',
      'searchChooseGoods',
      'payCode',
    ],
  },
  '/pages/customer/customerInfo_alone/editCustomerBasePage': {
    mode: 'alone',
    twin: '/pages/customer/customerInfo/editCustomerBasePage',
    screens: [
      'allCustomerAddrList',
      'editAddres',
      'addAddress',
      'loginAccount',
      'customerPhone',
      'customerPosition',
      'machineNumberAndEmail',
    ],
  },
  // As in the twin; also shipping, payments and goods receipt
  '/pages/order/orderList_alone': {
    mode: 'alone',
    twin: '/pages/order/orderList',
    screens: [
      'orderList',
      'orderInfo',
      'wholesaleOrder',
      'wholesaleOrderInfo',
      'orderSearch',
      'wholeSaleSearch',
      'modifyOrder',
      'orderTransfer',
      'outboundDelivery',
      'deliverGoods',
      'paymentRecord',
      'addPaymentRecord',
      'refundGoodsList',
      'refundOrderInfo',
      'refundSearch',
      'modifyRefundOrder',
      'purseOrderInfo',
      'refundPurseOrderInfo',
      'purchaseOrder',
      'refundPurchaseOrder',
      'purseSearch',
      'inWarehouse',
      'checkInWarehouse',
      'successCheckInWarehouse',
      'stockInList',
      'stockInfo',
      'stockSearch',
    ],
  },
  // Stock-taking: entries of each counter
  '/pages/order/inventoryList_alone': {
    mode: 'alone',
    screens: [
      'inventoryList',
      'inventorySearch',
      'inventoryInfo',
      'addInventoryOrder',
      'chooseGoodsList',
      'searchChooseGoods',
      'goodsInventory',
      'selectOrderList',
    ],
  },
  // Stock alerts
  '/pages/order/inventoryAlert_alone': {
    mode: 'alone',
    screens: ['addAlertGoods', 'chooseGoods', 'inventoryAlertList', 'alertValue', 'filter'],
  },
  // Stock-taking: count sheets
  '/pages/order/inventorySheet_alone': {
    mode: 'alone',
    twin: '/pages/order/inventoryList_alone',
    screens: [
      'inventoryList',
      'inventorySearch',
      'inventoryInfo',
      'addInventoryOrder',
      'chooseGoodsList',
      'searchChooseGoods',
      'goodsInventory',
      'selectOrderList',
    ],
  },
  '/pages/order/saleReturnGoods_alone': {
    mode: 'alone',
    twin: '/pages/order/saleReturnGoods',
    screens: [
      'selectCustomerList',
      'returnGoodsByCustomer',
      'chooseReturnGoodsList',
      'returnShopCart',
      'returnSettlementDetail',
      'successReturnOrder',
    ],
  },
  // As in the twin; also the goods form and storage locations
  '/pages/goods/goods_alone': {
    mode: 'alone',
    twin: '/pages/goods/goods_dock',
    screens: [
      'goodsDetail',
      'goodsSearch',
      'addGoods',
      'editGoods',
      'locationManage',
      'locationGoods',
      'goodsSearchList',
    ],
  },
  // Parts of the goods form
  '/pages/goods/goods_alone/addGoodsBaseInfo': {
    mode: 'alone',
    screens: [
      'goodsUnitInfo',
      'chooseGoodsUnit',
      'orderPriceList',
      'goodsTypeList',
      'goodsSpecificList',
      'zqLevealPrice',
      'lessFlagList',
    ],
  },
  '/pages/order/purchaseOrder_alone': {
    mode: 'alone',
    twin: '/pages/order/purchaseOrder',
    screens: [
      'selectSupplierInfoList',
      'supplierBuck',
      'chooseSupplierGoodsList',
      'supplierShopCart',
      'supplierSettlement',
      'successSupplierOrder',
    ],
  },
  // New returns to suppliers
  '/pages/order/purchaseRefundOrder_alone': {
    mode: 'alone',
    twin: '/pages/order/purchaseOrder',
    screens: [
      'selectSupplierInfoList',
      'supplierBuck',
      'chooseSupplierGoodsList',
      'supplierShopCart',
      'supplierSettlement',
      'successSupplierOrder',
    ],
  },
  '/pages/order/shortageRefund_alone': {
    mode: 'alone',
    twin: '/pages/order/shortageRefund',
    screens: ['shortageRefundList', 'shortageRefunInfo', 'shortageRefunSearch'],
  },
  '/pages/home/contactAccount_alone': {
    mode: 'alone',
    twin: '/pages/home/contactAccount',
    screens: ['contactAccountList', 'contactAccountInfo', 'payCode', 'contactAccountSearch'],
  },
  '/pages/order/sortList_alone': {
    mode: 'alone',
    twin: '/pages/order/sortList',
    screens: ['salesGoodStatic', 'customerSorte', 'orderSorte', 'intelligenceSorte'],
  },
  // Picking
  '/pages/pickeProcess': {
    mode: 'alone',
    screens: [
      'pickeTaskList',
      'taskSorteList',
      'taskSorteFilterList',
      'chooseGoodsList',
      'successPickTask',
      'suppleSortSuccess',
      'pickTaskInfo',
      'takeNotesList',
      'takeNotesInfo',
      'orderSorteVariance',
      'orderSorteVarianceSearch',
      'orderSorteVarianceInfo',
      'outOfStockGoodsList',
      'sorteReportList',
      'contentGoods',
      'carGoodsList',
      'filterList',
    ],
  },
  // Delivery: drivers, trips and tracks
  '/pages/carManage_alone': {
    mode: 'alone',
    screens: [
      'driverManageList',
      'addDriver',
      'scheduRulesList',
      'rulesInfo',
      'driverInfo',
      'editDriver',
      'addLine',
      'distributionTask',
      'taskDetailsInfo',
      'transportManageList',
      'dispatchList',
      'dispatchDetail',
      'dispatchSearch',
      'transportManageInfo',
      'routerPlan',
      'historicalTrack',
      'historicalTrackInfo',
      'carManage',
      'driverDistribute',
      'distributeSearch',
      'historyMap',
    ],
  },
  // Packing review: picked goods are checked and packed
  '/pages/recheckPackage': {
    mode: 'alone',
    screens: [
      'recheckPackage',
      'packingInspection',
      'differenceGoods',
      'reviewRecord',
      'reviewStatistics',
      'containerManage',
      'reviewRecordDetail',
    ],
  },
  // New stock-in orders
  '/pages/order/warehouseOrder': {
    mode: 'alone',
    screens: [
      'selectSupplierInfoList',
      'addWarehouseOrder',
      'chooseGoodsList',
      'warehouseOrderInfo',
      'successWarehouseOrder',
    ],
  },
} as const satisfies Record<string, Folder>

/** Folders to preload instead of the screen's own folder. */
export const preloadFolders: Record<string, string> = { '/pages/analysis/': '/pages/report' }

type Folders = typeof folders
type Route = { [F in keyof Folders]: `${F}/${Folders[F]['screens'][number]}` }[keyof Folders]

/** The screens of the tab bar, from left to right. */
export const tabs = [
  '/pages/customer/customerList',
  '/pages/goods/goodsList',
  '/pages/home/home',
  '/pages/analysis/analysis',
  '/pages/mine/mine',
] as const satisfies Route[]

export type Tab = (typeof tabs)[number]
/** The path of a screen outside the tab bar. */
export type Page = Exclude<Route, Tab>

export const homeTab: Tab = '/pages/home/home'

/** Screens for the order that is being picked. */
export const pickingScreens: readonly string[] = [
  '/pages/pickeProcess/taskSorteList',
  '/pages/pickeProcess/chooseGoodsList',
  '/pages/pickeProcess/carGoodsList',
  '/pages/pickeProcess/successPickTask',
] satisfies Page[]

/** The screens opened from these forms pass their values on in memory. After a restart, no form would receive them. */
export const formsWithSubScreens: readonly string[] = [
  '/pages/goods/goods_alone/addGoods',
  '/pages/goods/goods_alone/editGoods',
  '/pages/customer/customerInfo/addCustomer',
  '/pages/customer/customerInfo/editCustomer',
  '/pages/customer/customerInfo/editVisitRecord',
  '/pages/customer/customerInfo_alone/addCustomer',
  '/pages/customer/customerInfo_alone/editCustomer',
] satisfies Page[]

export const paths = Object.entries(folders).flatMap(([folder, { screens }]) =>
  screens.map((name) => `${folder}/${name}`),
)
const pathSet = new Set(paths)

export const isTab = (path: string): path is Tab => (tabs as readonly string[]).includes(path)
export const isPage = (path: string): path is Page => pathSet.has(path) && !isTab(path)

const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/'))
const detailsOf = (folder: string): Folder | undefined => (folders as Record<string, Folder>)[folder]

/** The mode of a screen outside the tab bar: connected or standalone. */
export const modeOf = (path: string) => detailsOf(folderOf(path))?.mode ?? 'dock'

/** The possible files of a screen, by priority: its own, that of its twin, or one for all screens of the folder. */
export function sourcesOf(path: string) {
  const folder = folderOf(path)
  const places = [folder, detailsOf(folder)?.twin].filter(Boolean)
  return [path.slice(folder.length), '/index'].flatMap((name) => places.map((place) => place + name))
}
