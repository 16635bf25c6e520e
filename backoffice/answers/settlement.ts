import { bucketIdOf, type CartLine, goodsIn, totalsOf } from '../model/carts.ts'
import { homeAddress } from '../model/customers.ts'
import { documentNames } from '../model/goods.ts'
import { amountOf, type Order, withIds } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { documentNumber, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params } from '../reply.ts'
import { payOrder } from './receivables.ts'
import { remarkKey, valetCart } from './valetOrder.ts'

const total = (list: number[]) => cents(list.reduce((sum, amount) => sum + amount, 0))

/** A unit of goods, under all field names that the app reads. */
export function describe({ goods: all }: Model, goodsId: number, packId: number) {
  const { goodsName, goodsCode, barcode, imageUrl, isSpecification, packs } = findById(all, goodsId)
  const { unit, factor } = findById(packs, packId)
  return {
    id: bucketIdOf({ packId }),
    goodsId,
    packId,
    goodsName,
    goodsCode,
    barcode,
    imageUrl,
    goodsImgUrl: imageUrl,
    unitNo: unit,
    goodsUnit: unit,
    unitFactor: factor,
    isSpecification: String(Number(isSpecification)),
  }
}

/** A unit of goods in a document, in which variants have the common unit. */
export function describeInDocument(model: Model, goodsId: number, packId: number) {
  const names = documentNames(findById(model.goods, goodsId), packId)
  return { ...describe(model, goodsId, packId), ...names, unitNo: names.goodsUnit }
}

/** Splits a cart line into up to three order lines: normal price, special price, free. */
function linesOf(line: CartLine, params: Params, model: Model) {
  const { activity, gift } = findById(model.goods, line.goodsId)
  const parts = [
    { goodsType: 1, num: line.num, goodsPrice: line.price, promotionId: gift?.promotionId },
    { goodsType: 2, num: line.activityNum, goodsPrice: line.activityPrice, activityId: activity?.id },
    { goodsType: 3, num: line.donateNum, goodsPrice: 0 },
  ]
  return parts
    .filter(({ num }) => num)
    .map(({ num, ...part }) => ({
      ...describe(model, line.goodsId, line.packId),
      ...part,
      goodsNum: num,
      goodsNumber: num,
      subAmount: cents(num * part.goodsPrice),
      goodsRemark: model.remarks[remarkKey({ ...params, goodsId: line.goodsId, type: 1 })],
    }))
}

function summary(params: Params, model: Model) {
  const { cart } = valetCart(params, model)
  const lines = cart.lines.flatMap((line) => linesOf(line, params, model))
  const gifts = lines.filter((line) => line.goodsType === 3)
  const goods = goodsIn(cart).map((id) => {
    const { imageUrl } = findById(model.goods, id)
    return { imageUrl, goodsImgUrl: imageUrl }
  })
  return { cart, lines, gifts, goods, ...totalsOf(cart) }
}

/** Promotions: free goods for buying enough of some products, 20 off from 500, and a present from 1000. */
function promotionsFor({ goodsPromotionInfoList = [], totalAmount }: Params, model: Model) {
  const present = model.goods.find(({ goodsName }) => goodsName.includes('定制保温杯'))!
  return {
    discount: totalAmount >= 500 ? 20 : 0,
    presents: totalAmount >= 1000 ? [describe(model, present.id, present.packs[0].id)] : [],
    gifts: goodsPromotionInfoList.flatMap(({ promotionId, goodsNum, buyNum = goodsNum }: Params) => {
      const { id, packs, gift } = model.goods.find((item) => item.gift?.promotionId === Number(promotionId))!
      const freeGoods = {
        ...describe(model, id, packs[0].id),
        promotionId,
        givenNum: gift!.num,
        goodsNumber: gift!.num,
      }
      return buyNum >= gift!.from ? [freeGoods] : []
    }),
  }
}

/** Creates an order from the lines that the app sends, and empties the cart. */
function create(params: Params, lines: Params[], discounts: unknown[], remark: string, model: Model) {
  const { customer, cart } = valetCart(params, model)
  if (!cart.lines.length) throw new ErrorReply(400, '购物车中没有商品')
  const id = model.orders.at(-1)!.id + 1
  const time = formatTime()
  const order: Order = {
    id,
    sheetNo: documentNumber('XS', time, id),
    time,
    customerId: customer.id,
    salesmanId: cart.userId,
    warehouseId: cart.warehouseId,
    source: 1,
    status: 1,
    isAccepted: false,
    payWay: 1,
    address:
      findById(customer.addresses, params.addrId ?? params.sendAddrId) ??
      customer.addresses[0] ??
      homeAddress(customer),
    remark,
    lines: withIds(
      id,
      lines.map(({ goodsId, packId, orderNum, price }) => ({
        goodsId: Number(goodsId),
        packId: Number(packId),
        num: Number(orderNum),
        price: Number(price),
        isGift: !(price > 0),
        outNum: 0,
      })),
    ),
    discount: total(discounts.map(Number)),
    payments: [],
    refunded: 0,
    isStopped: false,
  }
  model.orders.push(order)
  cart.lines = []
  const orderInfo = {
    id,
    sheetNo: order.sheetNo,
    userId: customer.id,
    userName: customer.businessName,
    businessName: customer.businessName,
    receivingName: customer.businessName,
    totalAmount: Number(params.totalAmount),
    payAmount: amountOf(order),
    gmtCreate: time,
    remark,
  }
  return { orderInfo, gmtOrder: time }
}

