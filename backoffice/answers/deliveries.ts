/** How goods reach the customers: tasks are handed to drivers, loaded, driven and signed for. */
import type { SortLine, SortOrder } from '../model/sorting.ts'
import { stamp } from '../model/time.ts'
import { stageOf, type Waybill, waybillFor } from '../model/waybills.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny } from './orders.ts'
import { describe } from './settlement.ts'

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!
export const within = (time: string, { startTime = '', endTime = '9' }: Params) => time >= startTime && time <= endTime

/** What is packed, has left the warehouse and has no driver yet, the newest first. */
function tasks({ sortOrders, orders, waybills }: Model) {
  const taken = new Set(waybills.map(({ sortId }) => sortId))
  return sortOrders
    .filter(({ id, status, orderId }) => status === 5 && !taken.has(id) && find(orders, orderId).status === 4)
    .reverse()
}

/** Those of a driver; managers see all. */
function waybillsOf({ sysUserId }: Params, { waybills, drivers }: Model) {
  const isDriver = drivers.some((driver) => driver.sysUserId === Number(sysUserId))
  return waybills.filter(({ driverId }) => !isDriver || driverId === Number(sysUserId)).reverse()
}

const customerOf = ({ sortId }: Waybill, { sortOrders, customers }: Model) =>
  find(customers, find(sortOrders, sortId).customerId)

/** What task and waybill tell of a sort order. */
function describePacked({ sheetNo, orderId, warehouseId, lines, containers }: SortOrder, model: Model) {
  const { address, remark } = find(model.orders, orderId)
  const packed = containers.map(({ goods, ...container }) => ({
    ...container,
    lines: goods.map(({ lineId, num }) => ({ ...find(lines, lineId), num })),
  }))
  const count = (list: SortLine[]) => ({
    goodsTypeNum: new Set(list.map(({ goodsId }) => goodsId)).size,
    allGoodsNum: list.reduce((sum, { num }) => sum + num, 0),
  })
  return {
    sortSheetNo: sheetNo,
    deliveryAddr: `杭州市萧山区${find(model.warehouses, warehouseId).name}`,
    userAddr: address.addr.replace(/ /g, '') + address.detailAddr,
    userPhone: address.phone,
    orderRemark: remark,
    ...count(packed.flatMap((container) => container.lines)),
    allContainerNum: packed.length,
    containerInfo: `周转箱${packed.length}个`,
    containerMapList: packed.map(({ id, containerNo, lines }) => ({
      id,
      containerNo,
      ...count(lines),
      containerChild: lines.map(({ goodsId, packId, num }) => {
        const { goodsName, barcode: goodsBarcode, goodsUnit } = describe(model, goodsId, packId)
        return { goodsName, goodsBarcode, goodsNum: num, goodsUnit }
      }),
    })),
  }
}

const task = (packed: SortOrder, model: Model) => ({
  ...describePacked(packed, model),
  id: packed.id,
  userName: find(model.customers, packed.customerId).businessName,
  reviewTime: packed.reviewTime,
})

function row(waybill: Waybill, model: Model) {
  const { id: userId, businessName, positioningLongitudeAndLatitude } = customerOf(waybill, model)
  const { id, sheetNo, time, driverId, carId, isLoaded, sortId } = waybill
  return {
    ...describePacked(find(model.sortOrders, sortId), model),
    id,
    sheetNo,
    waybillStatus: stageOf(waybill),
    isEntrucking: Number(isLoaded),
    receivingName: businessName,
    userId,
    userPositioningLongitudeAndLatitude: positioningLongitudeAndLatitude,
    deliveryTime: time,
    name: model.drivers.find(({ sysUserId }) => sysUserId === driverId)!.name,
    sysUserId: driverId,
    carNumber: find(model.cars, carId).carNumber,
  }
}

const stale = () => new Refuse(400, '单据状态已变更，请刷新后重试')

function handOver(ids: unknown[], driverId: unknown, carId: unknown, model: Model) {
  const chosen = tasks(model).filter(({ id }) => ids.map(Number).includes(id))
  if (!chosen.length) throw stale()
  for (const { id } of chosen) {
    const next = model.waybills.at(-1)!.id + 1
    model.waybills.push(waybillFor(id, next, Number(driverId), Number(carId)))
  }
}

/** A waybill that is as far as the change expects. */
function waybillAt(stage: number, { id }: Params, { waybills }: Model) {
  const found = find(waybills, id)
  if (!found || stageOf(found) !== stage) throw stale()
  return found
}

/** The sales order and its documents take the step with the goods: to be shipped, under way, received. */
function ship({ sortId }: Waybill, status: 4 | 5 | 7, { sortOrders, orders, outbounds }: Model) {
  const order = find(orders, find(sortOrders, sortId).orderId)
  order.status = status
  for (const outbound of outbounds) {
    if (outbound.orderId === order.id && outbound.status !== 3)
      outbound.status = ({ 4: 2, 5: 5, 7: 6 } as const)[status]
  }
}

/** Whether a driver has something to deliver in this time. */
const delivers = (params: Params, model: Model) =>
  model.waybills.some(
    (waybill) =>
      waybill.driverId === Number(params.sysUserId) && stageOf(waybill) === 2 && within(waybill.departed!, params),
  )

