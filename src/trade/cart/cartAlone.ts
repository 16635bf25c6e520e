/** Shared by the customer carts of standalone companies: the rows of a card and the stock check. */
import type { Data } from '@/service/http'
import type { CartRow } from './cart'
import { checkDown, RefusedChange } from './lineFlow'
import {
  type AloneChange,
  type AloneGoods,
  type AloneLine,
  exceedsStock,
  idOf,
  isSpecial,
  orderLinesOf,
} from './linesAlone'
import { packOf } from './units'

/** The rows of all units, including those with quantity 0. */
export function unitsOf(goods: AloneGoods) {
  const { isSpecification, minUnit } = goods
  return orderLinesOf(goods).map((line): CartRow<AloneLine> => {
    const { goodsUnit } = line
    return {
      line,
      id: idOf(goods, line),
      unit: goodsUnit,
      pack: isSpecification ? goodsUnit : packOf(line, minUnit),
      count: 'goodsNum',
      price: isSpecial(line) ? 'activityPrice' : 'goodsPrice',
      gift: 'donateNum',
    }
  })
}

export function checkStock(change: AloneChange, noStock = '暂无库存，无法添加') {
  const { field, move } = change
  if (exceedsStock(change))
    throw new RefusedChange(field === 'donateNum' && move === 'typed' ? '超出库存无法添加' : noStock)
}

/** Finds the goods in the data of a reply to a change. It may also contain others, or be no list at all. */
export const findChanged = (goods: AloneGoods, data: Data): AloneGoods | undefined =>
  data.find?.(({ goodsId }: AloneGoods) => goodsId === goods.goodsId)

export const takeAnswer = ({ goods }: AloneChange, data: Data) => void Object.assign(goods, findChanged(goods, data))

/** The check for changes in the goods chooser. */
export function checkOffered(change: AloneChange) {
  checkDown(change)
  checkStock(change, change.goods.isSpecification ? undefined : '超出库存，无法添加')
}
