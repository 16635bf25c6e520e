import type { Goods } from './goods.ts'

interface Alert {
  id: number
  goodsId: number
  /** Null for goods without variants. */
  specId: number | null
  warehouseId: number
  /** The stock is too low below `least` and too high above `most`. */
  least?: number
  most?: number
}

/** Alerts for some goods in each of the first three warehouses. */
export const createAlerts = (goods: Goods[]): Alert[] =>
  [201, 202, 203].flatMap((warehouseId, warehouseIndex) =>
    goods
      .filter(({ id }) => id % 17 === warehouseIndex)
      .map(({ id, isSpecification, packs }, index) => ({
        id: 98001 + warehouseIndex * 100 + index,
        goodsId: id,
        specId: isSpecification ? packs[0].id : null,
        warehouseId,
        least: 100,
        most: 600,
      })),
  )
