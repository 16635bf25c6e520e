import { toCents } from '@/utils/money'
import type { Totals } from './serviceCart'

/** Summary of the goods in a cart. */
export interface CartSummary {
  kinds: number
  pieces: number | string
  pictures: (string | undefined)[]
  /** In cents. */
  total: number
}

export const summaryOf = <Goods>(
  { list, typeCount, totalNum, totalAmount }: Totals & { list: Goods[] },
  pictureOf: (goods: Goods) => string | undefined,
): CartSummary => ({
  kinds: typeCount ?? 0, // missing for an empty cart
  pieces: totalNum ?? 0,
  pictures: list.map(pictureOf),
  total: toCents(totalAmount),
})
