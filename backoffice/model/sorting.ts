import type { Person } from './company.ts'
import type { Goods } from './goods.ts'
import type { Line, Order, OrderLine } from './orders.ts'
import { createRandom, roundQuantity } from './random.ts'
import { documentNumber } from './time.ts'

export interface SortLine extends Line {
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
export interface SortOrder {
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
  lines: SortLine[]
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
export const isRecorded = ({ pickedNum }: SortLine) => pickedNum !== undefined

/** Missing quantity; 0 for lines that haven't been picked yet. */
export const missingNum = ({ num, pickedNum = num }: SortLine) => roundQuantity(num - pickedNum)

/** Quantity of a line in all containers. */
export const packedOf = ({ containers }: SortOrder, { id }: SortLine) =>
  roundQuantity(
    containers.flatMap(({ goods }) => goods).reduce((sum, entry) => (entry.lineId === id ? sum + entry.num : sum), 0),
  )

export function addLine({ id, lines }: SortOrder, { id: orderLineId, goodsId, packId, num, price }: OrderLine) {
  lines.push({ id: id * 1000 + lines.length, orderLineId, goodsId, packId, num, price })
}

export function addContainer({ id, containers }: SortOrder) {
  const number = id * 1000 + 901 + containers.length
  const container: Container = { id: number, containerNo: `RQ${number}`, isSealed: false, remark: '', goods: [] }
  containers.push(container)
  return container
}

export function sortOrderFor(order: Order, id: number) {
  const { id: orderId, time, customerId, warehouseId } = order
  const sortOrder: SortOrder = {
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
  for (const line of order.lines) addLine(sortOrder, line)
  return sortOrder
}

/** Possible statuses of orders that are still in the warehouse. */
const stages = [1, 3, 2, 1, 6, 3, 8, 1, 7, 3, 1, 2]

/** One sort order for each reviewed sales order, oldest first. */
export function createSortOrders(orders: Order[], goods: Goods[], staff: Person[]) {
  const { chance, pick } = createRandom(61)
  const pickers = staff.filter(({ roleId }) => roleId === 13)
  const [, ...busyPickers] = pickers // the first one can sign in, and starts by choosing a task
  const reviewers = staff.filter(({ roleId }) => roleId === 14)
  let waiting = 0

  /** The lines that have been picked, according to the order's status. */
  function pickedLines({ status, lines }: SortOrder) {
    if (status === 8) return lines.filter((line) => isLarge(line, goods))
    return lines.slice(0, { 1: 0, 2: lines.length >> 1, 6: 1 }[status])
  }

  function pack(sortOrder: SortOrder, lines: SortLine[]) {
    sortOrder.reviewerId = pick(reviewers).id
    lines.forEach(({ id: lineId, pickedNum: num }, index) => {
      const container = index % 5 ? sortOrder.containers.at(-1)! : addContainer(sortOrder)
      if (num) container.goods.push({ lineId, num })
    })
  }

  const sortOrders = orders
    .filter(({ status }) => status > 1 && status < 8)
    .map((order, index) => {
      const sortOrder = sortOrderFor(order, 130001 + index)
      const isOut = order.status > 2
      sortOrder.status = isOut ? 5 : stages[waiting++ % stages.length]
      sortOrder.isFirst = !isOut && chance(0.2)
      if (sortOrder.status > 1 || chance(0.5))
        sortOrder.pickerId = pick(sortOrder.status === 2 ? busyPickers : pickers).id
      for (const line of pickedLines(sortOrder)) {
        line.pickedNum = isOut ? order.lines[sortOrder.lines.indexOf(line)].outNum : line.num - Number(chance(0.1))
        line.pickedBy = sortOrder.pickerId
      }
      if ([3, 5, 7].includes(sortOrder.status)) sortOrder.pickedTime = order.time
      if (sortOrder.status === 7) pack(sortOrder, sortOrder.lines.slice(0, 1))
      if (isOut) {
        pack(sortOrder, sortOrder.lines)
        sortOrder.reviewTime = order.time
        for (const container of sortOrder.containers) container.isSealed = true
      }
      return sortOrder
    })
  // The first reviewer can sign in, and finds a review that has just begun.
  const firstPicked = sortOrders.find(({ status }) => status === 3)!
  Object.assign(firstPicked, { status: 4, reviewerId: reviewers[0].id })
  addContainer(firstPicked)
  return sortOrders
}
