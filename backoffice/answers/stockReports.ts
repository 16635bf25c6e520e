import { stockOf } from '../model/goods.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf } from '../reply.ts'
import { availableStock } from '../reports.ts'
import { goodsFilter } from './goods.ts'

/** Stock, in smallest units, and cost of the matching goods, added up over the chosen warehouses. */
function stockRows(params: Params, model: Model) {
  const { branchNo, warehouseId, goodsId, itemNo = goodsId, isShelve, sort } = params
  const isMatch = goodsFilter(params, model)
  const warehouses = model.warehouses.filter(
    ({ id, no }) => (!branchNo || no === branchNo) && (!warehouseId || id === Number(warehouseId)),
  )
  const ids = warehouses.map(({ id }) => id)
  const rows = model.goods
    .filter(
      (goods) =>
        isMatch(goods) &&
        (!itemNo || goods.id === Number(itemNo)) &&
        (!isShelve || goods.isShelve === (isShelve === '1')),
    )
    .map((goods) => {
      const { factor } = goods.packs.at(-1)!
      const stock = cents(ids.reduce((sum, id) => sum + stockOf(goods, id), 0))
      const unitCost = goods.packs[0].inPrice
      return {
        goods,
        stock,
        available: availableStock(goods, ids, model),
        /** In the largest unit. */
        auxiliary: factor > 1 ? Math.floor(stock / factor) : null,
        costs: { unitCost, subtotalCost: cents(stock * unitCost) },
      }
    })
  if (sort) rows.sort((a, b) => (sort === '2' ? 1 : -1) * (a.stock - b.stock))
  return rows
}
type Row = ReturnType<typeof stockRows>[number]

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

/** The stock of one product in each warehouse. */
const stockByWarehouse = ({ goodsId, itemNo }: Params, model: Model) =>
  model.warehouses.map(({ id, name }) => ({ name, row: stockRows({ goodsId, itemNo, warehouseId: id }, model)[0] }))

export const stockReports: Answers = {
  getStockAnalysisSumDataInfo: (params, model) => dockTotals(stockRows(params, model)),
  getStockAnalysisNumDataInfo: (params, model) => aloneTotals(stockRows(params, model)),
  getStockAnalysisInfoList: (params, model) => ({
    list: pageOf(stockRows(params, model), params).map(({ goods, stock, auxiliary, costs }) => ({
      ...costs,
      itemNo: goods.id,
      goodsName: goods.goodsName,
      imageUrl: goods.imageUrl,
      stockQty: stock,
      assistantStock: auxiliary,
    })),
  }),
  getStockAnalysisInfoAloneList: (params, model) => ({
    list: pageOf(stockRows(params, model), params).map(({ goods, stock, available, costs }) => ({
      ...costs,
      goodsId: goods.id,
      goodsName: goods.goodsName,
      goodsImageUrl: goods.imageUrl,
      stockNum: stock,
      availableStock: available,
    })),
  }),
  getGoodsStockDetailInfoDock(params, model) {
    const rows = stockByWarehouse(params, model)
    return {
      ...dockTotals(rows.map(({ row }) => row)),
      list: pageOf(rows, params).map(({ name, row }) => ({ ...row.costs, branchName: name, stockQty: row.stock })),
    }
  },
  getStockGoodsDetailInfoAlone(params, model) {
    const rows = stockByWarehouse(params, model)
    return {
      ...aloneTotals(rows.map(({ row }) => row)),
      list: pageOf(rows, params).map(({ name, row }) => ({
        ...row.costs,
        warehouseName: name,
        stockNum: row.stock,
        availableStock: row.available,
      })),
    }
  },
}
