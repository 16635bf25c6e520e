/** How orders and returns went day by day, as both kinds of company tell it. */
import { type SearchInfo, sent } from '@/store/searchInfo'
import type { Mode } from '@/store/user'
import type { Data } from '@/utils/request'
import type { ApiName } from '@/utils/serverice'

interface Figures<T> {
  amount: T
  /** Of documents. */
  count: T
  people: T
}

interface Words {
  title: string
  heading: string
  /** What the figures of the whole period are called, and those of a day. */
  totals: Figures<string>
  days: Figures<string>
  /** What the curve can show, with its `dataType`, and what it is called then. */
  measures: Record<string, number>
  curves: Record<number, string>
  /** Stands behind the days of a period that the user has chosen. */
  unit?: string
}

export interface Trend extends Words {
  api: ApiName
  /** What the service calls the figures. */
  fields: Figures<string>
  filter(chosen: SearchInfo): object
}

const orders: Words = {
  title: '订单趋势',
  heading: '销售数据',
  totals: { amount: '订单总额(元)', count: '订单总数', people: '订单人数' },
  days: { amount: '订单总额(元)', count: '订单数量', people: '下单人数' },
  measures: { 下单人数: 3, 订单数量: 2, 订单总额: 1 },
  curves: { 3: '下单人数', 2: '订单数量', 1: '订单总额' },
}

const returns: Words = {
  title: '退货趋势',
  heading: '退货数据',
  totals: { amount: '退款总额(元)', count: '退货单数', people: '退货人数' },
  days: { amount: '退货总额(元)', count: '退货数量', people: '退货人数' },
  measures: { 退货人数: 3, 退货单数: 2, 退货总额: 1 },
  curves: { 3: '退货人数', 2: '退单数量', 1: '退货金额' },
  unit: '日',
}

const dockFilter = ({ businessList, branchInfo }: SearchInfo) => ({
  orderMan: sent(businessList, 'businessCode'),
  branchNo: sent(branchInfo, 'branchNo'),
})
const aloneFilter = ({ businessList, branchInfo }: SearchInfo) => ({
  searchSysUserId: sent(businessList, 'id'),
  warehouseId: sent(branchInfo, 'id'),
})

/** What <EchartsLine> draws of an answer. */
export const curveOf = ({ dateSet, dataList }: Data, name: string) => ({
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
      searchSysUserId: sent(chosen.businessList, 'id'),
      branchId: sent(chosen.branchInfo, 'id'),
    }),
  },
  alone: {
    ...returns,
    api: 'getRefundOrderTrendInfoDetailAlone',
    fields: { amount: 'refundTradeVolume', count: 'refundOrderNum', people: 'refundUserNum' },
    filter: aloneFilter,
  },
}
