/** Calculates the settlement of a valet order in a connected company. */
import { toCents, toYuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import type { Gift, PricedCart } from './settlement'

interface OrderLine {
  /** Id of the unit. */
  id: number
  goodsId: number
  goodsNum: number
  goodsType: number
  goodsPrice: number
  activityId?: number
  goodsRemark?: string
  sort?: number
  promotionId?: number
}

interface GiftLine {
  goodsId: number
  goodsName: string
  imageUrl?: string
  unitNo?: string
  goodsUnit?: string
  /** Gifts added by the salesman have `donateNum` and `packId`, promotion gifts have `givenNum` and `goodsPackId`. */
  donateNum?: number
  givenNum?: number
  packId?: number
  goodsPackId?: number
  /** 1: goods promotion; otherwise order promotion. */
  goodsOrOrderPromotionType?: number
  promotionId?: number
  goodsPromotionRuleId?: number
  promotionRuleId?: number
  donateGoodsList?: unknown
  satisfyRuleNum?: number
  goodsRemark?: string
  sort?: number
}

export interface DockSummary {
  goodsVarietyNum?: number
  goodsAllNum?: number
  donateGoodsAllNum?: number
  list?: { imageUrl?: string }[]
  detailList?: OrderLine[]
  donateList?: GiftLine[]
}

export interface DockDiscount {
  newValetOrderPromotionGoodsInfoResDTOS?: GiftLine[]
  goodsPromotion?: { givenThingList?: GiftLine[] }
  orderPromotion?: object
  totalDiscountAmount?: number
  orderPromotionAmount?: number
  goodsPromotionAmount?: number
}

const isGoodsPromotion = (gift: GiftLine) => gift.goodsOrOrderPromotionType === 1

function tagOf(gift: GiftLine): Gift['tag'] {
  if (!gift.promotionId) return '手动新增'
  return isGoodsPromotion(gift) ? '商品促销' : '订单促销'
}

export function dockBill(totalAmount: number, summary: DockSummary, discount: DockDiscount): PricedCart {
  const lines = summary.detailList ?? []
  const ownGifts = summary.donateList ?? []
  const promotionGifts = [
    ...(discount.newValetOrderPromotionGoodsInfoResDTOS ?? []),
    ...(discount.goodsPromotion?.givenThingList ?? []),
  ]
  const gifts = [...ownGifts, ...promotionGifts]
  const total = toCents(totalAmount)
  const standard = total - toCents(discount.totalDiscountAmount)
  return {
    kinds: summary.goodsVarietyNum ?? 0,
    pieces: summary.goodsAllNum ?? 0,
    pictures: (summary.list ?? []).map((goods) => goods.imageUrl),
    gifts: gifts.map((gift) => ({
      picture: gift.imageUrl,
      name: gift.goodsName,
      unit: phrase`规格：${gift.unitNo || gift.goodsUnit}`,
      num: gift.donateNum || gift.givenNum || 0,
      tag: tagOf(gift),
    })),
    hasOwnGifts: ownGifts.length > 0,
    giftNote: [
      summary.donateGoodsAllNum ? `(手动新增${ownGifts.length}件)` : '',
      promotionGifts.length ? `(活动促销${promotionGifts.length}件)` : '',
    ].join(''),
    total,
    standard,
    toOrder: ({ price, address, remark }) => ({
      sendAddr: address?.detailAddr,
      orderDiscountAmount: discount.orderPromotionAmount,
      goodsDiscountAmount: discount.goodsPromotionAmount,
      totalAmount,
      businessDiscountAmount: price < standard ? toYuan(standard - price) : 0,
      memo: remark,
      sendAddrId: address?.id,
      goodsInfoList: lines
        .filter((line) => Number(line.goodsNum) > 0)
        .map((line) => ({
          goodsId: line.goodsId,
          orderNum: line.goodsNum,
          goodsType: line.goodsType,
          activityId: line.activityId,
          packId: line.id,
          goodsMemo: line.goodsRemark,
          goodsPrice: line.goodsPrice,
          sort: line.sort,
          promotionId: line.promotionId,
        })),
      donateGoodsList: gifts.map((gift, index) => ({
        goodsId: gift.goodsId,
        orderNum: gift.donateNum || gift.givenNum,
        packId: gift.packId ?? gift.goodsPackId,
        satisfyRuleAmount: gift.donateGoodsList,
        satisfyRuleNum: gift.satisfyRuleNum,
        promotionRuleId: isGoodsPromotion(gift) ? gift.goodsPromotionRuleId : gift.promotionRuleId,
        goodsPromotionId: isGoodsPromotion(gift) ? gift.promotionId : '',
        orderPromotionId: isGoodsPromotion(gift) ? '' : gift.promotionId,
        goodsRemark: gift.goodsRemark,
        sort: gift.sort ?? ownGifts.length + lines.length + index + (ownGifts.length ? 0 : 1),
      })),
    }),
  }
}
