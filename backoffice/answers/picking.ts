/** Picking: tasks, their assignment to pickers, and the picked quantities. */
import { documentNames, placeOf } from '../model/goods.ts'
import { amountOf, countKinds, dueOf, paidOf } from '../model/orders.ts'
import {
  isLarge,
  isRecorded,
  missingNum,
  type PickingLine,
  type PickingOrder,
  packedOf,
  scopeOf,
} from '../model/pickingOrders.ts'
import { roundQuantity } from '../model/random.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { locationNames } from './goods.ts'
import { describe } from './settlement.ts'

/** Picking orders in the warehouse, and packed ones. Orders cancelled or sent out without picking are left out. */
const visiblePickingOrders = ({ pickingOrders, orders }: Model) =>
  pickingOrders.filter((pickingOrder) => {
    const { status, lines } = findById(orders, pickingOrder.orderId)
    return pickingOrder.status === 5 || (status === 2 && lines.every(({ outNum }) => !outNum))
  })

export function pickingOrderOf({ sheetNo, sortSheetNo = sheetNo, sortId }: Params, model: Model) {
  const match = model.pickingOrders.find((row) => row.sheetNo === sortSheetNo || String(row.id) === sortId)
  if (!match) throw new ErrorReply(400, '分拣单不存在')
  return match
}

export const total = (numbers: number[]) => roundQuantity(numbers.reduce((sum, number) => sum + number, 0))

/** Filters picking orders by time and search text (number or customer), newest first. */
export const pickingOrdersIn = (params: Params, model: Model) =>
  visiblePickingOrders(model)
    .filter(({ sheetNo, time, customerId }) => {
      const { startTime = '', endTime = '9', keyWord = '' } = params
      const { businessName, custNo } = findById(model.customers, customerId)
      return time >= startTime && time <= endTime && `${sheetNo} ${businessName} ${custNo}`.includes(keyWord)
    })
    .reverse()

export function describePickingOrder(pickingOrder: PickingOrder, { customers, staff, orders }: Model) {
  const { businessName, mobile } = findById(customers, pickingOrder.customerId)
  const order = findById(orders, pickingOrder.orderId)
  const { status, lines, pickerId, reviewerId } = pickingOrder
  return {
    id: pickingOrder.id,
    sheetNo: pickingOrder.sheetNo,
    userId: pickingOrder.customerId,
    userName: businessName,
    mobile,
    warehouseId: pickingOrder.warehouseId,
    gmtCreate: pickingOrder.time,
    gmtModified: pickingOrder.pickedTime ?? pickingOrder.time,
    totalAmount: amountOf({ lines }),
    payStatus: dueOf(order) <= 0 ? 2 : paidOf(order) > 0 ? 3 : 1,
    goodsCount: countKinds(lines),
    goodsTotalNum: total(lines.map(({ num }) => num)),
    remark: order.remark,
    pickerId,
    pickName: pickerId && findById(staff, pickerId).name,
    sortingStatus: status === 8 ? 6 : status,
    localSortingStatus: { 1: 1, 2: 2, 6: 5, 8: 3 }[status] ?? 4,
    isFirst: pickingOrder.isFirst,
    isSupper: true,
    reviewName: reviewerId && findById(staff, reviewerId).name,
    isReviewed: status === 5,
  }
}

/** Statuses on each tab of the task list: all, new, being picked, picked, on hold, partly picked. */
const tabs = [[], [1], [2], [3, 4, 5, 7], [6], [8]]

const locationName = (id: number | undefined, model: Model) => locationNames(id, model).filter(Boolean).join('-')

const placeOfLine = ({ goodsId, packId }: PickingLine, { goods }: Model) => placeOf(findById(goods, goodsId), packId)

export function describeLine(pickingOrder: PickingOrder, line: PickingLine, model: Model) {
  const { id, goodsId, packId, num, price, pickedNum, pickedBy } = line
  const goods = findById(model.goods, goodsId)
  const { isSpecification, unit, packs } = goods
  const { barcode, stock } = findById(packs, packId)
  const { locationId, extraLocationId } = placeOf(goods, packId)
  const stockNum = isSpecification ? stock[pickingOrder.warehouseId] : packs[0].stock[pickingOrder.warehouseId]
  const location = locationName(locationId, model)
  const { imageUrl, ...names } = describe(model, goodsId, packId)
  return {
    ...names,
    id,
    childId: id,
    goodsImageUrl: imageUrl,
    barcode,
    isSpecification,
    isLarge: isLarge(line, model.goods),
    minGoodsUnit: unit,
    barcodeList: isSpecification
      ? [{ goodsUnit: names.goodsUnit, unitFactor: 1, barcode }]
      : packs.map((pack) => ({ goodsUnit: pack.unit, unitFactor: pack.factor, barcode: pack.barcode })),
    stockNum,
    stockMaxNumStr: `${stockNum}${unit}`,
    locationName: location,
    locationCode: location,
    extraLocationName: locationName(extraLocationId, model),
    goodsNum: num,
    orderPrice: price,
    pickedNum,
    outOfStock: missingNum(line),
    isOutOfStock: missingNum(line) > 0,
    pickStatus: isRecorded(line) ? 2 : 1,
    reviewNum: packedOf(pickingOrder, line),
    localReviewPickStatus: packedOf(pickingOrder, line) ? 2 : 1,
    aidPickerName: pickedBy && pickedBy !== pickingOrder.pickerId ? findById(model.staff, pickedBy).name : '',
  }
}

