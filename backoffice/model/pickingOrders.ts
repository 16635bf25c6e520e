import type { Person } from './company.ts'
import type { Goods } from './goods.ts'
import type { Line, Order, OrderLine } from './orders.ts'
import { createRandom, roundQuantity } from './random.ts'
import { documentNumber, minutesAfter } from './time.ts'

export interface PickingLine extends Line {
  id: number
  orderLineId: number
  /** Undefined until the line has been picked; 0 if there was nothing in stock. */
  pickedNum?: number
  pickedBy?: number
  /** The shortage has been dealt with. */
  isSettled?: boolean
}

/** A container packed during review. Only the last one of an order is open. */
export interface Container {
  id: number
  containerNo: string
  isSealed: boolean
  remark: string
  goods: { lineId: number; num: number }[]
}

/** The work on a sales order in the warehouse: picking, then review and packing. */
export interface PickingOrder {
  id: number
  sheetNo: string
  /** Time of the sales order. */
  time: string
  orderId: number
  customerId: number
  warehouseId: number
  /** 1 new, 2 in picking, 3 picked, 4 in review, 5 packed, 6 picking on hold, 7 review on hold, 8 partly picked. */
  status: number
  pickerId?: number
  pickedTime?: string
  reviewerId?: number
  reviewTime?: string
  /** To be picked before other orders. */
  isFirst: boolean
  /** Number of the delivery trip of that day. */
  trip: number
  lines: PickingLine[]
  containers: Container[]
  /** How often container labels were printed again. */
  printed?: number
}

/** Pickers who only pick whole packs (2) or single pieces (3). All others pick everything (1). */
const scopes: Record<number, 2 | 3> = { 112: 2, 121: 3 }
export const scopeOf = (sysUserId: unknown): 1 | 2 | 3 => scopes[Number(sysUserId)] ?? 1

export const isLarge = ({ goodsId, packId }: Line, goods: Goods[]) =>
  goods.find(({ id }) => id === goodsId)!.packs.find(({ id }) => id === packId)!.factor > 1

/** Also true if there was nothing in stock. */
export const isRecorded = ({ pickedNum }: PickingLine) => pickedNum !== undefined

/** Missing quantity; 0 for lines that haven't been picked yet. */
export const missingNum = ({ num, pickedNum = num }: PickingLine) => roundQuantity(num - pickedNum)

/** Quantity of a line in all containers. */
export const packedOf = ({ containers }: PickingOrder, { id }: PickingLine) =>
  roundQuantity(
    containers.flatMap(({ goods }) => goods).reduce((sum, entry) => (entry.lineId === id ? sum + entry.num : sum), 0),
  )

export function addLine({ id, lines }: PickingOrder, { id: orderLineId, goodsId, packId, num, price }: OrderLine) {
  lines.push({ id: id * 1000 + lines.length, orderLineId, goodsId, packId, num, price })
}

export function addContainer({ id, containers }: PickingOrder) {
  const number = id * 1000 + 901 + containers.length
  const container: Container = { id: number, containerNo: `RQ${number}`, isSealed: false, remark: '', goods: [] }
  containers.push(container)
  return container
}

export function pickingOrderFor(order: Order, id: number) {
  const { id: orderId, time, customerId, warehouseId } = order
  const pickingOrder: PickingOrder = {
    id,
    sheetNo: documentNumber('FJ', time, id),
    time,
    orderId,
    customerId,
    warehouseId,
    status: 1,
    isFirst: false,
    trip: (id % 3) + 1,
    lines: [],
    containers: [],
  }
  for (const line of order.lines) addLine(pickingOrder, line)
  return pickingOrder
}

/** Possible statuses of orders that are still in the warehouse. */
const stages = [1, 3, 2, 1, 6, 3, 8, 1, 7, 3, 1, 2]

/** One picking order for each reviewed sales order, oldest first. */
export function createPickingOrders(orders: Order[], goods: Goods[], staff: Person[]) {
  const { chance, pick } = createRandom(61)
  const pickers = staff.filter(({ roleId }) => roleId === 13)
  const [, ...busyPickers] = pickers // the first one can sign in, and starts by choosing a task
  const reviewers = staff.filter(({ roleId }) => roleId === 14)
  let waiting = 0

  /** The lines that have been picked, according to the order's status. */
  function pickedLines({ status, lines }: PickingOrder) {
    if (status === 8) return lines.filter((line) => isLarge(line, goods))
    return lines.slice(0, { 1: 0, 2: lines.length >> 1, 6: 1 }[status])
  }

  function pack(pickingOrder: PickingOrder, lines: PickingLine[]) {
    pickingOrder.reviewerId = pick(reviewers).id
    lines.forEach(({ id: lineId, pickedNum: num }, index) => {
      const container = index % 5 ? pickingOrder.containers.at(-1)! : addContainer(pickingOrder)
      if (num) container.goods.push({ lineId, num })
    })
  }

  const pickingOrders = orders
    .filter(({ status }) => status > 1 && status < 8)
    .map((order, index) => {
      const pickingOrder = pickingOrderFor(order, 130001 + index)
      const isOut = order.status > 2
      pickingOrder.status = isOut ? 5 : stages[waiting++ % stages.length]
      pickingOrder.isFirst = !isOut && chance(0.2)
      if (pickingOrder.status > 1 || chance(0.5))
        pickingOrder.pickerId = pick(pickingOrder.status === 2 ? busyPickers : pickers).id
      for (const line of pickedLines(pickingOrder)) {
        line.pickedNum = isOut ? order.lines[pickingOrder.lines.indexOf(line)].outNum : line.num - Number(chance(0.1))
        line.pickedBy = pickingOrder.pickerId
      }
      if ([3, 5, 7].includes(pickingOrder.status)) pickingOrder.pickedTime = minutesAfter(order.time, 20)
      if (pickingOrder.status === 7) pack(pickingOrder, pickingOrder.lines.slice(0, 1))
      if (isOut) {
        pack(pickingOrder, pickingOrder.lines)
        pickingOrder.reviewTime = minutesAfter(order.time, 40)
        for (const container of pickingOrder.containers) container.isSealed = true
      }
      return pickingOrder
    })
  // The first reviewer can sign in, and finds a review that has just begun.
  const firstPicked = pickingOrders.find(({ status }) => status === 3)!
  Object.assign(firstPicked, { status: 4, reviewerId: reviewers[0].id })
  addContainer(firstPicked)
  return pickingOrders
}