export const deliveries: Answers = {
  getDeliveryTaskListTotalCount: (_, model) => tasks(model).length,
  getDeliveryTaskList(params, model) {
    const { keyWord = '', routeId } = params
    const found = tasks(model).filter((one) => {
      const { businessName, routeId: route } = find(model.customers, one.customerId)
      const isSearched = `${businessName} ${one.sheetNo}`.includes(keyWord)
      return isSearched && within(one.reviewTime!, params) && isAny(route, routeId)
    })
    return { deliveryTaskInfoAloneResDTOS: pageOf(found, params).map((one) => task(one, model)) }
  },
  getDeliveryTaskDetail({ id }, model) {
    const found = find(model.sortOrders, id)
    if (!found) throw new Refuse(400, '配送任务不存在')
    return task(found, model)
  },
  distributeWaybillOrder: ({ id, selectSysUserId, carId }, model) => handOver([id], selectSysUserId, carId, model),
  batchDistributeWaybillOrder({ ids = [], isAll, selectSysUserId, carId }, model) {
    const chosen = isAll === 'true' ? tasks(model).map(({ id }) => id) : ids
    handOver(chosen, selectSysUserId, carId, model)
  },
  receiveDeliveryTask: ({ id, sysUserId, carId }, model) => handOver([id], sysUserId, carId, model),
  batchReceiveDeliveryTask: ({ sortIdList = [], sysUserId, carId }, model) =>
    handOver(sortIdList, sysUserId, carId, model),

  getWaybillInfoAloneListStatusNum: (params, model) =>
    waybillsOf(params, model).filter((one) => stageOf(one) < 3).length,
  getWaybillInfoAloneList(params, model) {
    const { keyWord = '', waybillStatus, dateDay = '', trainNumber } = params
    const found = waybillsOf(params, model).filter((one) => {
      const { sheetNo, time, departed = '', trainNumber: trip } = one
      const isSearched = `${customerOf(one, model).businessName} ${sheetNo}`.includes(keyWord)
      return isSearched && within(time, params) && departed.startsWith(dateDay) && isAny(`第${trip}车`, trainNumber)
    })
    const at = (stage: number) => found.filter((one) => stageOf(one) === stage)
    return {
      waybillInfoAloneList: pageOf(at(Number(waybillStatus)), params).map((one) => row(one, model)),
      notDeliveredNum: at(1).length,
      deliveredNum: at(2).length,
      signeForNum: at(3).length,
    }
  },
  getWaybillInfoAloneDetail({ id }, model) {
    const found = find(model.waybills, id)
    if (!found) throw new Refuse(400, '运单不存在')
    return row(found, model)
  },

  entruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).isLoaded = true
  },
  cancelEntruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).isLoaded = false
  },
  batchEntruckingWaybillInfoAlone(params, model) {
    for (const one of waybillsOf(params, model)) if (stageOf(one) === 1) one.isLoaded = true
  },
  updateNotEntruckingWaybillInfoAloneDriver(params, model) {
    const waybill = waybillAt(1, params, model)
    const driver = model.drivers.find(({ sysUserId }) => sysUserId === Number(params.selectSysUserId))
    if (waybill.isLoaded || !driver) throw stale()
    Object.assign(waybill, { driverId: driver.sysUserId, carId: driver.carIdList[0] })
  },
  /** What is loaded leaves; the rest waits for the next trip. */
  batchDeliveryWaybillInfoAlone(params, model) {
    const own = waybillsOf(params, model)
    const waiting = own.filter((one) => stageOf(one) === 1)
    const loaded = waiting.filter(({ isLoaded }) => isLoaded)
    if (!loaded.length) throw new Refuse(400, '请先装车')
    const left = waiting.length - loaded.length
    if (left && params.isReconfirm !== '1') throw new Refuse(300, `还有${left}个运单未装车，是否先发车？`)
    const departed = stamp()
    const trips = own.filter((one) => one.departed?.startsWith(departed.slice(0, 10)))
    const trainNumber = 1 + Math.max(0, ...trips.map((one) => one.trainNumber!))
    for (const one of loaded) {
      Object.assign(one, { departed, trainNumber })
      ship(one, 5, model)
    }
  },
  batchCancelWaybillOrderInfoList({ waybillIdList }, model) {
    for (const id of waybillIdList) {
      const found = waybillAt(2, { id }, model)
      ship(found, 4, model)
      model.waybills = model.waybills.filter((one) => one !== found)
    }
  },
  signForWaybillInfoAlone(params, model) {
    const { signForImgUrl: signature, imgUrlList: photos = [], operType } = params
    const found = waybillAt(2, params, model)
    if (operType === '1' && !signature) throw new Refuse(400, '请客户签名')
    if (operType === '2' && !photos.length) throw new Refuse(400, '请上传签收图片')
    Object.assign(found, { signed: stamp(), signature, photos })
    ship(found, 7, model)
  },

  checkWaybillInfoAloneDelivery: delivers,
  /** The customers on the driver's routes. */
  getRoutePlanningReceptionUserInfo({ sysUserId }, { drivers, customers }) {
    const routes = drivers.find((driver) => driver.sysUserId === Number(sysUserId))?.routeIdList ?? []
    return customers.filter(({ routeId }) => routes.includes(routeId)).slice(0, 30)
  },
  /** Status 300: everything is delivered. */
  addRouteTrackRecord(params, model) {
    if (!delivers(params, model)) throw new Refuse(300, '今日配送已完成')
    model.reports.push({
      time: stamp(),
      driverId: Number(params.sysUserId),
      customerId: Number(params.userId),
      position: params.positioningLongitudeAndLatitude,
      address: params.positioningAddress,
    })
  },
}
