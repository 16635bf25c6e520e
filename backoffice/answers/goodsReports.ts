import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'
import { choose, type Entry, rank, sales } from '../reports.ts'
import { wanted } from './goods.ts'

/** By quantity (1, 2) or amount (3, 4), the most or the least first. */
function ranked<Key>(entries: Entry[], keyOf: (entry: Entry) => Key, sort = '1') {
  const ranking = rank(entries, keyOf, Number(sort) > 2 ? 'amount' : 'num')
  return Number(sort) % 2 ? ranking : ranking.reverse()
}

/** What was sold of the goods that the request looks for. */
function soldLines(params: Params, model: Model) {
  const suits = wanted(params, model)
  return choose(sales(model), params, model).filter(
    ({ goods }) => goods && suits(goods) && (params.isShelve !== 'true' || goods.isShelve),
  )
}

const bestSellers =
  (amountName: string): Answer =>
  (params, model) => {
    const ranking = ranked(soldLines(params, model), ({ goods }) => goods, params.sort)
    const list = pageOf(ranking, params).map(({ key, num, amount }) => ({
      goodsName: key.goodsName,
      goodsRealNum: num,
      [amountName]: amount,
    }))
    return { list }
  }

export const goodsReports: Answers = {
  getBestSellerGoodsInfoDock: bestSellers('goodsRealSubAmt'),
  getBestSellersGoodsInfoAlone: bestSellers('goodsRealAmt'),
}
