import { type Cart, cartOf, goodsIn, subAmountOf, totalsOf } from '../model/carts.ts'
import type { Goods } from '../model/goods.ts'
import { amountOf } from '../model/orders.ts'
import { numberOf, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { wanted } from './goods.ts'
import { remarkKey } from './valetOrder.ts'

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!

/** What a customer gives back into a warehouse stands in one cart, whoever fills it. */
function returnCart({ companyId, userId, branchNo, warehouseId }: Params, { carts, warehouses }: Model) {
  const warehouse = warehouses.find(({ id, no }) => no === branchNo || id === Number(warehouseId)) ?? warehouses[0]
  return cartOf(carts, { type: 2, companyId, userId: 0, partnerId: Number(userId), warehouseId: warehouse.id })
}

/** The price of a unit, whatever has been agreed on in the cart. */
const priceOf = ({ partnerId }: Cart, { packs }: Goods, packId: number, { customers }: Model) =>
  find(packs, packId).levelPrices[find(customers, partnerId).levelId]

/** A unit as the cart holds it, or as it could come into it. */
function lineOf(cart: Cart, goods: Goods, packId: number, model: Model) {
  const held = cart.lines.find((line) => line.packId === packId)
  const price = priceOf(cart, goods, packId, model)
  return held ?? { goodsId: goods.id, packId, num: 0, price, activityNum: 0, activityPrice: 0, donateNum: 0 }
}

type Face = (goods: Goods, params: Params, model: Model) => Record<string, unknown>

function describe(goods: Goods, cart: Cart, params: Params, { remarks }: Model) {
  const { id: goodsId, goodsName, goodsCode, barcode, unit, packs, isSpecification } = goods
  return {
    goodsId,
    goodsName,
    goodsCode,
    barcode,
    unitStr: isSpecification ? null : packs.map((pack) => `${pack.factor}${unit}/${pack.unit}`).join('，'),
    subAmount: subAmountOf(cart.lines.filter((line) => line.goodsId === goodsId)),
    goodsRemark: remarks[remarkKey({ ...params, goodsId, type: 2 })] ?? null,
  }
}

/** What the list of goods calls `id`, the cart calls `packId`. */
const dockGoods =
  (lines: 'bucketInfoList' | 'goodsPackResDTOList', idName: 'packId' | 'id'): Face =>
  (goods, params, model) => {
    const cart = returnCart(params, model)
    return {
      ...describe(goods, cart, params, model),
      imageUrl: goods.imageUrl,
      goodsUnit: goods.unit,
      [lines]: goods.packs.map(({ id, unit, factor }) => {
        const { num, price: agreed } = lineOf(cart, goods, id, model)
        const price = idName === 'id' ? priceOf(cart, goods, id, model) : agreed
        const { isRefund, id: goodsId } = goods
        return { goodsId, [idName]: id, unitNo: unit, unitFactor: factor, goodsNum: num, goodsPrice: price, isRefund }
      }),
    }
  }

/** The specifications of some goods have one unit, and differ in their values. */
function aloneLines(goods: Goods, params: Params, model: Model) {
  const { id: goodsId, isSpecification, unit: common, packs } = goods
  return packs.map(({ id, unit, factor }) => {
    const { num, price } = lineOf(returnCart(params, model), goods, id, model)
    return {
      id,
      num,
      goodsId,
      isSpecification,
      goodsUnit: isSpecification ? common : unit,
      smallNameList: isSpecification ? [unit] : null,
      unitFactor: factor,
      goodsPrice: price.toFixed(2),
    }
  })
}

const aloneGoods: Face = (goods, params, model) => ({
  ...describe(goods, returnCart(params, model), params, model),
  goodsImageUrl: goods.imageUrl,
  isSpecification: goods.isSpecification,
  isRefund: goods.isRefund,
  [goods.isSpecification ? 'goodsSpecInfoList' : 'goodsPackInfoList']: aloneLines(goods, params, model).map(
    ({ id, num, ...line }) => ({ ...line, packId: id, refundNum: num }),
  ),
})

const aloneOffer: Face = (goods, params, model) => {
  const [list, idName] = goods.isSpecification
    ? ['goodsSpecificationInfoList', 'specificationId']
    : ['goodsPackInfoList', 'packId']
  const lines = aloneLines(goods, params, model).map(({ id, num, ...line }) => ({
    ...line,
    goodsPrice: priceOf(returnCart(params, model), goods, id, model).toFixed(2),
    [idName]: id,
    goodsNum: num,
  }))
  const { goodsUnit, goodsPrice } = lines[0]
  return {
    ...describe(goods, returnCart(params, model), params, model),
    goodsImgUrl: goods.imageUrl,
    isSpecification: goods.isSpecification,
    isRefund: goods.isRefund,
    goodsUnit,
    goodsPrice,
    [list]: lines,
  }
}

const dockOffer = dockGoods('goodsPackResDTOList', 'id')

const list =
  (face: Face): Answer =>
  (params, model) => {
    const cart = returnCart(params, model)
    const goods = pageOf(goodsIn(cart), params).map((id) => face(find(model.goods, id), params, model))
    return { list: goods, ...totalsOf(cart), commodityUnit: 3 }
  }

const totals: Answer = (params, model) => totalsOf(returnCart(params, model))

const remove: Answer = (params, model) => {
  const cart = returnCart(params, model)
  cart.lines = cart.lines.filter((line) => line.goodsId !== Number(params.goodsId))
}

const change: Answer = (params, model) => {
  const { goodsId, packId, refundNum, number = refundNum, refundPrice } = params
  const cart = returnCart(params, model)
  const line = lineOf(cart, find(model.goods, goodsId), Number(packId), model)
  Object.assign(line, { num: Number(number), price: Number(refundPrice) })
  if (!cart.lines.includes(line)) cart.lines.push(line)
}

const offered = (face: Face, params: Params, model: Model) =>
  pageOf(model.goods.filter(wanted(params, model)), params).map((goods) => face(goods, params, model))

/** Puts the goods with a bar code into the cart. An article number stands for all units, and its beginning for several goods. */
const scan =
  (face: Face): Answer =>
  (params, model) => {
    const { barcode } = params
    const cart = returnCart(params, model)
    for (const goods of model.goods) {
      const pack = goods.packs.find((one) => one.barcode === barcode)
      if (!pack) continue
      const line = lineOf(cart, goods, pack.id, model)
      line.num++
      if (!cart.lines.includes(line)) cart.lines.push(line)
      return
    }
    const found = model.goods.filter(({ goodsCode }) => goodsCode.startsWith(barcode))
    if (!found.length) throw new Refuse(400, '没有找到该商品')
    throw new Refuse(
      300,
      '请选择商品',
      found.map((goods) => ({ ...face(goods, params, model), packId: goods.packs.at(-1)!.id })),
    )
  }

/** Makes a refund order of what the app sent, and empties the cart. */
function create(params: Params, salesmanId: unknown, status: number, model: Model) {
  const { refundGoodsList, remark, warehouseId } = params
  if (!refundGoodsList) throw new Refuse(400, '请选择退货商品')
  const cart = returnCart(params, model)
  const id = model.refunds.at(-1)!.id + 3
  const time = stamp()
  const refund = {
    id,
    refundOrderNo: numberOf('TH', time, id),
    time,
    customerId: cart.partnerId,
    salesmanId: Number(salesmanId),
    warehouseId: Number(warehouseId),
    status,
    gmtReview: null,
    remark,
    lines: refundGoodsList.map((line: Params) => ({
      goodsId: Number(line.goodsId),
      packId: Number(line.packId),
      num: Number(line.refundNum),
      price: Number(line.refundPrice),
    })),
  }
  model.refunds.push(refund)
  cart.lines = []
  const { businessName } = find(model.customers, refund.customerId)
  return { refundNo: refund.refundOrderNo, businessName, amount: amountOf(refund) }
}

export const returns: Answers = {
  getRefundBucketInfoDock: list(dockGoods('bucketInfoList', 'packId')),
  getRefundBucketTotalDataInfo: totals,
  changeRefundBucketInfoDock: change,
  deleteRefundBucketDock: remove,
  scanAddRefundBucketInfoDock: scan(dockOffer),
  getValetReturnGoodsInfoDock: (params, model) => offered(dockOffer, params, model),
  addRefundOrderDock(params, model) {
    const { amount, ...order } = create(params, params.reviewId, 1, model)
    return { ...order, refundAmount: amount }
  },

  getRefundBucketInfoAlone: list(aloneGoods),
  getRefundBucketTotalDataInfoAlone: totals,
  changeRefundBucketInfoAlone: change,
  deleteRefundBucketInfoAlone: remove,
  scanAddRefundBucketInfoAlone: scan(aloneOffer),
  getValetReturnGoodsInfoAlone: (params, model) => ({ list: offered(aloneOffer, params, model) }),
  /** 1 puts the order on hold. */
  addRefundOrderAlone(params, model) {
    const { amount, ...order } = create(params, params.sysUserId, params.type === '1' ? 5 : 1, model)
    return { ...order, totalAmount: amount }
  },
}
