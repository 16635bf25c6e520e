import type { Person } from './company.ts'
import type { Goods } from './goods.ts'
import type { Line, Order } from './orders.ts'
import { cents, createRandom } from './random.ts'
import { numberOf } from './time.ts'

export interface SortLine extends Line {
  id: number
  /** Where it is to be fetched. */
  locationId: number
  /** Missing until somebody has picked it, or found that there is none. */
  pickedNum?: number
  pickedBy?: number
  /** Whoever looks after the shortages has done with it. */
  isSettled?: boolean
}

/** What the reviewer packs. The last one is open until it is sealed. */
export interface Container {
  id: number
  containerNo: string
  isSealed: boolean
  remark: string
  goods: { lineId: number; num: number }[]
}

/** The work of the warehouse on a sales order: it is picked, then reviewed and packed. */
export interface SortOrder {
  id: number
  sheetNo: string
  /** Of the sales order. */
  time: string
  orderId: number
  customerId: number
  warehouseId: number
  /** 1 to be picked, 2 being picked, 6 put aside, 8 picked in part; 3 picked, 4 under review, 7 its review put aside, 5 packed. */
  status: number
  pickerId?: number
  pickedTime?: string
  reviewerId?: number
  reviewTime?: string
  /** To be picked before the others. */
  isFirst: boolean
  /** The car of the day with which it leaves: the first, the second. */
  trip: number
  lines: SortLine[]
  containers: Container[]
  /** How many labels of containers were printed again. */
  printed?: number
}

type Locations = { id: number }[]

export const locationsOf = ({ storageAreas }: { storageAreas: { locations: Locations }[] }) =>
  storageAreas.flatMap(({ locations }) => locations)

/** Pickers who fetch only whole packs (2) or only single pieces (3); the others fetch all (1). */
const scopes: Record<number, 2 | 3> = { 112: 2, 121: 3 }
export const scopeOf = (sysUserId: unknown): 1 | 2 | 3 => scopes[Number(sysUserId)] ?? 1

export const isLarge = ({ goodsId, packId }: Line, goods: Goods[]) =>
  goods.find(({ id }) => id === goodsId)!.packs.find(({ id }) => id === packId)!.factor > 1

/** Whether somebody has picked a line, or found that there is none. */
export const isRecorded = ({ pickedNum }: SortLine) => pickedNum !== undefined

/** What is missing of a line, as far as anybody knows. */
export const shortOf = ({ num, pickedNum = num }: SortLine) => cents(num - pickedNum)

/** What is packed of a line. */
export const packedOf = ({ containers }: SortOrder, { id }: SortLine) =>
  cents(containers.flatMap(({ goods }) => goods).reduce((sum, one) => (one.lineId === id ? sum + one.num : sum), 0))

/** Puts goods on the list of what is to be fetched. */
export function addLine({ id, lines }: SortOrder, { goodsId, packId, num, price }: Line, locations: Locations) {
  const locationId = locations[(goodsId * 7) % locations.length].id // goods lie where they always do
  lines.push({ id: id * 1000 + lines.length, goodsId, packId, num, price, locationId })
}

export function addContainer({ id, containers }: SortOrder) {
  const number = id * 1000 + 901 + containers.length
  const container: Container = { id: number, containerNo: `RQ${number}`, isSealed: false, remark: '', goods: [] }
  containers.push(container)
  return container
}

export function sortOrderFor(order: Order, id: number, locations: Locations) {
  const { id: orderId, time, customerId, warehouseId } = order
  const made: SortOrder = {
    id,
    sheetNo: numberOf('FJ', time, id),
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
  for (const line of order.lines) addLine(made, line, locations)
  return made
}

/** What may have become of orders that are still in the warehouse. */
const stages = [1, 3, 2, 1, 6, 3, 8, 1, 7, 3, 1, 2]

/** One for each sales order that somebody has reviewed, the oldest first. */
export function createSortOrders(orders: Order[], goods: Goods[], locations: Locations, staff: Person[]) {
  const { chance, pick } = createRandom(61)
  const pickers = staff.filter(({ roleId }) => roleId === 13)
  const reviewers = staff.filter(({ roleId }) => roleId === 14)
  let waiting = 0

  /** The lines that have been picked at this stage. */
  function pickedLines({ status, lines }: SortOrder) {
    if (status === 8) return lines.filter((line) => isLarge(line, goods))
    return lines.slice(0, { 1: 0, 2: lines.length >> 1, 6: 1 }[status])
  }

  function pack(made: SortOrder, lines: SortLine[]) {
    made.reviewerId = pick(reviewers).id
    lines.forEach(({ id: lineId, pickedNum: num }, index) => {
      const container = index % 5 ? made.containers.at(-1)! : addContainer(made)
      if (num) container.goods.push({ lineId, num })
    })
  }

  return orders
    .filter(({ status }) => status > 1 && status < 8)
    .map((order, index) => {
      const made = sortOrderFor(order, 130001 + index, locations)
      const isOut = order.status > 2
      made.status = isOut ? 5 : stages[waiting++ % stages.length]
      made.isFirst = !isOut && chance(0.2)
      if (made.status > 1 || chance(0.5)) made.pickerId = pick(pickers).id
      for (const line of pickedLines(made)) {
        line.pickedNum = isOut ? order.lines[made.lines.indexOf(line)].outNum : line.num - Number(chance(0.1))
        line.pickedBy = made.pickerId
      }
      if ([3, 5, 7].includes(made.status)) made.pickedTime = order.time
      if (made.status === 7) pack(made, made.lines.slice(0, 1))
      if (isOut) {
        pack(made, made.lines)
        made.reviewTime = order.time
        for (const container of made.containers) container.isSealed = true
      }
      return made
    })
}
