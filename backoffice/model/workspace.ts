import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '../../src/shell/routes.ts'
import type { CompanyConfig } from '../../src/store/store.ts'

const { resolve } = createRequire(import.meta.url)
const icon = (name: string) => {
  const drawing = readFileSync(resolve(`@phosphor-icons/core/duotone/${name}-duotone.svg`), 'utf8')
  const painted = drawing.replace('currentColor', '#1b59d6').replace('opacity="0.2"', 'fill="#6196ff" opacity="0.4"')
  return `data:image/svg+xml,${encodeURIComponent(painted)}`
}

/** Functions that standalone companies can put on their home tab: group, id, name, icon and screen. */
const functions: [string, number, string, string, Page][] = [
  ['销售', 1, '销售开单', 'note-pencil', '/pages/customer/customerInfo_alone/customerListOrder'],
  ['销售', 2, '销售退货', 'box-arrow-down', '/pages/order/saleReturnGoods_alone/selectCustomerList'],
  ['销售', 3, '订单查询', 'clipboard-text', '/pages/order/orderList_alone/orderList'],
  ['销售', 4, '出库单', 'stack', '/pages/order/orderList_alone/wholesaleOrder'],
  ['销售', 5, '退货单', 'key-return', '/pages/order/orderList_alone/refundGoodsList'],
  ['销售', 6, '缺货退款', 'receipt-x', '/pages/order/shortageRefund_alone/shortageRefundList'],
  ['销售', 7, '往来账款', 'hand-coins', '/pages/home/contactAccount_alone/contactAccountList'],
  ['客户', 11, '客户建档', 'user-plus', '/pages/customer/customerInfo_alone/addCustomer'],
  ['客户', 12, '客户地图', 'map-trifold', '/pages/customer/customerInfo_alone/customerMap'],
  ['客户', 13, '客户邀请', 'paper-plane-tilt', '/pages/home/homePage/customerInvitate'],
  ['客户', 14, '新客雷达', 'target', '/pages/home/homePage/newPassengerRadar'],
  ['采购', 55, '采购开单', 'shopping-cart-simple', '/pages/order/purchaseOrder_alone/selectSupplierInfoList'],
  ['采购', 21, '采购退货', 'box-arrow-up', '/pages/order/purchaseRefundOrder_alone/selectSupplierInfoList'],
  ['采购', 22, '采购单', 'receipt', '/pages/order/orderList_alone/purchaseOrder'],
  ['采购', 23, '采购退货单', 'swap', '/pages/order/orderList_alone/refundPurchaseOrder'],
  ['仓库', 64, '入库开单', 'warehouse', '/pages/order/warehouseOrder/addWarehouseOrder'],
  ['仓库', 31, '入库单', 'package', '/pages/order/orderList_alone/stockInList'],
  ['仓库', 37, '分拣管理', 'list-checks', '/pages/home/sortManagement'],
  ['仓库', 61, '拣货任务', 'list-checks', '/pages/pickeProcess/pickeTaskList'],
  ['仓库', 62, '拣货记录', 'clock-counter-clockwise', '/pages/pickeProcess/takeNotesList'],
  ['仓库', 32, '复核装箱', 'barcode', '/pages/recheckPackage/recheckPackage'],
  ['仓库', 33, '复核记录', 'clipboard', '/pages/recheckPackage/reviewRecord'],
  ['仓库', 34, '复核报表', 'chart-bar', '/pages/recheckPackage/reviewStatistics'],
  ['仓库', 35, '盘点单', 'scales', '/pages/order/inventorySheet_alone/inventoryList'],
  ['仓库', 36, '盘点录入单', 'list-plus', '/pages/order/inventoryList_alone/inventoryList'],
  ['仓库', 38, '库存预警', 'warning', '/pages/order/inventoryAlert_alone/inventoryAlertList'],
  ['配送', 41, '配送管理', 'path', '/pages/carManage_alone/carManage'],
  ['配送', 49, '配送任务', 'map-pin-line', '/pages/carManage_alone/distributionTask'],
  ['配送', 50, '运单管理', 'truck', '/pages/carManage_alone/transportManageList'],
  ['配送', 51, '派车明细', 'list-bullets', '/pages/carManage_alone/dispatchList'],
  ['统计', 42, '销量商品统计', 'chart-line-up', '/pages/order/sortList_alone/salesGoodStatic'],
  ['统计', 43, '类别销售分析', 'chart-pie-slice', '/pages/report_alone/goodsReport_alone/goodsReport_alone'],
]

export const homeFunctions = functions.map(([typeName, functionId, functionName, drawing, jumpUrl]) => ({
  typeName,
  id: 700 + functionId,
  functionId,
  functionName,
  iconUrl: icon(drawing),
  jumpUrl,
}))

export const companyConfig = (): CompanyConfig => ({
  pullPositioningInterval: '5',
  sortingRules: 1,
  sortingMethodList: [1, 2],
  isShowSortPickTaskAmt: true,
  isOpenSorting: true,
  locationType: 1,
  checkInPrice: 1,
  isOpenWarehouseDivisionMode: false,
  isShareShowPrice: true,
  onlinePayType: 1,
  isShowOrderReceiptOvertakeAmount: false,
  isOpenAccept: false,
  isSubmitReviewGoodsOfZero: false,
  isPurchaseSetLastInPrice: true,
  supportNegative: false,
})

/** Settings of single companies. `sortingRules` 2: orders aren't assigned to pickers in advance. */
export const configOverrides: Record<string, CompanyConfig> = { 100875: { sortingRules: 2 } }

/** Company settings: thresholds for the analysis of goods and customers, and the steps of an order. */
export const settings = () => ({
  id: 780,
  unsalableDays: 30,
  popularGoodsSaleNum: 100,
  repurchaseCycleDays: 30,
  newCustomersDays: 30,
  loyalCustomersDays: 90,
  loyalCustomersTranNum: 10,
  highConsumptionAmount: 5000,
  isFranchisePriceConfigure: false,
  isStartDeliver: true,
  isConfirmReceipt: true,
})

/** Notifications outside the app, for users who have linked an account there. */
export const notices = () => ({
  openId: 'oA7c1',
  templateList: ['新订单提醒', '退货单审核提醒', '客户注册提醒', '库存预警提醒', '收款到账提醒'].map((name, index) => ({
    id: 771 + index,
    name,
    isOpen: index < 2,
  })),
})
