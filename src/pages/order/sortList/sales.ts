/** What was sold in some days, and has to be sorted. The two kinds of company name it differently. */
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'
import type { ApiName } from '@/utils/serverice'
import { wholeDays } from '@/utils/util'

type Texts = Readonly<Record<string, string | undefined>>
export type Statistic = 'customerSorte' | 'orderSorte' | 'intelligenceSorte'

export interface Sales {
  folder: '/pages/order/sortList' | '/pages/order/sortList_alone'
  pickers: (typeof pickers)[Mode]
  warehouseName: 'branchName' | 'warehouseName'
  /** The chosen warehouse and salesman in the address of a statistic, and how the service is told. */
  address(chosen: SearchInfo): Texts
  seller(address: Texts): object
  region(region: SearchInfo['regionInfo']): object
  /** Fields of goods, and the names of the columns where all goods are listed. */
  fields: { num: string; barcode: string; picture: string; amount: string }
  columns: [label: string, field: string][]
  total: string
  goods: ApiName
  lists: Record<Statistic, ApiName>
  /** Where a request names the kind of statistic. */
  kind: 'fromType' | 'sortingType'
  export: ApiName
  purchase: ApiName
}

const dock: Sales = {
  folder: '/pages/order/sortList',
  pickers: pickers.dock,
  warehouseName: 'branchName',
  address: ({ branchInfo, businessList }) => ({
    branchNo: branchInfo?.branchNo ?? '',
    businessCode: businessList?.businessCode ?? '',
  }),
  seller: ({ branchNo = '', businessCode = '' }) => ({ branchNo, businessCode }),
  region: (region) => ({ regionNo: region?.regionNo ?? '' }),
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
  address: ({ branchInfo, businessList }) => ({
    warehouseId: String(branchInfo?.id ?? ''),
    sysUserId: String(businessList?.id ?? ''),
  }),
  seller: ({ warehouseId = '', sysUserId = '' }) => ({ warehouseId, searchSysUserId: sysUserId }),
  region: (region) => ({ regionId: region?.id ?? '' }),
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

export const salesOf: Record<Mode, Sales> = { dock, alone }

/** What every request says about the sales that an address names. */
export function paramsOf(sales: Sales, { timeRanage = '', ...address }: Texts) {
  const { companyId, id: sysUserId } = userInfo()
  const [startTime, endTime] = timeRanage.split(',')
  return { companyId, sysUserId, ...wholeDays({ startTime, endTime }), ...sales.seller(address) }
}
