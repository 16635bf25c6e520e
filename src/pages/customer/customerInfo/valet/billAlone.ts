/** Calculates the settlement of a valet order in a standalone company. */
import { toCents, toYuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import type { Gift, PricedCart } from './settlement'

interface Line {
  goodsId: number
  packId: number
  goodsUnit: string
  unitFactor: number
  /** "0": a unit, "1": a variant. */
  isSpecification?: string
  goodsNumber?: number
  promotionId?: number
}

interface OrderLine extends Line {
  goodsPrice: number
  goodsType: number
  activityId?: number
  goodsRemark?: string
  subAmount: number
}

interface GiftLine extends Line {
  goodsName: string
  goodsImgUrl?: string
  unitNo?: string
}

export interface AloneSummary {
  goodsList?: { goodsImgUrl?: string }[]
  typeCount?: number
  totalNum?: number
  totalAmount?: number
  /** The amount to which order promotions apply. */
  orderPromoTotalAmt: number
  donateList?: GiftLine[]
  detaillist?: OrderLine[]
}

interface AloneDiscount {
  goodsPromotionDonateGoodsInfoList?: GiftLine[]
  orderPromotionDonateGoodsInfo?: GiftLine[]
  goodsPromotionDiscount?: number
  orderDiscount?: number
}

const isUnit = ({ isSpecification }: Line) => String(isSpecification) === '0'

const unitNames: Record<string, string> = { 0: '单位：', 1: '规格：' }

function giftsOf(lines: GiftLine[], tag: Gift['tag']) {
  return lines.map((line): Gift => {
    const unitName = unitNames[String(line.isSpecification)]
    return {
      picture: line.goodsImgUrl,
      name: line.goodsName,
      unit: unitName ? phrase`${unitName}${line.unitNo || line.goodsUnit}` : '',
      num: line.goodsNumber ?? 1,
      tag,
    }
  })
}

const toOrderLine = (line: Line) => ({
  goodsId: line.goodsId,
  packId: line.packId,
  goodsUnit: line.goodsUnit,
  unitFactor: isUnit(line) ? line.unitFactor : 1,
  orderNum: line.goodsNumber ?? 1,
  promotionId: line.promotionId,
  isSpecification: !isUnit(line),
})

/** Promotion gifts become order lines with price 0. Gifts added by the salesman are already lines of the cart. */
export function aloneBill(summary: AloneSummary, discount: AloneDiscount): PricedCart {
  const { totalAmount } = summary
  const { goodsPromotionDiscount, orderDiscount } = discount
  const lines = summary.detaillist ?? []
  const ownGifts = summary.donateList ?? []
  const goodsGifts = discount.goodsPromotionDonateGoodsInfoList ?? []
  const orderGifts = discount.orderPromotionDonateGoodsInfo ?? []
  const total = toCents(totalAmount)
  const standard = total - toCents(goodsPromotionDiscount) - toCents(orderDiscount)
  return {
    kinds: summary.typeCount ?? 0,
    pieces: summary.totalNum ?? 0,
    pictures: (summary.goodsList ?? []).map((goods) => goods.goodsImgUrl),
    gifts: [...giftsOf(ownGifts, '手动新增'), ...giftsOf(goodsGifts, '商品促销'), ...giftsOf(orderGifts, '订单促销')],
    hasOwnGifts: ownGifts.length > 0,
    total,
    standard,
    toOrder: ({ price, address, remark }) => ({
      addrId: address?.id,
      userAddr: address?.detailAddr,
      userName: address?.name,
      userPhone: address?.phone,
      orderPromotionAmount: orderDiscount,
      goodsPromotionAmount: goodsPromotionDiscount,
      businessDiscountAmount: toYuan(standard - price),
      totalAmount,
      remark,
      goodsInfoList: [
        ...lines
          .filter((line) => Number(line.goodsNumber) > 0)
          .map((line) => ({
            ...toOrderLine(line),
            unitPrice: line.goodsPrice,
            goodsType: line.goodsType,
            activityId: line.activityId,
            goodsRemark: line.goodsRemark,
          })),
        ...[...goodsGifts, ...orderGifts].map((line) => ({
          ...toOrderLine(line),
          unitPrice: 0,
          goodsType: 3,
          activityId: '',
          goodsRemark: '',
        })),
      ],
      sourceType: 4,
    }),
  }
}
