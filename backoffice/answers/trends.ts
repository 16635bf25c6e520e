import { daysAgo, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import type { Answer, Answers, Params } from '../reply.ts'
import { returns, sales, selectEntries, totalsOf } from '../reports.ts'

/** Default: the last seven days. */
export function daysBetween(startTime = daysAgo(6), endTime = formatTime()) {
  const days = [startTime.slice(0, 10)]
  while (days.at(-1)! < endTime.slice(0, 10)) {
    days.push(formatTime(new Date(Date.parse(`${days.at(-1)} 12:00`) + 86400000)).slice(0, 10))
  }
  return days
}

/** Daily totals. `dataType`: 1 amount, 2 number of documents, 3 number of customers. `names` are their field names. */
const trend =
  (
    documents: (model: Model) => Parameters<typeof selectEntries>[0],
    names: [amount: string, count: string, people: string],
  ): Answer =>
  (params, model) => {
    const entries = selectEntries(documents(model), params, model)
    const figuresOf = (lines: typeof entries) => {
      const { amount, documents, customers } = totalsOf(lines)
      return [amount, documents, customers]
    }
    const withNames = (figures: number[]) => Object.fromEntries(names.map((name, index) => [name, figures[index]]))
    const days = daysBetween(params.startTime, params.endTime).map((day) => ({
      dateStr: day.slice(5),
      figures: figuresOf(entries.filter(({ document }) => document.time.startsWith(day))),
    }))
    return {
      dateSet: days.map(({ dateStr }) => dateStr),
      dataList: days.map(({ figures }) => figures[Number(params.dataType) - 1]),
      dataDetailList: days.map(({ dateStr, figures }) => ({ dateStr, ...withNames(figures) })),
      ...withNames(figuresOf(entries)),
    }
  }

/** `type`: 1 today, 2 yesterday, 3 this month. */
function board({ type }: Params, model: Model) {
  const period = { startTime: formatTime().slice(0, type === '3' ? 7 : 10) }
  if (type === '2') {
    const yesterday = daysAgo(1).slice(0, 10)
    Object.assign(period, { startTime: yesterday, endTime: `${yesterday} 9` })
  }
  return {
    sold: totalsOf(selectEntries(sales(model), period, model)),
    returned: totalsOf(selectEntries(returns(model), period, model)),
  }
}

const dockOrders = trend(sales, ['tradeVolume', 'orderSum', 'userSum'])
const aloneOrders = trend(sales, ['transactionAmount', 'orderNum', 'userNum'])
const dockReturns = trend(returns, ['refundTradeVolume', 'refundOrderSum', 'refundUserSum'])
const aloneReturns = trend(returns, ['refundTradeVolume', 'refundOrderNum', 'refundUserNum'])

export const trends: Answers = {
  getBusinessBoardInfoDock(params, model) {
    const { sold, returned } = board(params, model)
    return {
      tradeVolume: sold.amount,
      orderSum: sold.documents,
      userSum: sold.customers,
      refundSum: returned.documents,
      refundAmount: returned.amount,
    }
  },
  getPerformanceBoardInfoAlone(params, model) {
    const { sold, returned } = board(params, model)
    return {
      transactionAmount: sold.amount,
      orderNum: sold.documents,
      userNum: sold.customers,
      refundNum: returned.documents,
      refundAmount: returned.amount,
    }
  },
  getOrderTrendInfoDock: dockOrders,
  getOrderTrendInfoDetailDock: dockOrders,
  getOrderTrendInfoAlone: aloneOrders,
  getOrderTrendInfoDetailAlone: aloneOrders,
  getRefundOrderTrendInfoDock: dockReturns,
  getRefundOrderTrendInfoDetailDock: dockReturns,
  getRefundOrderTrendInfoAlone: aloneReturns,
  getRefundOrderTrendInfoDetailAlone: aloneReturns,
}
