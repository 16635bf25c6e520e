import { type Cart, describeGoods, findLine, getCart, goodsIn, totalsOf } from '../model/carts.ts'
import type { Customer } from '../model/customers.ts'
import { type Goods, priceFor, stockOf } from '../model/goods.ts'
import { countPieces } from '../model/orders.ts'
import { cents, roundQuantity } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, findById, type Params, pageOf } from '../reply.ts'

export function valetCart(params: Params, { carts, customers, warehouses }: Model) {
  const { companyId, userId, branchNo, warehouseId, interceptSysUserId, sortingSheetNo } = params
  const warehouse = warehouses.find(({ id, no }) => no === branchNo || id === Number(warehouseId)) ?? warehouses[0]
  const customer = findById(customers, userId)
  const key = { companyId, partnerId: customer.id, warehouseId: warehouse.id }
  // All pickers of a picking order share one cart.
  const owner = sortingSheetNo
    ? { type: 5, userId: 0, sortingSheetNo }
    : { type: 1, userId: Number(interceptSysUserId) }
  return { customer, cart: getCart(carts, { ...owner, ...key } as Cart) }
}

/** `hasOnePrice`: for connected companies, the special price replaces the normal one. */
export function lineOf(cart: Cart, customer: Customer, goods: Goods, packId: number, hasOnePrice = false) {
  const normal = priceFor(findById(goods.packs, packId), customer.levelId)
  const special = goods.activity ? cents(normal * goods.activity.discount) : 0
  const price = hasOnePrice && goods.activity?.isValid ? special : normal
  return findLine(cart, goods.id, packId, price, special)
}

export const remarkKey = ({ userId, goodsId, type, branchNo, warehouseNo = branchNo, warehouseId }: Params) =>
  [userId, goodsId, type, warehouseNo ?? warehouseId].join()

const readRemark: Answer = (params, { remarks }) => remarks[remarkKey(params)] ?? ''
const saveRemark: Answer = (params, { remarks }) => {
  remarks[remarkKey(params)] = params.remark
}

/** The minimum order rule for the customer's price level. */
export const ruleOf = ({ rules, lessFlag, lessLimit }: Goods, { levelId }: Customer) =>
  rules[levelId] ?? { lessFlag, lessLimit }

const describe = (goods: Goods, cart: Cart, params: Params, model: Model) => ({
  ...describeGoods(goods, cart),
  ...ruleOf(goods, valetCart(params, model).customer),
  goodsRemark: readRemark({ ...params, goodsId: goods.id, type: 1 }, model, () => undefined),
})

export function dockGoods(goods: Goods, params: Params, model: Model) {
  const { customer, cart } = valetCart(params, model)
  return {
    ...describe(goods, cart, params, model),
    goodsNum: countPieces(cart.lines.filter((line) => line.goodsId === goods.id)),
    imageUrl: goods.imageUrl,
    minGoodsUnit: goods.unit,
    isSupportVirtual: !goods.supportNegative,
    goodsStock: stockOf(goods, cart.warehouseId),
    newBucketGoodsPackResDTOList: goods.packs.map(({ id, unit, factor }) => {
      const line = lineOf(cart, customer, goods, id, true)
      return {
        goodsId: goods.id,
        packId: id,
        unitNo: unit,
        packNum: factor,
        goodsNum: line.num,
        donateNum: line.donateNum,
        goodsPrice: line.price.toFixed(2),
        isDonate: line.donateNum > 0,
        isActivity: !!goods.activity?.isValid,
        activityId: goods.activity?.id,
        isHave: cart.lines.includes(line),
        isPromo: !!goods.gift,
        promotionId: goods.gift?.promotionId,
      }
    }),
  }
}