/** The lines that a picker is responsible for, in the order of their locations. */
function linesFor(pickingOrder: PickingOrder, userId: unknown, model: Model) {
  const locationOf = (line: PickingLine) => placeOfLine(line, model).locationId ?? 0
  return pickingOrder.lines
    .filter((line) => scopeOf(userId) === 1 || isLarge(line, model.goods) === (scopeOf(userId) === 2))
    .sort((a, b) => locationOf(a) - locationOf(b))
}

const assign: Answer = ({ pickerId, sortId, sortingIdList = [sortId] }, model) => {
  if (!pickerId) throw new ErrorReply(400, '请选择拣货员')
  if (!sortingIdList[0]) throw new ErrorReply(400, '请选择分拣单')
  for (const id of sortingIdList) findById(model.pickingOrders, id).pickerId = Number(pickerId)
}

/** Returns the order, or throws if its picking hasn't begun or is finished. */
function openOrder(params: Params, model: Model) {
  const pickingOrder = pickingOrderOf(params, model)
  if (tabs[3].includes(pickingOrder.status)) throw new ErrorReply(400, '该分拣单已提交')
  if (pickingOrder.status === 1) throw new ErrorReply(400, '该分拣单尚未开始拣货')
  return pickingOrder
}

function changeStatus(params: Params, model: Model, status: number) {
  const pickingOrder = openOrder(params, model)
  pickingOrder.status = status
  return pickingOrder
}

const print: Answer = (params, model) => void pickingOrderOf(params, model)

