import { type Cart, describeGoods, findLine, getCart, goodsIn, totalsOf } from '../model/carts.ts'
import { type Goods, priceFor } from '../model/goods.ts'
import { amountOf } from '../model/orders.ts'
import { documentNumber, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'
import { remarkKey } from './valetOrder.ts'

/** All users share one return cart per customer and warehouse. */
function returnCart({ companyId, userId, branchNo, warehouseId }: Params, { carts, warehouses }: Model) {
  const warehouse = warehouses.find(({ id, no }) => no === branchNo || id === Number(warehouseId)) ?? warehouses[0]
  return getCart(carts, { type: 2, companyId, userId: 0, partnerId: Number(userId), warehouseId: warehouse.id })
}

/** The customer's normal price of a unit, not the price in the cart. */
const priceOf = ({ partnerId }: Cart, { packs }: Goods, packId: number, { customers }: Model) =>
  priceFor(findById(packs, packId), findById(customers, partnerId).levelId)

const lineOf = (cart: Cart, goods: Goods, packId: number, model: Model) =>
  findLine(cart, goods.id, packId, priceOf(cart, goods, packId, model))

type GoodsFormatter = (goods: Goods, params: Params, model: Model) => Record<string, unknown>

const describe = (goods: Goods, cart: Cart, params: Params, { remarks }: Model) => ({
  ...describeGoods(goods, cart),
  goodsRemark: remarks[remarkKey({ ...params, goodsId: goods.id, type: 2 })] ?? null,
})

/** The unit's id is called `packId` in the cart and `id` in the goods list. */
const dockGoods =
  (lines: 'bucketInfoList' | 'goodsPackResDTOList', idName: 'packId' | 'id'): GoodsFormatter =>
  (goods, params, model) => {
    const cart = returnCart(params, model)
    return {
      ...describe(goods, cart, params, model),
      imageUrl: goods.imageUrl,
      goodsUnit: goods.unit,
      [lines]: goods.packs.map(({ id, unit, factor }) => {
        const { num, price: cartPrice } = lineOf(cart, goods, id, model)
        const price = idName === 'id' ? priceOf(cart, goods, id, model) : cartPrice
        const { isRefund, id: goodsId } = goods
        return { goodsId, [idName]: id, unitNo: unit, unitFactor: factor, goodsNum: num, goodsPrice: price, isRefund }
      }),
    }
  }

/** Variants share the unit of their goods and differ in `smallNameList`. */
function aloneLines(goods: Goods, params: Params, model: Model) {
  const { id: goodsId, isSpecification, unit: commonUnit, packs } = goods
  return packs.map(({ id, unit, factor }) => {
    const { num, price } = lineOf(returnCart(params, model), goods, id, model)
    return {
      id,
      num,
      goodsId,
      isSpecification,
      goodsUnit: isSpecification ? commonUnit : unit,
      smallNameList: isSpecification ? [unit] : null,
      unitFactor: factor,
      goodsPrice: price.toFixed(2),
    }
  })
}

const aloneGoods: GoodsFormatter = (goods, params, model) => ({
  ...describe(goods, returnCart(params, model), params, model),
  goodsImageUrl: goods.imageUrl,
  isSpecification: goods.isSpecification,
  isRefund: goods.isRefund,
  [goods.isSpecification ? 'goodsSpecInfoList' : 'goodsPackInfoList']: aloneLines(goods, params, model).map(
    ({ id, num, ...line }) => ({ ...line, packId: id, refundNum: num }),
  ),
})

const aloneOffer: GoodsFormatter = (goods, params, model) => {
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
  (format: GoodsFormatter): Answer =>
  (params, model) => {
    const cart = returnCart(params, model)
    const goods = pageOf(goodsIn(cart), params).map((id) => format(findById(model.goods, id), params, model))
    return { list: goods, ...totalsOf(cart), commodityUnit: 3 }
  }

const totals: Answer = (params, model) => totalsOf(returnCart(params, model))

const remove: Answer = (params, model) => {
  const cart = returnCart(params, model)
  cart.lines = cart.lines.filter((line) => line.goodsId !== Number(params.goodsId))
}

function checkReturnable({ isRefund }: Goods) {
  if (!isRefund) throw new ErrorReply(400, '该商品不可退货')
}

const change: Answer = (params, model) => {
  const { goodsId, packId, refundNum, number = refundNum, refundPrice } = params
  const cart = returnCart(params, model)
  const goods = findById(model.goods, goodsId)
  checkReturnable(goods)
  const line = lineOf(cart, goods, Number(packId), model)
  Object.assign(line, { num: Number(number), price: Number(refundPrice) })
  if (!cart.lines.includes(line)) cart.lines.push(line)
}

function searchGoods(format: GoodsFormatter, params: Params, model: Model) {
  const isMatch = goodsFilter(params, model)
  const matches = model.goods.filter((goods) => goods.isRefund && isMatch(goods))
  return pageOf(matches, params).map((goods) => format(goods, params, model))
}

/** Adds the goods with a barcode to the cart. For the start of an article number, the user chooses (status 300). */
const scan =
  (format: GoodsFormatter): Answer =>
  (params, model) => {
    const { barcode } = params
    const cart = returnCart(params, model)
    for (const goods of model.goods) {
      const pack = goods.packs.find((row) => row.barcode === barcode)
      if (!pack) continue
      checkReturnable(goods)
      const line = lineOf(cart, goods, pack.id, model)
      line.num++
      if (!cart.lines.includes(line)) cart.lines.push(line)
      return
    }
    const matches = model.goods.filter(({ goodsCode, isRefund }) => isRefund && goodsCode.startsWith(barcode))
    if (!matches.length) throw new ErrorReply(400, '没有找到该商品')
    throw new ErrorReply(
      300,
      '请选择商品',
      matches.map((goods) => ({ ...format(goods, params, model), packId: goods.packs.at(-1)!.id })),
    )
  }

/** Creates a return and empties the cart. */
function create(params: Params, salesmanId: unknown, status: number, model: Model) {
  const { refundGoodsList, remark, warehouseId } = params
  if (!refundGoodsList) throw new ErrorReply(400, '请选择退货商品')
  const cart = returnCart(params, model)
  const id = model.refunds.at(-1)!.id + 3
  const time = formatTime()
  const refund = {
    id,
    refundOrderNo: documentNumber('TH', time, id),
    time,
    customerId: cart.partnerId,
    salesmanId: Number(salesmanId),
    warehouseId: Number(warehouseId),
    status,
    gmtReview: undefined,
    reviewerId: undefined,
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
  const { businessName } = findById(model.customers, refund.customerId)
  return { refundNo: refund.refundOrderNo, businessName, amount: amountOf(refund) }
}

export const returns: Answers = {
  getRefundBucketInfoDock: list(dockGoods('bucketInfoList', 'packId')),
  getRefundBucketTotalDataInfo: totals,
  changeRefundBucketInfoDock: change,
  deleteRefundBucketDock: remove,
  scanAddRefundBucketInfoDock: scan(dockOffer),
  getValetReturnGoodsInfoDock: (params, model) => searchGoods(dockOffer, params, model),
  addRefundOrderDock(params, model) {
    const { amount, ...order } = create(params, params.reviewId, 1, model)
    return { ...order, refundAmount: amount }
  },

  getRefundBucketInfoAlone: list(aloneGoods),
  getRefundBucketTotalDataInfoAlone: totals,
  changeRefundBucketInfoAlone: change,
  deleteRefundBucketInfoAlone: remove,
  scanAddRefundBucketInfoAlone: scan(aloneOffer),
  getValetReturnGoodsInfoAlone: (params, model) => ({ list: searchGoods(aloneOffer, params, model) }),
  /** `type` 1 puts the return on hold. */
  addRefundOrderAlone(params, model) {
    const { amount, ...order } = create(params, params.sysUserId, params.type === '1' ? 5 : 1, model)
    return { ...order, totalAmount: amount }
  },
}
