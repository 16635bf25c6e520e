/** What has come of picking: records, what was missing, who did how much, and what lies in the containers. */
import { amountOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { isRecorded, type SortLine, type SortOrder, shortOf } from '../model/sorting.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { wanted } from './goods.ts'
import { describeLine, describeSortOrder, kindsIn, sortOrderOf, sortOrdersIn, total } from './picking.ts'

const isShort = (line: SortLine) => shortOf(line) > 0
const pickedIn = (lines: SortLine[]) => total(lines.map(({ pickedNum = 0 }) => pickedNum))
const worthOf = (lines: SortLine[], count: (line: SortLine) => number) =>
  cents(lines.reduce((sum, line) => sum + count(line) * line.price, 0))

/** Orders that were picked with something missing, for which the customer has no money back yet. */
const variances = (params: Params, model: Model) =>
  sortOrdersIn(params, model).filter(
    ({ pickedTime, lines, orderId }) =>
      pickedTime && lines.some(isShort) && !model.orders.find(({ id }) => id === orderId)!.isShortageRefunded,
  )

function varianceOf(one: SortOrder, model: Model) {
  const short = one.lines.filter(isShort)
  return {
    ...describeSortOrder(one, model),
    outOfStockCount: kindsIn(short),
    outOfStockNum: total(short.map(shortOf)),
    outOfTotalAmount: worthOf(short, shortOf),
  }
}

/** The lines that were missing, with their goods and their order, for the screens that look after the goods. */
const shortages = (params: Params, model: Model) => {
  const { keyWord = '', promoId, ...times } = params
  const suits = wanted({ goodsPromoIds: promoId }, model)
  return sortOrdersIn(times, model).flatMap((one) =>
    one.lines
      .map((line) => ({ one, line, goods: model.goods.find(({ id }) => id === line.goodsId)! }))
      .filter(({ line, goods }) => isShort(line) && !line.isSettled && suits(goods))
      .filter(({ goods }) => `${one.sheetNo} ${goods.goodsName} ${goods.goodsCode} ${goods.barcode}`.includes(keyWord)),
  )
}

const lineOf = (sortId: string, { sortOrders }: Model) =>
  sortOrders.flatMap(({ lines }) => lines).find(({ id }) => String(id) === sortId)!

type Picked = { one: SortOrder; line: SortLine }

/** What a row of the report stands for: a picker's day, goods in a unit, a customer, or an order. */
const groups: ((picked: Picked) => unknown)[] = [
  ({ one, line }) => `${line.pickedBy} ${one.time.slice(0, 10)}`,
  ({ line }) => line.packId,
  ({ one }) => one.customerId,
  ({ one }) => one.id,
]

export const pickResults: Answers = {
  getSortingRecordInfoList: (params, model) => ({
    list: pageOf(sortOrdersIn(params, model), params).map((one) => ({
      ...describeSortOrder(one, model),
      isOutOfStock: one.lines.some(isShort),
      pickedNum: pickedIn(one.lines),
      outOfStockNum: total(one.lines.map(shortOf)),
    })),
  }),

  getSortOrderDiscrepancyInfoList: (params, model) => ({
    list: pageOf(variances(params, model), params).map((one) => {
      const { outOfStockNum: outOfNum, ...row } = varianceOf(one, model)
      return { ...row, pickNum: pickedIn(one.lines), outOfNum }
    }),
  }),
  getSortDifferenceDetailInfo(params, model) {
    const one = sortOrderOf(params, model)
    const { pickName: pickerName, ...detail } = varianceOf(one, model)
    return { ...detail, pickerName, goodsInfoList: one.lines.map((line) => describeLine(one, line, model)) }
  },
  sortingRefundAlone({ orderId: sortId }, model) {
    const one = sortOrderOf({ sortId }, model)
    const order = model.orders.find(({ id }) => id === one.orderId)!
    if (order.isShortageRefunded) throw new Refuse(400, '该分拣单已退款')
    order.isShortageRefunded = true
  },

  getOutOfGoodsInfoList(params, model) {
    const found = shortages(params, model)
    if (params.type === '2') found.reverse()
    return {
      list: pageOf(found, params).map(({ one, line, goods }) => ({
        ...describeLine(one, line, model),
        sortName: describeSortOrder(one, model).pickName,
        isShelve: goods.isShelve,
      })),
    }
  },
  updateOutOfGoodsInfoShelve({ sortId, isShelve }, model) {
    const { goodsId } = lineOf(sortId, model)
    model.goods.find(({ id }) => id === goodsId)!.isShelve = isShelve === '1'
  },
  removeOutOfGoodsInfo({ sortId }, model) {
    lineOf(sortId, model).isSettled = true
  },

  getSortingReportInfo(params, model) {
    const { type, keyWord = '', promoId, ...times } = params
    const suits = wanted({ goodsPromoIds: promoId }, model)
    const rows = new Map<unknown, Picked[]>()
    for (const one of sortOrdersIn(times, model)) {
      for (const line of one.lines.filter(isRecorded)) {
        if (!suits(model.goods.find(({ id }) => id === line.goodsId)!)) continue
        const name = groups[Number(type) - 1]({ one, line })
        rows.set(name, [...(rows.get(name) ?? []), { one, line }])
      }
    }
    const all = [...rows.values()].map((picked) => {
      const [{ one, line }] = picked
      const lines = picked.map((entry) => entry.line)
      return {
        ...describeSortOrder(one, model),
        ...describeLine(one, line, model),
        id: undefined,
        pickerName: model.staff.find(({ id }) => id === line.pickedBy)!.name,
        gmtCreate: one.time.slice(0, 10),
        totalAmount: amountOf({ lines }),
        orderNum: new Set(picked.map((entry) => entry.one)).size,
        sortTotalNum: total(lines.map(({ num }) => num)),
        actualSortNum: pickedIn(lines),
        actualSortAmount: worthOf(lines, ({ pickedNum = 0 }) => pickedNum),
      }
    })
    const names = (['pickerName', 'goodsName', 'userName', 'sheetNo'] as const)[Number(type) - 1]
    return {
      list: pageOf(
        all.filter((row) => row[names].includes(keyWord)),
        params,
      ),
    }
  },

  getContainerDetailInfoAlone({ containerSheetNo }, model) {
    for (const one of model.sortOrders) {
      const container = one.containers.find(({ containerNo }) => containerNo === containerSheetNo)
      if (!container) continue
      const { containerNo, goods } = container
      const goodsInfo = goods.map(({ lineId, num }) => ({
        ...describeLine(one, one.lines.find(({ id }) => id === lineId)!, model),
        reviewNum: num,
      }))
      const goodsTotalCount = total(goods.map(({ num }) => num))
      return { containerInfo: { containerNo, goodsTypeCount: goods.length, goodsTotalCount }, goodsInfo }
    }
    throw new Refuse(400, '没有找到该容器')
  },
}
