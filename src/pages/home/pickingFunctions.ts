import type { Icon } from '@/components/tiles'
import type { Page } from '@/shell/routes'

export type PickingFunction = [name: string, icon: Icon, screen: Page, right?: string]

export const pickTasks = '/pages/pickeProcess/pickeTaskList'

/** The screens for picking and its reports. */
export const pickingFunctions: PickingFunction[] = [
  ['拣货任务', 'picking', pickTasks, 'viewPickTasks'],
  ['拣货记录', 'records', '/pages/pickeProcess/takeNotesList', 'viewPickRecords'],
  ['分拣差异', 'variance', '/pages/pickeProcess/orderSorteVariance', 'viewStockStatistics'],
  ['缺货商品', 'shortage', '/pages/pickeProcess/outOfStockGoodsList', 'viewStockGoods'],
  ['分拣报表', 'report', '/pages/pickeProcess/sorteReportList', 'viewPickReport'],
]
