/** Deliveries: packed orders are assigned to drivers, loaded, sent out and signed for. */
import { countKinds, countPieces } from '../model/orders.ts'
import type { PickingLine, PickingOrder } from '../model/pickingOrders.ts'
import { formatTime } from '../model/time.ts'
import { stageOf, type Waybill, waybillFor } from '../model/waybills.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, matchesId, type Params, pageOf } from '../reply.ts'
import { updateOrderStatus } from './dispatch.ts'
import { describeInDocument } from './settlement.ts'

export const isWithin = (time: string, { startTime = '', endTime = '9' }: Params) =>
  time >= startTime && time <= endTime

/** Packed orders without a driver, newest first. */
function openTasks({ pickingOrders, orders, waybills }: Model) {
  const assigned = new Set(waybills.map(({ sortId }) => sortId))
  return pickingOrders
    .filter(({ id, status, orderId }) => status === 5 && !assigned.has(id) && findById(orders, orderId).status === 4)
    .reverse()
}

/** Drivers see their own waybills, other users see all. */
function waybillsOf({ sysUserId }: Params, { waybills, drivers }: Model) {
  const isDriver = drivers.some((driver) => driver.sysUserId === Number(sysUserId))
  return waybills.filter(({ driverId }) => !isDriver || driverId === Number(sysUserId)).reverse()
}

const customerOf = ({ sortId }: Waybill, { pickingOrders, customers }: Model) =>
  findById(customers, findById(pickingOrders, sortId).customerId)

/** Fields that tasks and waybills share. */
function describePacked({ sheetNo, orderId, warehouseId, lines, containers }: PickingOrder, model: Model) {
  const { address, remark } = findById(model.orders, orderId)
  const packed = containers.map(({ goods, ...container }) => ({
    ...container,
    lines: goods.map(({ lineId, num }) => ({ ...findById(lines, lineId), num })),
  }))
  const count = (list: PickingLine[]) => ({
    goodsTypeNum: countKinds(list),
    allGoodsNum: countPieces(list),
  })
  return {
    sortSheetNo: sheetNo,
    deliveryAddr: `杭州市${findById(model.warehouses, warehouseId).name}`,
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
        const { goodsName, barcode: goodsBarcode, goodsUnit } = describeInDocument(model, goodsId, packId)
        return { goodsName, goodsBarcode, goodsNum: num, goodsUnit }
      }),
    })),
  }
}

const describeTask = (packed: PickingOrder, model: Model) => ({
  ...describePacked(packed, model),
  id: packed.id,
  userName: findById(model.customers, packed.customerId).businessName,
  reviewTime: packed.reviewTime,
})

function describeWaybill(waybill: Waybill, model: Model) {
  const { id: userId, businessName, positioningLongitudeAndLatitude } = customerOf(waybill, model)
  const { id, sheetNo, time, driverId, carId, isLoaded, sortId } = waybill
  return {
    ...describePacked(findById(model.pickingOrders, sortId), model),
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
    carNumber: findById(model.cars, carId).carNumber,
  }
}

const staleError = () => new ErrorReply(400, '单据状态已变更，请刷新后重试')

function assignDriver(ids: unknown[], driverId: unknown, carId: unknown, model: Model) {
  const selected = openTasks(model).filter(({ id }) => ids.map(Number).includes(id))
  if (!selected.length) throw staleError()
  for (const { id } of selected) {
    const next = model.waybills.at(-1)!.id + 1
    model.waybills.push(waybillFor(id, next, Number(driverId), Number(carId)))
  }
}

/** Returns the waybill, or throws if it is no longer at this stage. */
function waybillAt(stage: number, { id }: Params, { waybills }: Model) {
  const waybill = findById(waybills, id)
  if (!waybill || stageOf(waybill) !== stage) throw staleError()
  return waybill
}

/** `status` of the outbound orders: 2 to be shipped, 5 shipped, 6 received. */
function updateOutbounds({ sortId }: Waybill, status: 2 | 5 | 6, model: Model) {
  const { orderId } = findById(model.pickingOrders, sortId)
  for (const outbound of model.outbounds)
    if (outbound.orderId === orderId && outbound.status !== 3) outbound.status = status
  updateOrderStatus(orderId, model)
}

/** Whether the driver left in this period with goods that aren't signed for yet. */
const isDelivering = (params: Params, model: Model) =>
  model.waybills.some(
    (waybill) =>
      waybill.driverId === Number(params.sysUserId) && stageOf(waybill) === 2 && isWithin(waybill.departed!, params),
  )

