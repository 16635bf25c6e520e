/** Texts, APIs and field names of the order and return trends in both modes. */

import type { ApiName } from '@/service/endpoints'
import type { Data } from '@/service/http'
import { type SearchInfo, toFilterParam } from '@/store/searchInfo'
import type { Mode } from '@/store/user'

interface Figures<T> {
  amount: T
  /** Number of documents. */
  count: T
  people: T
}

interface TrendTexts {
  title: string
  heading: string
  /** Labels of the totals, and of the columns in the table by day. */
  totals: Figures<string>
  days: Figures<string>
  /** Buttons with their `dataType`, and for each `dataType` the label in the chart. */
  measures: Record<string, number>
  curves: Record<number, string>
  /** Added after both dates of a custom period. */
  unit?: string
}

export interface Trend extends TrendTexts {
  api: ApiName
  /** Field names of the service. */
  fields: Figures<string>
  filter(chosen: SearchInfo): object
}

const orders: TrendTexts = {
  title: '订单趋势',
  heading: '销售数据',
  totals: { amount: '订单总额(元)', count: '订单总数', people: '订单人数' },
  days: { amount: '订单总额(元)', count: '订单数量', people: '下单人数' },
  measures: { 下单人数: 3, 订单数量: 2, 订单总额: 1 },
  curves: { 3: '下单人数', 2: '订单数量', 1: '订单总额' },
}

const returns: TrendTexts = {
  title: '退货趋势',
  heading: '退货数据',
  totals: { amount: '退款总额(元)', count: '退货单数', people: '退货人数' },
  days: { amount: '退货总额(元)', count: '退货数量', people: '退货人数' },
  measures: { 退货人数: 3, 退货单数: 2, 退货总额: 1 },
  curves: { 3: '退货人数', 2: '退单数量', 1: '退货金额' },
  unit: '日',
}

const dockFilter = ({ businessList, branchInfo }: SearchInfo) => ({
  orderMan: toFilterParam(businessList, 'businessCode'),
  branchNo: toFilterParam(branchInfo, 'branchNo'),
})
const aloneFilter = ({ businessList, branchInfo }: SearchInfo) => ({
  searchSysUserId: toFilterParam(businessList, 'id'),
  warehouseId: toFilterParam(branchInfo, 'id'),
})

/** Converts a response for <EchartsLine>. */
export const toChartData = ({ dateSet, dataList }: Data, name: string) => ({
  categories: dateSet ?? [],
  series: [{ name, data: dataList ?? [] }],
})

export const orderTrend: Record<Mode, Trend> = {
  dock: {
    ...orders,
    api: 'getOrderTrendInfoDetailDock',
    fields: { amount: 'tradeVolume', count: 'orderSum', people: 'userSum' },
    filter: dockFilter,
  },
  alone: {
    ...orders,
    measures: { 下单人数: 3, 订单数量: 2, 销售金额: 1 },
    api: 'getOrderTrendInfoDetailAlone',
    fields: { amount: 'transactionAmount', count: 'orderNum', people: 'userNum' },
    filter: aloneFilter,
  },
}

export const returnTrend: Record<Mode, Trend> = {
  dock: {
    ...returns,
    api: 'getRefundOrderTrendInfoDetailDock',
    fields: { amount: 'refundTradeVolume', count: 'refundOrderSum', people: 'refundUserSum' },
    filter: (chosen) => ({
      ...dockFilter(chosen),
      searchSysUserId: toFilterParam(chosen.businessList, 'id'),
      branchId: toFilterParam(chosen.branchInfo, 'id'),
    }),
  },
  alone: {
    ...returns,
    api: 'getRefundOrderTrendInfoDetailAlone',
    fields: { amount: 'refundTradeVolume', count: 'refundOrderNum', people: 'refundUserNum' },
    filter: aloneFilter,
  },
}
