import type { Person } from './company.ts'
import type { Goods } from './goods.ts'
import type { Line } from './orders.ts'
import { cents, createRandom } from './random.ts'
import { documentNumber, timeOnDay } from './time.ts'

export interface PurchaseLine extends Line {
  id: number
  /** Quantity that has arrived and is in stock. */
  inNum: number
  /** Quantity counted on arrival, until the order is taken into stock. */
  checkedNum?: number
  remark: string
}

/** Possible statuses of orders from today, yesterday and earlier. */
const statuses = [
  [1, 1, 2],
  [1, 2, 2],
  [2, 3, 4, 4, 4, 4, 5, 6],
] as const

/** Purchases and purchase returns of the last six weeks, oldest first. */
export function createPurchases(goods: Goods[], suppliers: { id: number }[], buyers: Person[]) {
  const { next, between, chance, pick } = createRandom(41)

  function lineOf(orderId: number, { id: goodsId, packs }: Goods, index: number): PurchaseLine {
    const { id: packId, inPrice } = packs.at(-1)!
    const num = between(2, 24)
    return {
      id: orderId * 100 + index,
      goodsId,
      packId,
      num,
      price: inPrice,
      inNum: 0,
      remark: chance(0.1) ? '要最新日期' : '',
    }
  }

  const purchases = Array.from({ length: 90 }, (_, index) => {
    const daysAgo = 44 - (index >> 1)
    const id = 81001 + index * 7
    const time = timeOnDay(daysAgo, ((index % 2) + next()) / 2)
    const supplierId = pick(suppliers).id
    const supplierGoods = goods.filter((item) => item.supplierId === supplierId)
    const from = between(0, supplierGoods.length - 1)
    const lines = supplierGoods.slice(from, from + between(1, 30)).map((item, index) => lineOf(id, item, index))
    const status = pick(statuses[Math.min(daysAgo, 2)])
    if (status === 4) for (const line of lines) line.inNum = line.num
    if (status === 2 && chance(0.3)) lines[0].inNum = between(1, lines[0].num - 1)
    return {
      id,
      sheetNo: documentNumber('CG', time, id),
      time,
      supplierId,
      warehouseId: pick([201, 201, 202, 203]),
      buyerId: pick(buyers).id,
      /** 1 to be reviewed, 2 waiting for some or all goods, 3 ended, 4 completed, 5 void, 6 returned. */
      status: status as number,
      isPaid: status === 4 && daysAgo > 14,
      /** How goods are taken into stock: 0 not chosen yet, 1 at once, 2 checked line by line. */
      warehousingType: 0,
      remark: pick(['', '', '', '请提前一天通知送货时间']),
      lines,
      /** Discount on the whole order. */
      discount: chance(0.2) ? cents(between(1, 20)) : 0,
    }
  })

  /** 1 to be reviewed, 2 reviewed, 3 void, 5 draft. */
  const returnOf = (purchase: (typeof purchases)[number], index: number) => ({
    ...purchase,
    id: purchase.id + 10000,
    sheetNo: documentNumber('CT', purchase.time, purchase.id + 10000),
    status: [2, 1, 3, 2, 5][index % 5],
    lines: purchase.lines.slice(0, 4).map((line) => ({ ...line, id: line.id + 50 })),
    discount: 0,
  })
  return { purchases, purchaseReturns: purchases.filter(({ status }) => status === 6).map(returnOf) }
}
export type Purchase = ReturnType<typeof createPurchases>['purchases'][number]