export const picking: Answers = {
  getAllSortingInfoList(params, model) {
    const { sysUserId, sortingStatus = 0, dateDay, trainNumber, pageNum } = params
    const matches = pickingOrdersIn(params, model).filter(
      ({ time, trip }) => !dateDay || (time.startsWith(dateDay) && trainNumber === `第${trip}车`),
    )
    const inTab = (tab: number) => matches.filter(({ status }) => !tab || tabs[tab].includes(status))
    const running = inTab(2).find(({ pickerId }) => pickerId === Number(sysUserId))
    if (!pageNum && running) throw new ErrorReply(300, '您有正在拣货的分拣单', describePickingOrder(running, model))
    return {
      list: pageOf(inTab(Number(sortingStatus)), params).map((pickingOrder) => ({
        ...describePickingOrder(pickingOrder, model),
        ...(tabs[3].includes(pickingOrder.status) && { sortingStatus: 3 }),
        status: Number(!!pickingOrder.pickerId),
      })),
      sortPower: scopeOf(sysUserId),
      allNum: inTab(0).length,
      uncheckedNum: inTab(1).length,
      isPickNum: inTab(2).length,
      pickedNum: inTab(3).length,
      storageNum: inTab(4).length,
      partialNum: inTab(5).length,
    }
  },
  getNotSortOrderNumAlone: (_, model) => visiblePickingOrders(model).filter(({ status }) => status === 1).length,
  getTrainNumberInfoList(_, model) {
    const trips = new Map<string, number>()
    for (const { time, trip } of visiblePickingOrders(model).slice(-60).reverse()) {
      const day = time.slice(0, 10)
      trips.set(day, Math.max(trip, trips.get(day) ?? 0))
    }
    return [...trips].map(([dateDay, trainNum]) => ({ dateDay, trainNum }))
  },

  getAllPickerInfoList: ({ keyWord = '' }, { staff }) =>
    staff.filter(({ roleId, name }) => roleId === 13 && name.includes(keyWord)).map(({ id, name }) => ({ id, name })),
  updatePickerIdInfo: assign,
  getSortingAddPickerInfo: assign,
  updateAllSortPickerInfo(params, model, defaultReply) {
    const waiting = visiblePickingOrders(model).filter(({ status, pickerId }) => status === 1 && !pickerId)
    return assign({ ...params, sortingIdList: waiting.map(({ id }) => id) }, model, defaultReply)
  },
  setSortingMainInfoFirst(params, model) {
    pickingOrderOf(params, model).isFirst = true
  },
  againPrintSortCode: print,
  printSortCode: print,

  getSortingDetailInfo(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    return {
      ...describePickingOrder(pickingOrder, model),
      sortStatus: pickingOrder.pickedTime ? 3 : 1,
      goodsInfoList: pickingOrder.lines.map((line) => describeLine(pickingOrder, line, model)),
    }
  },
  /** Starts or resumes picking. Refused if the order belongs to another picker. */
  getSortOrderStatusInfo({ interceptSysUserId, ...params }, model) {
    const pickingOrder = pickingOrderOf(params, model)
    const user = Number(interceptSysUserId)
    if (tabs[3].includes(pickingOrder.status)) throw new ErrorReply(400, '该分拣单已拣完')
    if (pickingOrder.pickerId && pickingOrder.pickerId !== user) throw new ErrorReply(100, '该分拣单正在拣货中')
    return Object.assign(pickingOrder, { status: 2, pickerId: user }).status
  },
  getOpenSortingStatusInfo: (params, model) => openOrder(params, model).status,
  getOpenSortGoodsInfoList(params, model) {
    const { keyWord = '', sortingStatus = 0, locationId, wholeType = '', sysId } = params
    const pickingOrder = pickingOrderOf(params, model)
    const lines = linesFor(pickingOrder, sysId, model)
    const linesByTab = [
      lines,
      lines.filter((line) => !isRecorded(line)),
      lines.filter(isRecorded),
      lines.filter((line) => missingNum(line) > 0),
    ]
    const matches = linesByTab[sortingStatus].filter((line) => {
      const { goodsName, goodsCode, barcode } = findById(model.goods, line.goodsId)
      const isInScope =
        !wholeType || wholeType.includes('1') || wholeType.includes(isLarge(line, model.goods) ? '2' : '3')
      const isAtLocation = !locationId || placeOfLine(line, model).locationId === Number(locationId)
      return isInScope && isAtLocation && `${goodsName} ${goodsCode} ${barcode}`.includes(keyWord)
    })
    return {
      list: matches.map((line) => describeLine(pickingOrder, line, model)),
      goodsCount: linesByTab[0].length,
      uncheckedNum: linesByTab[1].length,
      pickedNum: linesByTab[2].length,
      outOfStockNum: linesByTab[3].length,
      isCancelSorting: true,
      sortPower: scopeOf(sysId),
    }
  },
  getAreaLocationGoodsNumInfoList(params, model) {
    const lines = linesFor(pickingOrderOf(params, model), params.interceptSysUserId, model)
    const locationIds = new Set(lines.map((line) => placeOfLine(line, model).locationId))
    return [...locationIds].filter(Boolean).map((locationId) => {
      const locationLines = lines.filter((line) => placeOfLine(line, model).locationId === locationId)
      const areaName = locationName(locationId, model)
      return {
        areaName,
        locationCode: areaName,
        locationId,
        typeCount: countKinds(locationLines),
        isAllSort: locationLines.every(isRecorded),
      }
    })
  },
  scanSortingGoodsInfo(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    const lines = pickingOrder.lines.map((line) => describeLine(pickingOrder, line, model))
    return lines.filter(({ barcodeList }) => barcodeList.some(({ barcode }) => barcode === params.barcode))
  },
  /** `sortType` 1: nothing in stock. Otherwise the picker has entered `pickNum`. */
  updateSortingGoodsInfo({ sortType, sortId, pickNum = 0, sysId }, model) {
    const pickingOrder = model.pickingOrders.find(({ lines }) => lines.some(({ id }) => id === Number(sortId)))!
    openOrder({ sortId: String(pickingOrder.id) }, model)
    const line = findById(pickingOrder.lines, sortId)
    if (pickNum > line.num) throw new ErrorReply(400, '拣货数量不能超过商品数量')
    Object.assign(line, { pickedNum: Number(sortType) === 1 ? 0 : Number(pickNum), pickedBy: Number(sysId) })
    return `${line.pickedNum}${documentNames(findById(model.goods, line.goodsId), line.packId).goodsUnit}`
  },

  /** Lines without an entry count as missing. If the picker handles only a part, the order waits for the rest. */
  getSubmitSortingInfo(params, model) {
    const { isPicker, sysId } = params
    const pickingOrder = pickingOrderOf(params, model)
    if (isPicker === 'true') {
      changeStatus(params, model, 3)
      const missing = linesFor(pickingOrder, sysId, model).filter((line) => !isRecorded(line))
      for (const line of missing) Object.assign(line, { pickedNum: 0, pickedBy: Number(sysId) })
      if (!pickingOrder.lines.every(isRecorded)) pickingOrder.status = 8
      else pickingOrder.pickedTime = formatTime()
    }
    const lines = pickingOrder.lines.filter(isRecorded)
    return {
      sheetNo: pickingOrder.sheetNo,
      pickedNum: total(lines.map(({ pickedNum }) => pickedNum!)),
      outOfStock: total(lines.map(missingNum)),
    }
  },
  updateSortTemporaryStorageStatusInfo: (params, model) => void changeStatus(params, model, 6),
  cancelSortingPicking(params, model) {
    const pickingOrder = changeStatus(params, model, 1)
    pickingOrder.pickerId = undefined
    for (const line of pickingOrder.lines) Object.assign(line, { pickedNum: undefined, pickedBy: undefined })
  },
}
