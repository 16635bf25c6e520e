/** Results of picking: records, shortages, reports and the contents of containers. */
import { amountOf, countKinds } from '../model/orders.ts'
import { isRecorded, missingNum, type PickingLine, type PickingOrder } from '../model/pickingOrders.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'
import { describeLine, describePickingOrder, pickingOrderOf, pickingOrdersIn, total } from './picking.ts'
import { refundShortage } from './shortages.ts'

const isShort = (line: PickingLine) => missingNum(line) > 0
const pickedIn = (lines: PickingLine[]) => total(lines.map(({ pickedNum = 0 }) => pickedNum))
const worthOf = (lines: PickingLine[], count: (line: PickingLine) => number) =>
  cents(lines.reduce((sum, line) => sum + count(line) * line.price, 0))

/** Picked orders with missing goods that haven't been refunded. */
const variances = (params: Params, model: Model) =>
  pickingOrdersIn(params, model).filter(
    ({ pickedTime, lines, orderId }) =>
      pickedTime && worthOf(lines, missingNum) > findById(model.orders, orderId).refunded,
  )

function varianceOf(pickingOrder: PickingOrder, model: Model) {
  const shortLines = pickingOrder.lines.filter(isShort)
  return {
    ...describePickingOrder(pickingOrder, model),
    outOfStockCount: countKinds(shortLines),
    outOfStockNum: total(shortLines.map(missingNum)),
    outOfTotalAmount: worthOf(shortLines, missingNum),
  }
}

/** Missing lines with their goods and order, until they are marked as settled. */
const shortages = (params: Params, model: Model) => {
  const { keyWord = '', promoId, ...times } = params
  const isMatch = goodsFilter({ goodsPromoIds: promoId }, model)
  return pickingOrdersIn(times, model).flatMap((pickingOrder) =>
    pickingOrder.lines
      .map((line) => ({ pickingOrder, line, goods: findById(model.goods, line.goodsId) }))
      .filter(({ line, goods }) => isShort(line) && !line.isSettled && isMatch(goods))
      .filter(({ goods }) =>
        `${pickingOrder.sheetNo} ${goods.goodsName} ${goods.goodsCode} ${goods.barcode}`.includes(keyWord),
      ),
  )
}

const lineOf = (sortId: string, { pickingOrders }: Model) =>
  pickingOrders.flatMap(({ lines }) => lines).find(({ id }) => String(id) === sortId)!

type Picked = { pickingOrder: PickingOrder; line: PickingLine }

/** What the report groups lines by: 1 picker and day, 2 unit of goods, 3 customer, 4 order. */
const groups: ((picked: Picked) => unknown)[] = [
  ({ pickingOrder, line }) => `${line.pickedBy} ${pickingOrder.time.slice(0, 10)}`,
  ({ line }) => line.packId,
  ({ pickingOrder }) => pickingOrder.customerId,
  ({ pickingOrder }) => pickingOrder.id,
]

export const pickResults: Answers = {
  getSortingRecordInfoList: (params, model) => ({
    list: pageOf(pickingOrdersIn(params, model), params).map((pickingOrder) => ({
      ...describePickingOrder(pickingOrder, model),
      isOutOfStock: pickingOrder.lines.some(isShort),
      pickedNum: pickedIn(pickingOrder.lines),
      outOfStockNum: total(pickingOrder.lines.map(missingNum)),
    })),
  }),

  getSortOrderDiscrepancyInfoList: (params, model) => ({
    list: pageOf(variances(params, model), params).map((pickingOrder) => {
      const { outOfStockNum: outOfNum, ...row } = varianceOf(pickingOrder, model)
      return { ...row, pickNum: pickedIn(pickingOrder.lines), outOfNum }
    }),
  }),
  getSortDifferenceDetailInfo(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    const { pickName: pickerName, ...detail } = varianceOf(pickingOrder, model)
    return {
      ...detail,
      pickerName,
      goodsInfoList: pickingOrder.lines.map((line) => describeLine(pickingOrder, line, model)),
    }
  },
  sortingRefundAlone({ orderId: sortId, ...params }, model) {
    const { orderId, lines } = pickingOrderOf({ sortId }, model)
    refundShortage(findById(model.orders, orderId), worthOf(lines, missingNum), params, model)
  },

  getOutOfGoodsInfoList(params, model) {
    const matches = shortages(params, model)
    if (params.type === '2') matches.reverse()
    return {
      list: pageOf(matches, params).map(({ pickingOrder, line, goods }) => ({
        ...describeLine(pickingOrder, line, model),
        sortName: describePickingOrder(pickingOrder, model).pickName,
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
    for (const pickingOrder of pickingOrdersIn(times, model)) {
      for (const line of pickingOrder.lines.filter(isRecorded)) {
        if (!isMatch(findById(model.goods, line.goodsId))) continue
        const name = groups[Number(type) - 1]({ pickingOrder, line })
        rows.set(name, [...(rows.get(name) ?? []), { pickingOrder, line }])
      }
    }
    const all = [...rows.values()].map((picked) => {
      const [{ pickingOrder, line }] = picked
      const lines = picked.map((entry) => entry.line)
      return {
        ...describePickingOrder(pickingOrder, model),
        ...describeLine(pickingOrder, line, model),
        id: undefined,
        pickerName: findById(model.staff, line.pickedBy).name,
        gmtCreate: pickingOrder.time.slice(0, 10),
        totalAmount: amountOf({ lines }),
        orderNum: new Set(picked.map((entry) => entry.pickingOrder)).size,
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
    for (const pickingOrder of model.pickingOrders) {
      const container = pickingOrder.containers.find(({ containerNo }) => containerNo === containerSheetNo)
      if (!container) continue
      const { containerNo, goods } = container
      const goodsInfo = goods.map(({ lineId, num }) => ({
        ...describeLine(pickingOrder, findById(pickingOrder.lines, lineId), model),
        reviewNum: num,
      }))
      const goodsTotalCount = total(goods.map(({ num }) => num))
      return { containerInfo: { containerNo, goodsTypeCount: goods.length, goodsTotalCount }, goodsInfo }
    }
    throw new ErrorReply(400, '没有找到该容器')
  },
}
