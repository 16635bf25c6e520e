/** What the carts of standalone companies' customers share: the units of goods, and the look at the stock. */
import { type CartRow, checkDown, Stop } from './cart'
import { type AloneChange, type AloneGoods, type AloneLine, exceedsStock, idOf, isSpecial, linesOf } from './linesAlone'
import { packOf } from './units'

/** All units of the goods. */
export function unitsOf(goods: AloneGoods) {
  const { isSpecification, minUnit } = goods
  return linesOf(goods).map((line): CartRow<AloneLine> => {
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
  if (exceedsStock(change)) throw new Stop(field === 'donateNum' && move === 'typed' ? '超出库存无法添加' : noStock)
}

/** The same for goods that are offered. */
export function checkOffered(change: AloneChange) {
  checkDown(change)
  checkStock(change, change.goods.isSpecification ? undefined : '超出库存，无法添加')
}
