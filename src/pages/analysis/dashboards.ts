/** APIs, texts and report links of the analysis tab in both modes. */
import { showToast } from 'vant'
import type { ApiName } from '@/service/endpoints'
import { loadAloneRights, loadDockRights, type Rights } from '@/service/rights'
import type * as icons from '@/shell/icons'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import type { Mode } from '@/store/user'

interface Tile {
  name: string
  icon: keyof typeof icons
  open(): void
}

export type Figures = Record<string, number | string | null | undefined>

/** Undefined while loading. The service omits figures of 0. */
export const figureOf = (figures: Figures | undefined, name: string) => figures && (figures[name] ?? 0)

interface Dashboard {
  rights(): Promise<Rights>
  tiles(rights: Rights): Tile[]
  /** Whether the user may see the figures below the report links. */
  hasOverview(rights: Rights): boolean
  /** Label of today's sales amount. */
  sold: string
  sales: ApiName
  arrears: ApiName
  customers: ApiName
  ranking: ApiName
  /** Only in standalone companies. */
  deliveries?: ApiName
  purchases?: ApiName
  collections?: ApiName
  /** The screen with the complete ranking of salesmen. */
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
    rights: loadDockRights,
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
    rights: () => loadAloneRights(4),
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