export const deliveries: Answers = {
  getDeliveryTaskListTotalCount: (_, model) => openTasks(model).length,
  getDeliveryTaskList(params, model) {
    const { keyWord = '', routeId } = params
    const matches = openTasks(model).filter((pickingOrder) => {
      const { businessName, routeId: route } = findById(model.customers, pickingOrder.customerId)
      const matchesSearch = `${businessName} ${pickingOrder.sheetNo}`.includes(keyWord)
      return matchesSearch && isWithin(pickingOrder.reviewTime!, params) && matchesId(route, routeId)
    })
    return {
      deliveryTaskInfoAloneResDTOS: pageOf(matches, params).map((pickingOrder) => describeTask(pickingOrder, model)),
    }
  },
  getDeliveryTaskDetail({ id }, model) {
    const pickingOrder = findById(model.pickingOrders, id)
    if (!pickingOrder) throw new ErrorReply(400, '配送任务不存在')
    return describeTask(pickingOrder, model)
  },
  distributeWaybillOrder: ({ id, selectSysUserId, carId }, model) => assignDriver([id], selectSysUserId, carId, model),
  batchDistributeWaybillOrder({ ids = [], isAll, selectSysUserId, carId }, model) {
    const selected = isAll === 'true' ? openTasks(model).map(({ id }) => id) : ids
    assignDriver(selected, selectSysUserId, carId, model)
  },
  receiveDeliveryTask: ({ id, sysUserId, carId }, model) => assignDriver([id], sysUserId, carId, model),
  batchReceiveDeliveryTask: ({ sortIdList = [], sysUserId, carId }, model) =>
    assignDriver(sortIdList, sysUserId, carId, model),

  getWaybillInfoAloneListStatusNum: (params, model) =>
    waybillsOf(params, model).filter((waybill) => stageOf(waybill) < 3).length,
  getWaybillInfoAloneList(params, model) {
    const { keyWord = '', waybillStatus, dateDay = '', trainNumber } = params
    const matches = waybillsOf(params, model).filter((waybill) => {
      const { sheetNo, time, departed = '', trainNumber: trip } = waybill
      const matchesSearch = `${customerOf(waybill, model).businessName} ${sheetNo}`.includes(keyWord)
      return (
        matchesSearch && isWithin(time, params) && departed.startsWith(dateDay) && matchesId(`第${trip}车`, trainNumber)
      )
    })
    const atStage = (stage: number) => matches.filter((waybill) => stageOf(waybill) === stage)
    return {
      waybillInfoAloneList: pageOf(atStage(Number(waybillStatus)), params).map((waybill) =>
        describeWaybill(waybill, model),
      ),
      notDeliveredNum: atStage(1).length,
      deliveredNum: atStage(2).length,
      signeForNum: atStage(3).length,
    }
  },
  getWaybillInfoAloneDetail({ id }, model) {
    const waybill = findById(model.waybills, id)
    if (!waybill) throw new ErrorReply(400, '运单不存在')
    return describeWaybill(waybill, model)
  },

  entruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).isLoaded = true
  },
  cancelEntruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).isLoaded = false
  },
  batchEntruckingWaybillInfoAlone(params, model) {
    for (const waybill of waybillsOf(params, model)) if (stageOf(waybill) === 1) waybill.isLoaded = true
  },
  updateNotEntruckingWaybillInfoAloneDriver(params, model) {
    const waybill = waybillAt(1, params, model)
    const driver = model.drivers.find(({ sysUserId }) => sysUserId === Number(params.selectSysUserId))
    if (waybill.isLoaded || !driver) throw staleError()
    Object.assign(waybill, { driverId: driver.sysUserId, carId: driver.carIdList[0] })
  },
  /** Only loaded waybills depart. If others remain, the user has to confirm (status 300). */
  batchDeliveryWaybillInfoAlone(params, model) {
    const ownWaybills = waybillsOf(params, model)
    const waiting = ownWaybills.filter((waybill) => stageOf(waybill) === 1)
    const loaded = waiting.filter(({ isLoaded }) => isLoaded)
    if (!loaded.length) throw new ErrorReply(400, '请先装车')
    const remaining = waiting.length - loaded.length
    if (remaining && params.isReconfirm !== '1') throw new ErrorReply(300, `还有${remaining}个运单未装车，是否先发车？`)
    const departed = formatTime()
    const trips = ownWaybills.filter((waybill) => waybill.departed?.startsWith(departed.slice(0, 10)))
    const trainNumber = 1 + Math.max(0, ...trips.map((waybill) => waybill.trainNumber!))
    for (const waybill of loaded) {
      Object.assign(waybill, { departed, trainNumber })
      updateOutbounds(waybill, 5, model)
    }
  },
  batchCancelWaybillOrderInfoList({ waybillIdList }, model) {
    for (const id of waybillIdList) {
      const waybill = waybillAt(2, { id }, model)
      updateOutbounds(waybill, 2, model)
      model.waybills = model.waybills.filter((other) => other !== waybill)
    }
  },
  signForWaybillInfoAlone(params, model) {
    const { signForImgUrl: signature, imgUrlList: photos = [], operType } = params
    const waybill = waybillAt(2, params, model)
    if (operType === '1' && !signature) throw new ErrorReply(400, '请客户签名')
    if (operType === '2' && !photos.length) throw new ErrorReply(400, '请上传签收图片')
    Object.assign(waybill, { signed: formatTime(), signature, photos })
    updateOutbounds(waybill, 6, model)
  },

  checkWaybillInfoAloneDelivery: isDelivering,
  /** The customers on the driver's routes. */
  getRoutePlanningReceptionUserInfo({ sysUserId }, { drivers, customers }) {
    const routes = drivers.find((driver) => driver.sysUserId === Number(sysUserId))?.routeIdList ?? []
    return customers.filter(({ routeId }) => routes.includes(routeId)).slice(0, 30)
  },
  /** Status 300: everything has been delivered. */
  addRouteTrackRecord(params, model) {
    if (!isDelivering(params, model)) throw new ErrorReply(300, '今日配送已完成')
    model.reports.push({
      time: formatTime(),
      driverId: Number(params.sysUserId),
      customerId: Number(params.userId),
      position: params.positioningLongitudeAndLatitude,
      address: params.positioningAddress,
    })
  },
}
