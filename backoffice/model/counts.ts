import type { Person } from './company.ts'
import type { Goods } from './goods.ts'
import { cents, createRandom, roundQuantity } from './random.ts'
import { documentNumber, timeOnDay } from './time.ts'

export interface CountLine {
  id: number
  goodsId: number
  /** The counted variant. For other goods, the smallest unit. */
  packId: number
  /** Counted numbers, by unit id. */
  counts: Record<number, number>
  /** Expected stock, in smallest units. */
  stock: number
}

/** The units in which goods are counted, smallest first. Variants have only one. */
export const unitsOf = ({ packs, isSpecification }: Goods, packId: number) =>
  isSpecification ? packs.filter(({ id }) => id === packId) : packs

/** Counted quantity (in smallest units) and value of a line, and their differences from the expected stock. */
export function sumOf({ goodsId, packId, counts, stock }: CountLine, goods: Goods[]) {
  const units = unitsOf(goods.find(({ id }) => id === goodsId)!, packId)
  const sum = (figure: (unit: (typeof units)[number]) => number) =>
    units.reduce((total, unit) => total + (counts[unit.id] ?? 0) * figure(unit), 0)
  const num = roundQuantity(sum(({ factor }) => factor))
  const gain = roundQuantity(num - stock)
  return { num, amount: cents(sum(({ inPrice }) => inPrice)), gain, gainAmount: cents(gain * units[0].inPrice) }
}

/** Count sheets in every status, and the counters' entries for the planned ones. */
export function createCounts(goods: Goods[], staff: Person[]) {
  const { between, pick } = createRandom(67)

  const lineOf = (warehouseId: number, id: number): CountLine => {
    const { id: goodsId, packs } = pick(goods)
    const stock = packs[0].stock[warehouseId]
    return { id, goodsId, packId: packs[0].id, counts: { [packs[0].id]: Math.max(0, stock + between(-3, 2)) }, stock }
  }
  const linesOf = (warehouseId: number, documentId: number) =>
    Array.from({ length: between(2, 7) }, (_, index) => lineOf(warehouseId, documentId * 100 + index))

  /** 1 to be reviewed, 2 reviewed, 3 void, 4 planned, 5 being counted, 6 merged, 7 on hold. */
  const sheets = [2, 3, 1, 6, 5, 4, 7].map((status, index) => {
    const id = 95001 + index * 11
    const time = timeOnDay(6 - index, 0.5)
    const warehouseId = 201 + (index % 3)
    const isPlanned = status >= 4 && status <= 6
    return {
      id,
      sheetNo: documentNumber('PD', time, id),
      time,
      /** 1 daily, 2 planned. */
      type: isPlanned ? 2 : 1,
      status,
      name: `${time.slice(5, 10)}${isPlanned ? '全仓盘点' : '抽盘'}`,
      remark: '',
      warehouseId,
      operatorId: pick(staff).id,
      lines: status === 4 || status === 5 ? [] : linesOf(warehouseId, id),
    }
  })

  const [mergedSheet, openSheet] = sheets.filter(({ type }) => type === 2)
  /** 1 on hold, 2 submitted, 3 merged into the sheet, 4 void. */
  const entries = [3, 4, 2, 1].map((status, index) => {
    const sheet = status === 3 ? mergedSheet : openSheet
    const id = 96001 + index * 11
    return {
      id,
      sheetNo: documentNumber('PL', sheet.time, id),
      time: sheet.time,
      sheetId: sheet.id,
      status,
      userId: staff[index + 2].id,
      /** Sent by the app to recognise a repeated request. */
      flag: '',
      remark: '',
      lines:
        status === 3
          ? sheet.lines.map((line, lineIndex) => ({ ...line, id: id * 100 + lineIndex }))
          : linesOf(sheet.warehouseId, id),
    }
  })
  return { sheets, entries }
}
export type Sheet = ReturnType<typeof createCounts>['sheets'][number]
export type Entry = ReturnType<typeof createCounts>['entries'][number]
