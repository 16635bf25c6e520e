/** Orders in the warehouse: who picks them, and what he has found of each line. */
import { amountOf, dueOf, paidOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { isLarge, isRecorded, packedOf, type SortLine, type SortOrder, scopeOf, shortOf } from '../model/sorting.ts'
import { stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { describe } from './settlement.ts'

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!

/** What is still in the warehouse, and what has left it packed: others left without being picked, or were cancelled. */
const known = ({ sortOrders, orders }: Model) =>
  sortOrders.filter(({ status, orderId }) => status === 5 || find(orders, orderId).status === 2)

export function sortOrderOf({ sheetNo, sortSheetNo = sheetNo, sortId }: Params, model: Model) {
  const found = model.sortOrders.find((one) => one.sheetNo === sortSheetNo || String(one.id) === sortId)
  if (!found) throw new Refuse(400, '分拣单不存在')
  return found
}

export const total = (numbers: number[]) => cents(numbers.reduce((sum, number) => sum + number, 0))
export const kindsIn = (lines: SortLine[]) => new Set(lines.map(({ goodsId }) => goodsId)).size

/** The newest first, of a time; the search looks at the number and at the customer. */
export const sortOrdersIn = (params: Params, model: Model) =>
  known(model)
    .filter(({ sheetNo, time, customerId }) => {
      const { startTime = '', endTime = '9', keyWord = '' } = params
      const { businessName, custNo } = find(model.customers, customerId)
      return time >= startTime && time <= endTime && `${sheetNo} ${businessName} ${custNo}`.includes(keyWord)
    })
    .reverse()

/** A sort order as lists and details show it. */
export function describeSortOrder(one: SortOrder, { customers, staff, orders }: Model) {
  const { businessName, mobile } = find(customers, one.customerId)
  const order = find(orders, one.orderId)
  const { status, lines, pickerId, reviewerId } = one
  return {
    id: one.id,
    sheetNo: one.sheetNo,
    userId: one.customerId,
    userName: businessName,
    mobile,
    warehouseId: one.warehouseId,
    gmtCreate: one.time,
    gmtModified: one.pickedTime ?? one.time,
    totalAmount: amountOf({ lines }),
    payStatus: dueOf(order) <= 0 ? 2 : paidOf(order) > 0 ? 3 : 1,
    goodsCount: kindsIn(lines),
    goodsTotalNum: total(lines.map(({ num }) => num)),
    remark: order.remark,
    pickerId,
    pickName: pickerId && find(staff, pickerId).name,
    sortingStatus: status === 8 ? 6 : status,
    localSortingStatus: { 1: 1, 2: 2, 6: 5, 8: 3 }[status] ?? 4,
    isFirst: one.isFirst,
    isSupper: true,
    reviewName: reviewerId && find(staff, reviewerId).name,
    isReviewed: status === 5,
  }
}

/** The tabs of the task list: all, not begun, being picked, picked, put aside, picked in part. */
const tabs = [[], [1], [2], [3, 4, 5, 7], [6], [8]]

function locationOf(id: number, { storageAreas }: Model) {
  const area = storageAreas.find(({ locations }) => locations.some((one) => one.id === id))
  return area ? `${area.reservoirAreaName}-${find(area.locations, id).locationName}` : ''
}

/** A line as the picker finds it in the warehouse. */
export function describeLine(one: SortOrder, line: SortLine, model: Model) {
  const { id, goodsId, packId, num, price, pickedNum, pickedBy } = line
  const goods = find(model.goods, goodsId)
  const { isSpecification, unit, packs } = goods
  const { barcode, stock, extraLocationId } = packs.find((pack) => pack.id === packId)!
  const left = isSpecification ? stock[one.warehouseId] : packs[0].stock[one.warehouseId]
  const place = locationOf(line.locationId, model)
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
    stockNum: left,
    stockMaxNumStr: `${left}${unit}`,
    locationName: place,
    locationCode: place,
    extraLocationName: extraLocationId && locationOf(extraLocationId, model),
    goodsNum: num,
    orderPrice: price,
    pickedNum,
    outOfStock: shortOf(line),
    isOutOfStock: shortOf(line) > 0,
    pickStatus: isRecorded(line) ? 2 : 1,
    reviewNum: packedOf(one, line),
    localReviewPickStatus: packedOf(one, line) ? 2 : 1,
    aidPickerName: pickedBy && pickedBy !== one.pickerId ? find(model.staff, pickedBy).name : '',
  }
}

/** The lines that a picker may fetch, as they lie along his way. */
const linesFor = (one: SortOrder, userId: unknown, { goods }: Model) =>
  one.lines
    .filter((line) => scopeOf(userId) === 1 || isLarge(line, goods) === (scopeOf(userId) === 2))
    .sort((a, b) => a.locationId - b.locationId)

const assign: Answer = ({ pickerId, sortId, sortingIdList = [sortId] }, model) => {
  if (!pickerId) throw new Refuse(400, '请选择拣货员')
  if (!sortingIdList[0]) throw new Refuse(400, '请选择分拣单')
  for (const id of sortingIdList) find(model.sortOrders, id).pickerId = Number(pickerId)
}

/** Lines can be picked as long as somebody is at it. */
function openOrder(params: Params, model: Model) {
  const one = sortOrderOf(params, model)
  if (tabs[3].includes(one.status)) throw new Refuse(400, '该分拣单已提交')
  if (one.status === 1) throw new Refuse(400, '该分拣单尚未开始拣货')
  return one
}

function end(params: Params, model: Model, status: number) {
  const one = openOrder(params, model)
  one.status = status
  return one
}

const print: Answer = (params, model) => void sortOrderOf(params, model)

export const picking: Answers = {
  getAllSortingInfoList(params, model) {
    const { sysUserId, sortingStatus = 0, dateDay, trainNumber, pageNum } = params
    const found = sortOrdersIn(params, model).filter(
      ({ time, trip }) => !dateDay || (time.startsWith(dateDay) && trainNumber === `第${trip}车`),
    )
    const at = (tab: number) => found.filter(({ status }) => !tab || tabs[tab].includes(status))
    const running = at(2).find(({ pickerId }) => pickerId === Number(sysUserId))
    if (!pageNum && running) throw new Refuse(300, '您有正在拣货的分拣单', describeSortOrder(running, model))
    return {
      list: pageOf(at(Number(sortingStatus)), params).map((one) => ({
        ...describeSortOrder(one, model),
        status: Number(!!one.pickerId),
      })),
      sortPower: scopeOf(sysUserId),
      allNum: at(0).length,
      uncheckedNum: at(1).length,
      isPickNum: at(2).length,
      pickedNum: at(3).length,
      storageNum: at(4).length,
      partialNum: at(5).length,
    }
  },
  getNotSortOrderNumAlone: (_, model) => known(model).filter(({ status }) => status === 1).length,
  getTrainNumberInfoList(_, model) {
    const trips = new Map<string, number>()
    for (const { time, trip } of known(model).slice(-60).reverse()) {
      const day = time.slice(0, 10)
      trips.set(day, Math.max(trip, trips.get(day) ?? 0))
    }
    return [...trips].map(([dateDay, trainNum]) => ({ dateDay, trainNum }))
  },

  getAllPickerInfoList: ({ keyWord = '' }, { staff }) =>
    staff.filter(({ roleId, name }) => roleId === 13 && name.includes(keyWord)).map(({ id, name }) => ({ id, name })),
  updatePickerIdInfo: assign,
  getSortingAddPickerInfo: assign,
  updateAllSortPickerInfo(params, model, usual) {
    const waiting = known(model).filter(({ status, pickerId }) => status === 1 && !pickerId)
    return assign({ ...params, sortingIdList: waiting.map(({ id }) => id) }, model, usual)
  },
  setSortingMainInfoFirst(params, model) {
    sortOrderOf(params, model).isFirst = true
  },
  againPrintSortCode: print,
  printSortCode: print,

  getSortingDetailInfo(params, model) {
    const one = sortOrderOf(params, model)
    return {
      ...describeSortOrder(one, model),
      sortStatus: one.pickedTime ? 3 : 1,
      goodsInfoList: one.lines.map((line) => describeLine(one, line, model)),
    }
  },
  /** Somebody begins to pick an order, or goes on: it must not be anybody else's. */
  getSortOrderStatusInfo({ interceptSysUserId, ...params }, model) {
    const one = sortOrderOf(params, model)
    const user = Number(interceptSysUserId)
    if (tabs[3].includes(one.status)) throw new Refuse(400, '该分拣单已拣完')
    if (one.pickerId && one.pickerId !== user) throw new Refuse(100, '该分拣单正在拣货中')
    return Object.assign(one, { status: 2, pickerId: user }).status
  },
  getOpenSortingStatusInfo: (params, model) => openOrder(params, model).status,
  getOpenSortGoodsInfoList(params, model) {
    const { keyWord = '', sortingStatus = 0, locationId, wholeType = '', sysId } = params
    const one = sortOrderOf(params, model)
    const lines = linesFor(one, sysId, model)
    const at = [
      lines,
      lines.filter((line) => !isRecorded(line)),
      lines.filter(isRecorded),
      lines.filter((line) => shortOf(line) > 0),
    ]
    const found = at[sortingStatus].filter((line) => {
      const { goodsName, goodsCode, barcode } = find(model.goods, line.goodsId)
      const isWanted =
        !wholeType || wholeType.includes('1') || wholeType.includes(isLarge(line, model.goods) ? '2' : '3')
      const isThere = !locationId || line.locationId === Number(locationId)
      return isWanted && isThere && `${goodsName} ${goodsCode} ${barcode}`.includes(keyWord)
    })
    return {
      list: found.map((line) => describeLine(one, line, model)),
      goodsCount: at[0].length,
      uncheckedNum: at[1].length,
      pickedNum: at[2].length,
      outOfStockNum: at[3].length,
      isCancelSorting: true,
      sortPower: scopeOf(sysId),
    }
  },
  getAreaLocationGoodsNumInfoList(params, model) {
    const lines = linesFor(sortOrderOf(params, model), params.interceptSysUserId, model)
    return [...new Set(lines.map(({ locationId }) => locationId))].map((locationId) => {
      const there = lines.filter((line) => line.locationId === locationId)
      const areaName = locationOf(locationId, model)
      return {
        areaName,
        locationCode: areaName,
        locationId,
        typeCount: kindsIn(there),
        isAllSort: there.every(isRecorded),
      }
    })
  },
  scanSortingGoodsInfo(params, model) {
    const one = sortOrderOf(params, model)
    const found = one.lines.map((line) => describeLine(one, line, model))
    return found.filter(({ barcodeList }) => barcodeList.some(({ barcode }) => barcode === params.barcode))
  },
  /** By `sortType` 1 there is none; by 3 and 4 the picker says how much he has. */
  updateSortingGoodsInfo({ sortType, sortId, pickNum = 0, sysId }, model) {
    const one = model.sortOrders.find(({ lines }) => lines.some(({ id }) => id === Number(sortId)))!
    openOrder({ sortId: String(one.id) }, model)
    const line = find(one.lines, sortId)
    if (pickNum > line.num) throw new Refuse(400, '拣货数量不能超过商品数量')
    Object.assign(line, { pickedNum: Number(sortType) === 1 ? 0 : Number(pickNum), pickedBy: Number(sysId) })
    return `${line.pickedNum}${describe(model, line.goodsId, line.packId).goodsUnit}`
  },

  /** What nobody has found is missing. An order of which a picker fetches only a part waits for the other one. */
  getSubmitSortingInfo(params, model) {
    const { isPicker, sysId } = params
    const one = sortOrderOf(params, model)
    if (isPicker === 'true') {
      end(params, model, 3)
      const missing = linesFor(one, sysId, model).filter((line) => !isRecorded(line))
      for (const line of missing) Object.assign(line, { pickedNum: 0, pickedBy: Number(sysId) })
      if (!one.lines.every(isRecorded)) one.status = 8
      else one.pickedTime = stamp()
    }
    const lines = one.lines.filter(isRecorded)
    return {
      sheetNo: one.sheetNo,
      pickedNum: total(lines.map(({ pickedNum }) => pickedNum!)),
      outOfStock: total(lines.map(shortOf)),
    }
  },
  updateSortTemporaryStorageStatusInfo: (params, model) => void end(params, model, 6),
  cancelSortingPicking(params, model) {
    const one = end(params, model, 1)
    one.pickerId = undefined
    for (const line of one.lines) Object.assign(line, { pickedNum: undefined, pickedBy: undefined })
  },
}
