/** What the analysis tab asks for the two kinds of company, and which of their reports the user may see. */
import { showToast } from 'vant'
import type * as icons from '@/shell/icons'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import type { Mode } from '@/store/user'
import { aloneRights, dockRights, type Rights } from '@/utils/rights'
import type { ApiName } from '@/utils/serverice'

interface Tile {
  name: string
  icon: keyof typeof icons
  open(): void
}

export type Figures = Record<string, number | string | null | undefined>

/** A sum of the service's, which leaves out what comes to nothing. */
export const sumIn = (figures: Figures | undefined, name: string) => figures && (figures[name] ?? 0)

interface Dashboard {
  rights(): Promise<Rights>
  tiles(rights: Rights): Tile[]
  /** Whether the user may see what stands below the reports. */
  hasOverview(rights: Rights): boolean
  /** What the first figure of the day is called. */
  sold: string
  sales: ApiName
  arrears: ApiName
  customers: ApiName
  ranking: ApiName
  /** Only standalone companies have these. */
  deliveries?: ApiName
  purchases?: ApiName
  collections?: ApiName
  /** All salesmen of the ranking, which begins on the dashboard. */
  salesmen?: Page
}

const reports = [
  { name: '营业分析', icon: 'report', screen: 'salesReport', right: 'businessAnalysis' },
  { name: '商品分析', icon: 'stock', screen: 'goodsReport', right: 'goodsAnalysis' },
  { name: '客户分析', icon: 'customers', screen: 'customerRport', right: 'customerAnalysis' },
  { name: '库存分析', icon: 'warehouse', screen: 'stockAnalysis', right: 'inventoryAnalysis' },
] as const

export const dashboards: Record<Mode, Dashboard> = {
  dock: {
    rights: dockRights,
    tiles: (rights) =>
      reports.map(({ screen, right, ...tile }) => ({
        ...tile,
        open: () => (rights[right] ? open(`/pages/report/${screen}`) : showToast(`您没有查看${tile.name}的权限！`)),
      })),
    hasOverview: () => true,
    sold: '今日销售额',
    sales: 'getTodaySalesInfoDock',
    arrears: 'getArrearsTotalDataInfoDock',
    customers: 'getCustomerAnalysisInfoDock',
    ranking: 'getSalemanRankingAndProcurementInfo',
  },
  alone: {
    rights: () => aloneRights(4),
    tiles: (rights) =>
      reports
        .filter(({ right }) => rights[right])
        .map(({ screen, right, ...tile }) => ({ ...tile, open: () => open(`/pages/report_alone/${screen}`) })),
    hasOverview: (rights) => rights.analysisOverview,
    sold: '今日实销',
    sales: 'getTodaySalesInfoAlone',
    arrears: 'getArrearsAmountInfo',
    customers: 'getHomeAnalysisInfoAlone',
    ranking: 'getSalespersonRankingProcurement',
    deliveries: 'getMobileAdminAnalysisHomePageDistributionStatisticsAlone',
    purchases: 'getMobileAdminAnalysisHomePagePurchaseAndSalesStatisticsAlone',
    collections: 'getCollectionDetailsInfoAlone',
    salesmen: '/pages/report_alone/sysUserRank',
  },
}