export function aloneGoods(goods: Goods, params: Params, model: Model) {
  const { customer, cart } = valetCart(params, model)
  const { activity, isSpecification, supportNegative } = goods
  const lines = goods.packs.map(({ id, unit, factor, stock }) => {
    const line = lineOf(cart, customer, goods, id)
    return {
      goodsId: goods.id,
      [isSpecification ? 'specificationId' : 'packId']: id,
      goodsUnit: unit,
      unitFactor: factor,
      goodsStock: stock[cart.warehouseId],
      goodsNum: roundQuantity(line.num + line.activityNum),
      normalNum: line.num,
      activityNum: line.activityNum,
      donateNum: line.donateNum,
      goodsPrice: line.price.toFixed(2),
      normalPrice: line.price,
      activityPrice: line.activityPrice.toFixed(2),
      isActivity: !!activity,
      isValid: !!activity?.isValid,
      activityId: activity?.id,
      isLimit: !!activity?.userLimit,
      userLimit: activity?.userLimit,
      promotionId: goods.gift?.promotionId,
      isHave: cart.lines.includes(line),
    }
  })
  return {
    ...describe(goods, cart, params, model),
    goodsImgUrl: goods.imageUrl,
    minUnit: goods.unit,
    isSpecification,
    supportNegative,
    allGoodsStock: stockOf(goods, cart.warehouseId),
    allGoodsNum: roundQuantity(lines.reduce((sum, line) => sum + line.goodsNum + line.donateNum, 0)),
    goodsPackInfoList: isSpecification ? [] : lines,
    goodsSpecificationInfoList: isSpecification ? lines : [],
  }
}

/** The goods in the cart, in the order they were added. */
const list =
  (format: (goods: Goods, params: Params, model: Model) => object): Answer =>
  (params, model) => {
    const { cart } = valetCart(params, model)
    return {
      list: pageOf(goodsIn(cart), params).map((id) => format(findById(model.goods, id), params, model)),
      ...totalsOf(cart),
      commodityUnit: 1,
    }
  }

const totals: Answer = (params, model) => totalsOf(valetCart(params, model).cart)

const remove: Answer = (params, model) => {
  const { cart } = valetCart(params, model)
  cart.lines = cart.lines.filter((line) => line.goodsId !== Number(params.goodsId))
}

export const valetOrder: Answers = {
  getNewValetOrderBucketList: list(dockGoods),
  getNewValetOrderBucketListSummary: totals,
  deleteNewValetOrderBucket: remove,
  updateNewValetOrderBucketNum(params, model) {
    const { customer, cart } = valetCart(params, model)
    const line = lineOf(cart, customer, findById(model.goods, params.goodsId), Number(params.packId), true)
    if (params.isDonate === 'true') line.donateNum = Number(params.goodsNum)
    else Object.assign(line, { num: Number(params.goodsNum), price: Number(params.goodsPrice) })
    if (!cart.lines.includes(line)) cart.lines.push(line)
  },

  getValetOrderBucketInfoAlone: list(aloneGoods),
  getValetOrderBucketTotalInfoAlone: totals,
  deleteValetOrderBucketInfoAlone: remove,
  /** How many the customer can buy at the special price; 0 means no limit. */
  getActivityGoodsLeftLimitAlone: ({ goodsId }, model) => findById(model.goods, goodsId)?.activity?.userLimit ?? 0,
  updateValetOrderBucketInfoAlone(params, model) {
    const { customer, cart } = valetCart(params, model)
    const goods = findById(model.goods, params.goodsId)
    const line = lineOf(cart, customer, goods, Number(params.packId))
    const isSpecial = params.goodsType === '2'
    const goodsNum = Number(params.goodsNum)
    if (params.isDonate === 'true') line.donateNum = goodsNum
    else Object.assign(line, { price: Number(params.goodsPrice), activityPrice: Number(params.activityPrice) })
    if (params.changeType === '2' && params.isDonate === 'false') {
      // Above the limit, the normal price applies.
      const limit = goods.activity?.userLimit || goodsNum
      if (isSpecial) line.activityNum = Math.min(goodsNum - (params.fromType === '2' ? 0 : line.num), limit)
      line.num = roundQuantity(goodsNum - line.activityNum)
    }
    if (!cart.lines.includes(line)) cart.lines.push(line)
    return [aloneGoods(goods, params, model)]
  },

  getGoodsRemarkInfoDock: readRemark,
  addGoodsRemarkInfoDock: saveRemark,
  getGoodsRemarkInfoAlone: readRemark,
  addGoodsRemarkAlone: saveRemark,
}
