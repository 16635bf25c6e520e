import { stockOf } from '../model/goods.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'
import { choose, group, sales } from '../reports.ts'
import { wanted } from './goods.ts'

/** What lies in some warehouses of each goods, in smallest units, and what it cost. */
function stocked(params: Params, model: Model) {
  const { branchNo, warehouseId, goodsId, itemNo = goodsId, isShelve, sort } = params
  const suits = wanted(params, model)
  const places = model.warehouses.filter(
    ({ id, no }) => (!branchNo || no === branchNo) && (!warehouseId || id === Number(warehouseId)),
  )
  const ids = places.map(({ id }) => id)
  const waiting = sales(model).filter(({ status, warehouseId }) => status < 4 && ids.includes(warehouseId))
  const ordered = new Map(group(choose(waiting, {}, model), ({ goods }) => goods?.id))
  const rows = model.goods
    .filter(
      (goods) =>
        suits(goods) &&
        (!itemNo || goods.id === Number(itemNo)) &&
        (!isShelve || goods.isShelve === (isShelve === '1')),
    )
    .map((goods) => {
      const { factor } = goods.packs.at(-1)!
      const stock = cents(ids.reduce((sum, id) => sum + stockOf(goods, id), 0))
      const reserved = ordered.get(goods.id)?.reduce((sum, { num }) => sum + num, 0) ?? 0
      const unitCost = goods.packs[0].inPrice
      return {
        goods,
        stock,
        available: cents(stock - reserved),
        /** In the largest unit. */
        auxiliary: factor > 1 ? Math.floor(stock / factor) : null,
        costs: { unitCost, subtotalCost: cents(stock * unitCost) },
      }
    })
  if (sort) rows.sort((one, other) => (sort === '2' ? 1 : -1) * (one.stock - other.stock))
  return rows
}
type Row = ReturnType<typeof stocked>[number]

const total = (rows: Row[], figureOf: (row: Row) => number) => cents(rows.reduce((sum, row) => sum + figureOf(row), 0))
const dockTotals = (rows: Row[]) => ({
  totalStockQty: total(rows, ({ stock }) => stock),
  totalCostAmount: total(rows, ({ costs }) => costs.subtotalCost),
})
const aloneTotals = (rows: Row[]) => ({
  totalStockNum: total(rows, ({ stock }) => stock),
  totalAvailableNum: total(rows, ({ available }) => available),
  totalCostAmount: total(rows, ({ costs }) => costs.subtotalCost),
})

/** One goods in each of the warehouses. */
const places = ({ goodsId, itemNo }: Params, model: Model) =>
  model.warehouses.map(({ id, name }) => ({ name, row: stocked({ goodsId, itemNo, warehouseId: id }, model)[0] }))

export const stockReports: Answers = {
  getStockAnalysisSumDataInfo: (params, model) => dockTotals(stocked(params, model)),
  getStockAnalysisNumDataInfo: (params, model) => aloneTotals(stocked(params, model)),
  getStockAnalysisInfoList: (params, model) => ({
    list: pageOf(stocked(params, model), params).map(({ goods, stock, auxiliary, costs }) => ({
      ...costs,
      itemNo: goods.id,
      goodsName: goods.goodsName,
      imageUrl: goods.imageUrl,
      stockQty: stock,
      assistantStock: auxiliary,
    })),
  }),
  getStockAnalysisInfoAloneList: (params, model) => ({
    list: pageOf(stocked(params, model), params).map(({ goods, stock, available, costs }) => ({
      ...costs,
      goodsId: goods.id,
      goodsName: goods.goodsName,
      goodsImageUrl: goods.imageUrl,
      stockNum: stock,
      availableStock: available,
    })),
  }),
  getGoodsStockDetailInfoDock(params, model) {
    const found = places(params, model)
    return {
      ...dockTotals(found.map(({ row }) => row)),
      list: pageOf(found, params).map(({ name, row }) => ({ ...row.costs, branchName: name, stockQty: row.stock })),
    }
  },
  getStockGoodsDetailInfoAlone(params, model) {
    const found = places(params, model)
    return {
      ...aloneTotals(found.map(({ row }) => row)),
      list: pageOf(found, params).map(({ name, row }) => ({
        ...row.costs,
        warehouseName: name,
        stockNum: row.stock,
        availableStock: row.available,
      })),
    }
  },
}
