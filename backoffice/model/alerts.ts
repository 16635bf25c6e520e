import type { Goods } from './goods.ts'

export interface Alert {
  id: number
  goodsId: number
  /** Goods without specifications have none. */
  specId: number | null
  warehouseId: number
  /** Less is too little, more is too much. */
  least?: number
  most?: number
}

/** Some goods that are watched in each of the first warehouses. */
export const createAlerts = (goods: Goods[]): Alert[] =>
  [201, 202, 203].flatMap((warehouseId, place) =>
    goods
      .filter(({ id }) => id % 17 === place)
      .map(({ id, isSpecification, packs }, index) => ({
        id: 98001 + place * 100 + index,
        goodsId: id,
        specId: isSpecification ? packs[0].id : null,
        warehouseId,
        least: 100,
        most: 600,
      })),
  )
