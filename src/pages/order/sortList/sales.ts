/** Statistics of sold goods that have to be picked: APIs and field names of the two modes. */

import type { ApiName } from '@/service/endpoints'
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { type Mode, userParams } from '@/store/user'
import { wholeDays } from '@/utils/dates'

type QueryParams = Readonly<Record<string, string | undefined>>
export type Statistic = 'customerSorte' | 'orderSorte' | 'intelligenceSorte'

export interface Sales {
  folder: '/pages/order/sortList' | '/pages/order/sortList_alone'
  pickers: (typeof pickers)[Mode]
  warehouseName: 'branchName' | 'warehouseName'
  /** Warehouse and salesman as query parameters of a statistic. `toSellerParams` converts these for a request. */
  toQuery(chosen: SearchInfo): QueryParams
  toSellerParams(query: QueryParams): object
  toRegionParams(region: SearchInfo['regionInfo']): object
  /** Field names of goods. `columns` and `total` are labels in the list of all goods. */
  fields: { num: string; barcode: string; picture: string; amount: string }
  columns: [label: string, field: string][]
  total: string
  goods: ApiName
  lists: Record<Statistic, ApiName>
  /** Request parameter for the kind of statistic. */
  kind: 'fromType' | 'sortingType'
  export: ApiName
  purchase: ApiName
}

const dock: Sales = {
  folder: '/pages/order/sortList',
  pickers: pickers.dock,
  warehouseName: 'branchName',
  toQuery: ({ branchInfo, businessList }) => ({
    branchNo: branchInfo?.branchNo ?? '',
    businessCode: businessList?.businessCode ?? '',
  }),
  toSellerParams: ({ branchNo = '', businessCode = '' }) => ({ branchNo, businessCode }),
  toRegionParams: (region) => ({ regionNo: region?.regionNo ?? '' }),
  fields: { num: 'realNum', barcode: 'minBarcode', picture: 'imgUrl', amount: 'realAmt' },
  columns: [
    ['单位', 'goodsUnit'],
    ['数量', 'realNum'],
    ['辅助数量', 'auxiliaryQuantity'],
  ],
  total: '小计',
  goods: 'getSortingGoodsInfoDock',
  lists: {
    customerSorte: 'getSortingGoodsInfoByUserDock',
    orderSorte: 'getSortingGoodsInfoByOrderDock',
    intelligenceSorte: 'getSortingGoodsInfoByIntelligence',
  },
  kind: 'fromType',
  export: 'exportSortingGoodsInfoDock',
  purchase: 'addSortingGoodsToPurchaseOrderDock',
}

const alone: Sales = {
  folder: '/pages/order/sortList_alone',
  pickers: pickers.alone,
  warehouseName: 'warehouseName',
  toQuery: ({ branchInfo, businessList }) => ({
    warehouseId: String(branchInfo?.id ?? ''),
    sysUserId: String(businessList?.id ?? ''),
  }),
  toSellerParams: ({ warehouseId = '', sysUserId = '' }) => ({ warehouseId, searchSysUserId: sysUserId }),
  toRegionParams: (region) => ({ regionId: region?.id ?? '' }),
  fields: { num: 'goodsNum', barcode: 'barcode', picture: 'goodsImgUrl', amount: 'goodsAmt' },
  columns: [
    ['商品单位', 'goodsUnit'],
    ['商品数量', 'goodsNum'],
  ],
  total: '商品总价',
  goods: 'getSortingGoodsInfoAlone',
  lists: {
    customerSorte: 'getSortingGoodsInfoByUserAlone',
    orderSorte: 'getSortingGoodsInfoByOrderAlone',
    intelligenceSorte: 'getSortingGoodsInfoByIntelligentAlone',
  },
  kind: 'sortingType',
  export: 'exportSortingGoodsInfoAlone',
  purchase: 'addSortingGoodsToOrderPurchaseAlone',
}

export const salesByMode: Record<Mode, Sales> = { dock, alone }

/** Parameters of all requests, from the query parameters of a statistic. */
export function paramsOf(sales: Sales, { timeRanage = '', ...query }: QueryParams) {
  const [startTime, endTime] = timeRanage.split(',')
  return { ...userParams(), ...wholeDays({ startTime, endTime }), ...sales.toSellerParams(query) }
}