const isExpired = ({ goodsId, activityNum }: CartLine, model: Model) =>
  activityNum > 0 && !findById(model.goods, goodsId).activity?.isValid

export const settlement: Answers = {
  getSubmitNewValetOrderGoodsInfoDetail(params, model) {
    const { lines, gifts, goods, typeCount, totalNum } = summary(params, model)
    return {
      list: goods,
      detailList: lines
        .filter((line) => line.goodsType !== 3)
        .map(({ packId: id, ...line }, index) => ({ ...line, id, sort: index + 1 })),
      donateList: gifts.map((gift) => ({ ...gift, donateNum: gift.goodsNum, promotionId: undefined })),
      goodsVarietyNum: typeCount,
      goodsAllNum: totalNum,
      donateGoodsAllNum: total(gifts.map((gift) => gift.goodsNum)),
    }
  },
  getNewValetOrderDiscount(params, model) {
    const { discount, presents, gifts } = promotionsFor(params, model)
    return {
      goodsPromotion: gifts.length
        ? {
            givenThingList: gifts.map((gift: Params) => ({
              ...gift,
              goodsOrOrderPromotionType: 1,
              goodsPromotionRuleId: 1,
            })),
          }
        : undefined,
      orderPromotion: discount ? {} : undefined,
      newValetOrderPromotionGoodsInfoResDTOS: presents.map(({ packId: goodsPackId, ...present }) => ({
        ...present,
        goodsPackId,
        promotionId: 60001,
        promotionRuleId: 1,
        givenNum: 1,
      })),
      totalDiscountAmount: discount,
      orderPromotionAmount: discount,
      goodsPromotionAmount: 0,
    }
  },
  newValetOrderDock(params, model) {
    const { goodsInfoList, donateGoodsList = [], memo } = params
    const lines = [
      ...goodsInfoList.map((line: Params) => ({ ...line, price: line.goodsPrice })),
      ...donateGoodsList.map((gift: Params) => ({ ...gift, price: 0 })),
    ]
    const { orderDiscountAmount, goodsDiscountAmount, businessDiscountAmount } = params
    return create(params, lines, [orderDiscountAmount, goodsDiscountAmount, businessDiscountAmount], memo, model)
  },

  getSubmitValetOrderGoodsInfoAlone(params, model) {
    const { cart, lines, gifts, goods, ...totals } = summary(params, model)
    const expired = cart.lines.filter((line) => isExpired(line, model))
    if (expired.length) throw new ErrorReply(300, '购物车中包含失效商品', expired.map(bucketIdOf))
    return { ...totals, orderPromoTotalAmt: totals.totalAmount, goodsList: goods, donateList: gifts, detaillist: lines }
  },
  deleteValetBucketInfoAlone({ bucketIdList }, { carts }) {
    for (const cart of carts) cart.lines = cart.lines.filter((line) => !bucketIdList.includes(String(bucketIdOf(line))))
  },
  getValetOrderDiscountInfoAlone(params, model) {
    const { discount, presents, gifts } = promotionsFor(params, model)
    return {
      goodsPromotionDonateGoodsInfoList: gifts,
      orderPromotionDonateGoodsInfo: presents.map((present) => ({ ...present, promotionId: 60001, goodsNumber: 1 })),
      goodsPromotionDiscount: 0,
      orderDiscount: discount,
    }
  },
  valetOrderNewAlone(params, model) {
    const lines = params.goodsInfoList.map((line: Params) => ({ ...line, price: line.unitPrice }))
    const { orderPromotionAmount, goodsPromotionAmount, businessDiscountAmount, remark } = params
    return create(params, lines, [orderPromotionAmount, goodsPromotionAmount, businessDiscountAmount], remark, model)
  },

  getReceivePaymentTypeList: (_, { paymentTypes }) => ({ list: paymentTypes }),
  carOrderPay(params, model) {
    const { payType: payWay } = findById(model.paymentTypes, params.receivePaymentTypeId)
    return payOrder({ ...params, payWay }, model)
  },

  getHbPayCodeUrlAlone: ({ orderNo, amount, payWay }) => ({
    codeUrl: `https://pay.example.com/scan?order=${orderNo}&amount=${amount}&way=${payWay}`,
    sToken: `T${orderNo}`,
    payincId: String(Date.now()),
    custFlow: `F${orderNo}`,
    sHbNo: `H${orderNo}`,
    operDate: formatTime(),
    sheet_no: `P${orderNo}`,
  }),
  /** The payment succeeds after 20 seconds. */
  getPayResultAlone({ orderNo: sheetNo, payAmount: amount, payincId, ...params }, model) {
    if (Date.now() - Number(payincId) < 20_000) throw new ErrorReply(300, '等待付款')
    return payOrder({ ...params, sheetNo, amount }, model)
  },
  closePayOrder() {},
  vprePay: ({ orderId, money }) => ({ code_url: `https://bank.example.com/pay?order=${orderId}&money=${money}` }),
}
