/** The delivery and purchase statistics, and the types by which their rows can be grouped. */

import type { ApiName } from '@/service/endpoints'
import type { Data } from '@/service/http'
import type { SearchInfo } from '@/store/searchInfo'
import { yuan } from '@/utils/money'
import { phrase } from '@/utils/text'

interface Type {
  name: string
  /** Field with the title of a row. */
  title: string
  /** Rows of the filter screen, by label: the field in `SearchInfo` and the parameter of the service. */
  filter: Record<string, [field: Field, param: string]>
}

export interface Statistic {
  title: string
  summary: ApiName
  list: ApiName
  types: Type[]
  sorts(type: number): Record<string, number>
  /** Fields of the totals, by label. */
  figures(type: number): Record<string, string>
  /** Values in a row, by label. */
  facts(row: Data, type: number): Record<string, string | number>
}

type Field =
  | 'businessList'
  | 'departmentInfo'
  | 'customerList'
  | 'regionInfo'
  | 'priceInfo'
  | 'goodsClassify'
  | 'goodsPromoInfo'
  | 'goodsBrand'
  | 'goodsInfo'
  | 'supplierInfo'

const goods: Type['filter'] = {
  商品分类: ['goodsClassify', 'goodsTypeId'],
  商品标签: ['goodsPromoInfo', 'goodsPromoId'],
  商品品牌: ['goodsBrand', 'goodsBrandId'],
  选择商品: ['goodsInfo', 'goodsId'],
}

const deliveries: Statistic = {
  title: '配送统计',
  summary: 'getMobileAdminDistributionStatisticsSummaryAlone',
  list: 'getMobileAdminDistributionStatisticsAlone',
  types: [
    {
      name: '按业务员',
      title: 'sysUserName',
      filter: { 业务员: ['businessList', 'sysUserId'], 部门: ['departmentInfo', 'deptId'] },
    },
    {
      name: '按客户',
      title: 'userName',
      filter: {
        客户区域: ['regionInfo', 'regionId'],
        客户等级: ['priceInfo', 'levelId'],
        选择客户: ['customerList', 'userId'],
      },
    },
    { name: '按商品', title: 'goodsName', filter: goods },
    {
      name: '按单',
      title: 'sheetNo',
      filter: {
        客户: ['customerList', 'userId'],
        商品: ['goodsInfo', 'goodsId'],
        业务员: ['businessList', 'sysUserId'],
      },
    },
  ],
  sorts: () => ({ 配送金额排序: 1, 毛利排序: 2 }),
  figures: () => ({ '配送金额(元)': 'outTotalAmount', 配送次数: 'outTotalNum', '退货金额(元)': 'refundAmount' }),
  facts: (row) => ({
    配送金额: yuan(row.outTotalAmount),
    实退金额: yuan(row.refundAmount),
    退货率: phrase`${row.refundMargin}%`,
    毛利: yuan(row.grossProfit),
    毛利率: phrase`${row.grossProfitMargin}%`,
    配送次数: row.outTotalNum,
    客单价: yuan(row.customerUnitPrice),
  }),
}

/** Unpaid amounts are only available by supplier (type 1). */
const onlyBySupplier = <T>(type: number, unpaid: T) => (type === 1 ? unpaid : undefined)

const purchases: Statistic = {
  title: '进销统计',
  summary: 'getMobileAdminPurchaseAndSalesStatisticsSummaryAlone',
  list: 'getMobileAdminPurchaseAndSalesStatisticsAlone',
  types: [
    { name: '按供应商', title: 'supplierName', filter: { 供应商: ['supplierInfo', 'supplierId'] } },
    { name: '按商品', title: 'goodsName', filter: goods },
    { name: '按商品分类', title: 'goodsTypeName', filter: { 商品分类: goods.商品分类 } },
  ],
  sorts: (type) => ({ 进货金额排序: 1, ...onlyBySupplier(type, { 未付金额排序: 2 }), 退货金额排序: 3 }),
  figures: (type) => ({
    '进货金额(元)': 'purchaseAmount',
    ...onlyBySupplier(type, { '未付金额(元)': 'unpaidAmount' }),
    '退货金额(元)': 'purchaseRefundAmount',
  }),
  facts: (row, type) => ({
    进货金额: yuan(row.purchaseAmount),
    ...onlyBySupplier(type, { 未付金额: yuan(row.unpaidAmount) }),
    退货金额: yuan(row.purchaseRefundAmount),
    退货率: phrase`${row.purchaseRefundMargin}%`,
  }),
}

/** By `statisticType`, a query parameter of the filter screen. */
export const statistics: Partial<Record<string, Statistic>> & Record<1 | 2, Statistic> = { 1: deliveries, 2: purchases }

/** Converts a filter to request parameters. Those without a choice are sent as empty text. */
export const toFilterParams = ({ filter }: Type, chosen: SearchInfo = {}) =>
  Object.fromEntries(
    Object.values(filter).map(([field, param]) => {
      const { id, goodsId }: { id?: number; goodsId?: number } = chosen[field] || {}
      return [param, goodsId ?? id ?? '']
    }),
  )
