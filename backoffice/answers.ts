import { account } from './answers/account.ts'
import { alerts } from './answers/alerts.ts'
import { analysis } from './answers/analysis.ts'
import { choices } from './answers/choices.ts'
import { counts } from './answers/counts.ts'
import { customerReports } from './answers/customerReports.ts'
import { customers } from './answers/customers.ts'
import { deliveries } from './answers/deliveries.ts'
import { dispatch } from './answers/dispatch.ts'
import { drivers } from './answers/drivers.ts'
import { goods } from './answers/goods.ts'
import { goodsForm } from './answers/goodsForm.ts'
import { goodsReports } from './answers/goodsReports.ts'
import { home } from './answers/home.ts'
import { locations } from './answers/locations.ts'
import { orderEdits } from './answers/orderEdits.ts'
import { orders } from './answers/orders.ts'
import { outbounds } from './answers/outbounds.ts'
import { picking } from './answers/picking.ts'
import { pickResults } from './answers/pickResults.ts'
import { purchaseCarts } from './answers/purchaseCarts.ts'
import { purchases } from './answers/purchases.ts'
import { receivables } from './answers/receivables.ts'
import { refunds } from './answers/refunds.ts'
import { restock } from './answers/restock.ts'
import { returns } from './answers/returns.ts'
import { review } from './answers/review.ts'
import { rights } from './answers/rights.ts'
import { rules } from './answers/rules.ts'
import { settlement } from './answers/settlement.ts'
import { shortages } from './answers/shortages.ts'
import { sortStatistics } from './answers/sortStatistics.ts'
import { statistics } from './answers/statistics.ts'
import { stockIn } from './answers/stockIn.ts'
import { stockInOrders } from './answers/stockInOrders.ts'
import { stockReports } from './answers/stockReports.ts'
import { trends } from './answers/trends.ts'
import { trips } from './answers/trips.ts'
import { valetGoods } from './answers/valetGoods.ts'
import { valetOrder } from './answers/valetOrder.ts'
import { visits } from './answers/visits.ts'
import type { Answers } from './reply.ts'

export const answers: Answers = {
  ...account,
  ...rights,
  ...home,
  ...choices,
  ...customers,
  ...goods,
  ...goodsForm,
  ...valetOrder,
  ...valetGoods,
  ...settlement,
  ...returns,
  ...refunds,
  ...receivables,
  ...shortages,
  ...orders,
  ...orderEdits,
  ...outbounds,
  ...dispatch,
  ...drivers,
  ...deliveries,
  ...rules,
  ...trips,
  ...visits,
  ...purchases,
  ...purchaseCarts,
  ...locations,
  ...stockIn,
  ...stockInOrders,
  ...counts,
  ...alerts,
  ...analysis,
  ...trends,
  ...goodsReports,
  ...customerReports,
  ...stockReports,
  ...statistics,
  ...picking,
  ...pickResults,
  ...restock,
  ...review,
  ...sortStatistics,
}
