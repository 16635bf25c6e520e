/** Results of picking: records, shortages, reports and the contents of containers. */
import { amountOf, countKinds } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { isRecorded, missingNum, type SortLine, type SortOrder } from '../model/sorting.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'
import { describeLine, describeSortOrder, sortOrderOf, sortOrdersIn, total } from './picking.ts'
import { refundShortage } from './shortages.ts'

const isShort = (line: SortLine) => missingNum(line) > 0
const pickedIn = (lines: SortLine[]) => total(lines.map(({ pickedNum = 0 }) => pickedNum))
const worthOf = (lines: SortLine[], count: (line: SortLine) => number) =>
  cents(lines.reduce((sum, line) => sum + count(line) * line.price, 0))

/** Picked orders with missing goods that haven't been refunded. */
const variances = (params: Params, model: Model) =>
  sortOrdersIn(params, model).filter(
    ({ pickedTime, lines, orderId }) =>
      pickedTime && worthOf(lines, missingNum) > findById(model.orders, orderId).refunded,
  )

function varianceOf(sortOrder: SortOrder, model: Model) {
  const shortLines = sortOrder.lines.filter(isShort)
  return {
    ...describeSortOrder(sortOrder, model),
    outOfStockCount: countKinds(shortLines),
    outOfStockNum: total(shortLines.map(missingNum)),
    outOfTotalAmount: worthOf(shortLines, missingNum),
  }
}

/** Missing lines with their goods and order, until they are marked as settled. */
const shortages = (params: Params, model: Model) => {
  const { keyWord = '', promoId, ...times } = params
  const isMatch = goodsFilter({ goodsPromoIds: promoId }, model)
  return sortOrdersIn(times, model).flatMap((sortOrder) =>
    sortOrder.lines
      .map((line) => ({ sortOrder, line, goods: findById(model.goods, line.goodsId) }))
      .filter(({ line, goods }) => isShort(line) && !line.isSettled && isMatch(goods))
      .filter(({ goods }) =>
        `${sortOrder.sheetNo} ${goods.goodsName} ${goods.goodsCode} ${goods.barcode}`.includes(keyWord),
      ),
  )
}

const lineOf = (sortId: string, { sortOrders }: Model) =>
  sortOrders.flatMap(({ lines }) => lines).find(({ id }) => String(id) === sortId)!

type Picked = { sortOrder: SortOrder; line: SortLine }

/** What the report groups lines by: 1 picker and day, 2 unit of goods, 3 customer, 4 order. */
const groups: ((picked: Picked) => unknown)[] = [
  ({ sortOrder, line }) => `${line.pickedBy} ${sortOrder.time.slice(0, 10)}`,
  ({ line }) => line.packId,
  ({ sortOrder }) => sortOrder.customerId,
  ({ sortOrder }) => sortOrder.id,
]

export const pickResults: Answers = {
  getSortingRecordInfoList: (params, model) => ({
    list: pageOf(sortOrdersIn(params, model), params).map((sortOrder) => ({
      ...describeSortOrder(sortOrder, model),
      isOutOfStock: sortOrder.lines.some(isShort),
      pickedNum: pickedIn(sortOrder.lines),
      outOfStockNum: total(sortOrder.lines.map(missingNum)),
    })),
  }),

  getSortOrderDiscrepancyInfoList: (params, model) => ({
    list: pageOf(variances(params, model), params).map((sortOrder) => {
      const { outOfStockNum: outOfNum, ...row } = varianceOf(sortOrder, model)
      return { ...row, pickNum: pickedIn(sortOrder.lines), outOfNum }
    }),
  }),
  getSortDifferenceDetailInfo(params, model) {
    const sortOrder = sortOrderOf(params, model)
    const { pickName: pickerName, ...detail } = varianceOf(sortOrder, model)
    return { ...detail, pickerName, goodsInfoList: sortOrder.lines.map((line) => describeLine(sortOrder, line, model)) }
  },
  sortingRefundAlone({ orderId: sortId, ...params }, model) {
    const { orderId, lines } = sortOrderOf({ sortId }, model)
    refundShortage(findById(model.orders, orderId), worthOf(lines, missingNum), params, model)
  },

  getOutOfGoodsInfoList(params, model) {
    const matches = shortages(params, model)
    if (params.type === '2') matches.reverse()
    return {
      list: pageOf(matches, params).map(({ sortOrder, line, goods }) => ({
        ...describeLine(sortOrder, line, model),
        sortName: describeSortOrder(sortOrder, model).pickName,
        isShelve: goods.isShelve,
      })),
    }
  },
  updateOutOfGoodsInfoShelve({ sortId, isShelve }, model) {
    const { goodsId } = lineOf(sortId, model)
    findById(model.goods, goodsId).isShelve = isShelve === '1'
  },
  removeOutOfGoodsInfo({ sortId }, model) {
    lineOf(sortId, model).isSettled = true
  },

  getSortingReportInfo(params, model) {
    const { type, keyWord = '', promoId, ...times } = params
    const isMatch = goodsFilter({ goodsPromoIds: promoId }, model)
    const rows = new Map<unknown, Picked[]>()
    for (const sortOrder of sortOrdersIn(times, model)) {
      for (const line of sortOrder.lines.filter(isRecorded)) {
        if (!isMatch(findById(model.goods, line.goodsId))) continue
        const name = groups[Number(type) - 1]({ sortOrder, line })
        rows.set(name, [...(rows.get(name) ?? []), { sortOrder, line }])
      }
    }
    const all = [...rows.values()].map((picked) => {
      const [{ sortOrder, line }] = picked
      const lines = picked.map((entry) => entry.line)
      return {
        ...describeSortOrder(sortOrder, model),
        ...describeLine(sortOrder, line, model),
        id: undefined,
        pickerName: findById(model.staff, line.pickedBy).name,
        gmtCreate: sortOrder.time.slice(0, 10),
        totalAmount: amountOf({ lines }),
        orderNum: new Set(picked.map((entry) => entry.sortOrder)).size,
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
    for (const sortOrder of model.sortOrders) {
      const container = sortOrder.containers.find(({ containerNo }) => containerNo === containerSheetNo)
      if (!container) continue
      const { containerNo, goods } = container
      const goodsInfo = goods.map(({ lineId, num }) => ({
        ...describeLine(sortOrder, findById(sortOrder.lines, lineId), model),
        reviewNum: num,
      }))
      const goodsTotalCount = total(goods.map(({ num }) => num))
      return { containerInfo: { containerNo, goodsTypeCount: goods.length, goodsTotalCount }, goodsInfo }
    }
    throw new ErrorReply(400, '没有找到该容器')
  },
}
