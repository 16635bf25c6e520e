/** How goods reach the customers: tasks are handed to drivers, loaded, driven and signed for. */
import { type Delivery, deliveryOf, stageOf, type Waybill, waybillFor } from '../model/deliveries.ts'
import { stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { follow } from './dispatch.ts'
import { isAny } from './orders.ts'
import { describe } from './settlement.ts'

type Driven = Delivery & { waybill: Waybill }

const orderOf = ({ orderId }: Delivery, { orders }: Model) => orders.find(({ id }) => id === orderId)!
const customerOf = (delivery: Delivery, model: Model) =>
  model.customers.find(({ id }) => id === orderOf(delivery, model).customerId)!

/** What has left the warehouse and has no driver yet, the newest first. */
function tasks(model: Model) {
  const waiting = model.orders.filter(({ status }) => status === 4)
  const known = new Set(model.deliveries.map(({ orderId }) => orderId))
  model.deliveries.push(...waiting.filter(({ id }) => !known.has(id)).map(deliveryOf))
  const ids = new Set(waiting.map(({ id }) => id))
  return model.deliveries.filter(({ waybill, orderId }) => !waybill && ids.has(orderId)).reverse()
}

/** Those of a driver; managers see all. */
const waybills = ({ sysUserId }: Params, { deliveries, drivers }: Model) => {
  const isDriver = drivers.some((driver) => String(driver.sysUserId) === sysUserId)
  const isOwn = (delivery: Delivery): delivery is Driven =>
    !!delivery.waybill && (!isDriver || String(delivery.waybill.driverId) === sysUserId)
  return deliveries.filter(isOwn).reverse()
}

function describeDelivery(delivery: Delivery, model: Model) {
  const { address, remark, warehouseId } = orderOf(delivery, model)
  const lines = delivery.containers.flatMap((container) => container.lines)
  const count = (list: typeof lines) => ({
    goodsTypeNum: new Set(list.map(({ goodsId }) => goodsId)).size,
    allGoodsNum: list.reduce((sum, { num }) => sum + num, 0),
  })
  return {
    sortSheetNo: delivery.sortSheetNo,
    deliveryAddr: `杭州市萧山区${model.warehouses.find(({ id }) => id === warehouseId)!.name}`,
    userAddr: address.addr.replace(/ /g, '') + address.detailAddr,
    userPhone: address.phone,
    orderRemark: remark,
    ...count(lines),
    allContainerNum: delivery.containers.length,
    containerInfo: `周转箱${delivery.containers.length}个`,
    containerMapList: delivery.containers.map(({ id, containerNo, lines }) => ({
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

const task = (delivery: Delivery, model: Model) => ({
  ...describeDelivery(delivery, model),
  id: delivery.id,
  userName: customerOf(delivery, model).businessName,
  reviewTime: delivery.time,
})

function waybill(delivery: Driven, model: Model) {
  const { id, sheetNo, time, driverId, carId, isLoaded } = delivery.waybill
  const customer = customerOf(delivery, model)
  return {
    ...describeDelivery(delivery, model),
    id,
    sheetNo,
    waybillStatus: stageOf(delivery.waybill),
    isEntrucking: Number(isLoaded),
    receivingName: customer.businessName,
    userId: customer.id,
    userPositioningLongitudeAndLatitude: customer.positioningLongitudeAndLatitude,
    deliveryTime: time,
    name: model.drivers.find(({ sysUserId }) => sysUserId === driverId)!.name,
    sysUserId: driverId,
    carNumber: model.cars.find((car) => car.id === carId)!.carNumber,
  }
}

const stale = () => new Refuse(400, '单据状态已变更，请刷新后重试')

function handOver(ids: unknown[], driverId: number, carId: number, model: Model) {
  const chosen = tasks(model).filter(({ id }) => ids.map(Number).includes(id))
  if (!chosen.length) throw stale()
  for (const one of chosen) one.waybill = waybillFor(one, driverId, carId)
}

/** A waybill that is as far as the change expects. */
function waybillAt(stage: number, { id }: Params, model: Model) {
  const found = model.deliveries.find((one): one is Driven => String(one.waybill?.id) === id)
  if (!found || stageOf(found.waybill) !== stage) throw stale()
  return found
}

/** The documents of the sales order take the step with its goods. */
function ship({ orderId }: Delivery, from: 2 | 5, to: 2 | 5 | 6, model: Model) {
  for (const outbound of model.outbounds) {
    if (outbound.orderId === orderId && outbound.status === from) outbound.status = to
  }
  follow(orderId, model)
}

const within = (time: string, { startTime = '', endTime = '9' }: Params) => time >= startTime && time <= endTime

export const deliveries: Answers = {
  getDeliveryTaskListTotalCount: (_, model) => tasks(model).length,
  getDeliveryTaskList(params, model) {
    const { keyWord = '', routeId } = params
    const found = tasks(model).filter((one) => {
      const { businessName, routeId: route } = customerOf(one, model)
      const isSearched = `${businessName} ${one.sortSheetNo}`.includes(keyWord)
      return isSearched && within(one.time, params) && isAny(route, routeId)
    })
    return { deliveryTaskInfoAloneResDTOS: pageOf(found, params).map((one) => task(one, model)) }
  },
  getDeliveryTaskDetail({ id }, model) {
    const found = model.deliveries.find((one) => String(one.id) === id)
    if (!found) throw new Refuse(400, '配送任务不存在')
    return task(found, model)
  },
  distributeWaybillOrder: ({ id, selectSysUserId, carId }, model) =>
    handOver([id], Number(selectSysUserId), Number(carId), model),
  batchDistributeWaybillOrder({ ids = [], isAll, selectSysUserId, carId }, model) {
    const all = isAll === 'true' ? tasks(model).map(({ id }) => id) : ids
    handOver(all, Number(selectSysUserId), Number(carId), model)
  },
  receiveDeliveryTask: ({ id, sysUserId, carId }, model) => handOver([id], Number(sysUserId), Number(carId), model),
  batchReceiveDeliveryTask: ({ sortIdList = [], sysUserId, carId }, model) =>
    handOver(sortIdList, Number(sysUserId), Number(carId), model),

  getWaybillInfoAloneListStatusNum: (params, model) =>
    waybills(params, model).filter((one) => stageOf(one.waybill) < 3).length,
  getWaybillInfoAloneList(params, model) {
    const { keyWord = '', waybillStatus, dateDay = '', trainNumber } = params
    const found = waybills(params, model).filter((one) => {
      const { sheetNo, time, departed = '', trainNumber: trip } = one.waybill
      const isSearched = `${customerOf(one, model).businessName} ${sheetNo}`.includes(keyWord)
      return isSearched && within(time, params) && departed.startsWith(dateDay) && isAny(`第${trip}车`, trainNumber)
    })
    const at = (stage: number) => found.filter((one) => stageOf(one.waybill) === stage)
    return {
      waybillInfoAloneList: pageOf(at(Number(waybillStatus)), params).map((one) => waybill(one, model)),
      notDeliveredNum: at(1).length,
      deliveredNum: at(2).length,
      signeForNum: at(3).length,
    }
  },
  getWaybillInfoAloneDetail({ id }, model) {
    const found = model.deliveries.find((one): one is Driven => String(one.waybill?.id) === id)
    if (!found) throw new Refuse(400, '运单不存在')
    return waybill(found, model)
  },

  entruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).waybill.isLoaded = true
  },
  cancelEntruckingWaybillInfoAlone(params, model) {
    waybillAt(1, params, model).waybill.isLoaded = false
  },
  batchEntruckingWaybillInfoAlone(params, model) {
    for (const one of waybills(params, model)) if (stageOf(one.waybill) === 1) one.waybill.isLoaded = true
  },
  updateNotEntruckingWaybillInfoAloneDriver(params, model) {
    const { waybill } = waybillAt(1, params, model)
    const driver = model.drivers.find(({ sysUserId }) => String(sysUserId) === params.selectSysUserId)
    if (waybill.isLoaded || !driver) throw stale()
    Object.assign(waybill, { driverId: driver.sysUserId, carId: driver.carIdList[0] })
  },
  /** What is loaded leaves; the rest waits for the next trip. */
  batchDeliveryWaybillInfoAlone(params, model) {
    const own = waybills(params, model)
    const waiting = own.filter((one) => stageOf(one.waybill) === 1)
    const loaded = waiting.filter((one) => one.waybill.isLoaded)
    if (!loaded.length) throw new Refuse(400, '请先装车')
    const left = waiting.length - loaded.length
    if (left && params.isReconfirm !== '1') throw new Refuse(300, `还有${left}个运单未装车，是否先发车？`)
    const departed = stamp()
    const isToday = ({ waybill }: Driven) => waybill.departed?.startsWith(departed.slice(0, 10))
    const trainNumber = 1 + Math.max(0, ...own.filter(isToday).map(({ waybill }) => waybill.trainNumber!))
    for (const one of loaded) {
      Object.assign(one.waybill, { departed, trainNumber })
      ship(one, 2, 5, model)
    }
  },
  batchCancelWaybillOrderInfoList({ waybillIdList }, model) {
    for (const id of waybillIdList) {
      const found = waybillAt(2, { id }, model)
      found.waybill = undefined as never
      ship(found, 5, 2, model)
    }
  },
  signForWaybillInfoAlone(params, model) {
    const { signForImgUrl, imgUrlList = [], operType } = params
    const found = waybillAt(2, params, model)
    if (operType === '1' && !signForImgUrl) throw new Refuse(400, '请客户签名')
    if (operType === '2' && !imgUrlList.length) throw new Refuse(400, '请上传签收图片')
    Object.assign(found.waybill, { signed: stamp(), signature: signForImgUrl, photos: imgUrlList })
    ship(found, 5, 6, model)
  },

  checkWaybillInfoAloneDelivery: (params, model) =>
    waybills(params, model).some(
      ({ waybill }) =>
        String(waybill.driverId) === params.sysUserId && stageOf(waybill) === 2 && within(waybill.departed!, params),
    ),
  /** The customers on the driver's routes. */
  getRoutePlanningReceptionUserInfo({ sysUserId }, { drivers, customers }) {
    const routes = drivers.find((driver) => String(driver.sysUserId) === sysUserId)?.routeIdList ?? []
    return customers.filter(({ routeId }) => routes.includes(routeId)).slice(0, 30)
  },
}
