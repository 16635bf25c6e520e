/** Orders, and what customers give back, are changed line by line before somebody reviews them. */
import { type Goods, stockOf } from '../model/goods.ts'
import type { Line, Order } from '../model/orders.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, Refuse } from '../reply.ts'

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!

/** The goods of some lines, each with its lines under the name that the app has for them. */
function goodsOf<L extends Line>(
  lines: L[],
  name: 'orderGoodsInfoResDTOS' | 'zqRefundGoodsList',
  face: (line: L, goods: Goods) => object,
  { goods: all }: Model,
) {
  return [...new Set(lines.map(({ goodsId }) => goodsId))].map((goodsId) => {
    const goods = find(all, goodsId)
    const { goodsName, goodsCode, barcode, unit: minUnit, imageUrl, isSpecification, packs } = goods
    const pictures = { imageUrl, goodsImgUrl: imageUrl, goodsImageUrl: imageUrl }
    return {
      ...{ goodsId, goodsName, goodsCode, barcode, minUnit, isSpecification, ...pictures },
      [name]: lines
        .filter((line) => line.goodsId === goodsId)
        .map((line) => {
          const { unit: goodsUnit, factor: unitFactor } = find(packs, line.packId)
          return { goodsId, packId: line.packId, goodsUnit, unitFactor, isSpecification, ...face(line, goods) }
        }),
    }
  })
}

/** What both kinds of company are told of an order. `figures` names the quantity and the price of a line. */
function describe(order: Order, figures: (num: number, price: number) => object, model: Model) {
  const { id, lines, warehouseId, customerId: userId } = order
  const goodsInfo = goodsOf(
    lines,
    'orderGoodsInfoResDTOS',
    ({ id: childId, packId, num, price, isGift }, { packs }) => ({
      childId,
      goodsType: isGift ? 6 : null,
      goodsStock: find(packs, packId).stock[warehouseId],
      ...figures(num, price),
    }),
    model,
  )
  return {
    orderInfo: { id, userId, warehouseId },
    goodsInfo: goodsInfo.map((goods) => ({
      ...goods,
      goodsStock: stockOf(find(model.goods, goods.goodsId), warehouseId) || null,
    })),
  }
}

const orderOf = ({ sheetNo, id }: Params, { orders }: Model) => {
  const order = orders.find((one) => one.sheetNo === sheetNo || String(one.id) === id)
  if (order?.status !== 1) throw new Refuse(400, '订单状态已变更，请刷新后重试')
  return order
}

function revise(params: Params, changed: Params[], model: Model) {
  const order = orderOf(params, model)
  const { delChildIdList = [] } = params
  const kept = order.lines.filter(({ id }) => !delChildIdList.includes(String(id)))
  let last = Math.max(...order.lines.map(({ id }) => id))
  for (const { childId, goodsId, packId, orderNum, unitPrice } of changed) {
    const figures = { num: Number(orderNum), price: Number(unitPrice) }
    const unit = { goodsId: Number(goodsId), packId: Number(packId) }
    if (childId) Object.assign(find(kept, childId), figures)
    else kept.push({ id: ++last, ...unit, ...figures, isGift: false, outNum: 0 })
  }
  order.lines = kept
}

const refundOf = ({ id }: Params, { refunds }: Model) => {
  const refund = find(refunds, id)
  if (refund?.status !== 1) throw new Refuse(400, '退货单状态已变更，请刷新后重试')
  return refund
}

export const orderEdits: Answers = {
  getChangeOrderGoodsInfo: (params, model) => ({
    ...describe(orderOf(params, model), (realNum, realPrice) => ({ realNum, realPrice }), model),
    isSupportVirtual: true,
    commodityUnit: 3,
  }),
  changeOrderChildInfoDock: (params, model) => revise(params, params.editGoodsList, model),

  getChangeOrderInfoAlone: (params, model) =>
    describe(orderOf(params, model), (goodsNum, goodsPrice) => ({ goodsNum, goodsPrice }), model),
  changeOrderChildInfoAlone: (params, model) => revise(params, params.reviseGoodsList, model),

  getEditRefundOrderAlone(params, model) {
    const { id, customerId: userId, warehouseId, lines } = refundOf(params, model)
    const numbered = lines.map((line, index) => ({ ...line, id: id * 100 + index }))
    const face = ({ id: lineId, num, price }: (typeof numbered)[number]) => {
      return { id: lineId, goodsType: null, refundNum: num, refundPrice: price }
    }
    const goodsInfo = goodsOf(numbered, 'zqRefundGoodsList', face, model)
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
