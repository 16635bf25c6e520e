/** Editing of sales orders and customer returns before they are reviewed. */
import { type Goods, stockOf } from '../model/goods.ts'
import type { Line, Order } from '../model/orders.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params } from '../reply.ts'

/** Groups lines by goods. `name` is the field that contains the lines of each product. */
function goodsOf<L extends Line>(
  lines: L[],
  name: 'orderGoodsInfoResDTOS' | 'zqRefundGoodsList',
  format: (line: L, goods: Goods) => object,
  { goods: all }: Model,
) {
  return [...new Set(lines.map(({ goodsId }) => goodsId))].map((goodsId) => {
    const goods = findById(all, goodsId)
    const { goodsName, goodsCode, barcode, unit: minUnit, imageUrl, isSpecification, packs } = goods
    const pictures = { imageUrl, goodsImgUrl: imageUrl, goodsImageUrl: imageUrl }
    return {
      ...{ goodsId, goodsName, goodsCode, barcode, minUnit, isSpecification, ...pictures },
      [name]: lines
        .filter((line) => line.goodsId === goodsId)
        .map((line) => {
          const { unit: goodsUnit, factor: unitFactor } = findById(packs, line.packId)
          return { goodsId, packId: line.packId, goodsUnit, unitFactor, isSpecification, ...format(line, goods) }
        }),
    }
  })
}

/** An order for editing. `figures` returns quantity and price under the field names of the kind of company. */
function describe(order: Order, figures: (num: number, price: number) => object, model: Model) {
  const { id, lines, warehouseId, customerId: userId } = order
  const goodsInfo = goodsOf(
    lines,
    'orderGoodsInfoResDTOS',
    ({ id: childId, packId, num, price, isGift }, { packs }) => ({
      childId,
      goodsType: isGift ? 6 : null,
      goodsStock: findById(packs, packId).stock[warehouseId],
      ...figures(num, price),
    }),
    model,
  )
  return {
    orderInfo: { id, userId, warehouseId },
    goodsInfo: goodsInfo.map((goods) => ({
      ...goods,
      goodsStock: stockOf(findById(model.goods, goods.goodsId), warehouseId) || null,
    })),
  }
}

const orderOf = ({ sheetNo, id }: Params, { orders }: Model) => {
  const order = orders.find((row) => row.sheetNo === sheetNo || String(row.id) === id)
  if (order?.status !== 1) throw new ErrorReply(400, '订单状态已变更，请刷新后重试')
  return order
}

function updateLines(params: Params, changedLines: Params[], model: Model) {
  const order = orderOf(params, model)
  const { delChildIdList = [] } = params
  const lines = order.lines.filter(({ id }) => !delChildIdList.includes(String(id)))
  let last = Math.max(...order.lines.map(({ id }) => id))
  for (const { childId, goodsId, packId, orderNum, unitPrice } of changedLines) {
    const figures = { num: Number(orderNum), price: Number(unitPrice) }
    const unit = { goodsId: Number(goodsId), packId: Number(packId) }
    if (childId) {
      const line = findById(lines, childId)
      Object.assign(line, figures, line.isGift && { price: 0 }) // gifts stay free, whatever the app sends
    } else lines.push({ id: ++last, ...unit, ...figures, isGift: false, outNum: 0 })
  }
  order.lines = lines
}

const refundOf = ({ id }: Params, { refunds }: Model) => {
  const refund = findById(refunds, id)
  if (refund?.status !== 1) throw new ErrorReply(400, '退货单状态已变更，请刷新后重试')
  return refund
}

export const orderEdits: Answers = {
  getChangeOrderGoodsInfo: (params, model) => ({
    ...describe(orderOf(params, model), (realNum, realPrice) => ({ realNum, realPrice }), model),
    isSupportVirtual: true,
    commodityUnit: 3,
  }),
  changeOrderChildInfoDock: (params, model) => updateLines(params, params.editGoodsList, model),

  getChangeOrderInfoAlone: (params, model) =>
    describe(orderOf(params, model), (goodsNum, goodsPrice) => ({ goodsNum, goodsPrice }), model),
  changeOrderChildInfoAlone: (params, model) => updateLines(params, params.reviseGoodsList, model),

  getEditRefundOrderAlone(params, model) {
    const { id, customerId: userId, warehouseId, lines } = refundOf(params, model)
    const linesWithIds = lines.map((line, index) => ({ ...line, id: id * 100 + index }))
    const format = ({ id: lineId, num, price }: (typeof linesWithIds)[number]) => {
      return { id: lineId, goodsType: null, refundNum: num, refundPrice: price }
    }
    const goodsInfo = goodsOf(linesWithIds, 'zqRefundGoodsList', format, model)
    return {
      orderInfo: { companyId: params.companyId, id, userId, warehouseId },
      goodsInfo: goodsInfo.map((goods) => ({ ...goods, isRefund: true, goodsRemark: null })),
    }
  },
  editRefundOrderAlone(params, model) {
    refundOf(params, model).lines = params.refundGoodsList
      .filter(({ refundNum }: Params) => Number(refundNum))
      .map(({ goodsId, packId, refundNum, refundPrice }: Params) => ({
        goodsId: Number(goodsId),
        packId: Number(packId),
        num: Number(refundNum),
        price: Number(refundPrice),
      }))
  },
}
