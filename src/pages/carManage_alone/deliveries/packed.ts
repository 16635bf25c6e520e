/** What is packed for a customer. A driver who has it knows it as a waybill, before that it is a task. */
import { phrase } from '@/utils/util'

interface Container {
  id: number
  containerNo: string
  goodsTypeNum: number
  allGoodsNum: number
  containerChild?: { goodsName: string; goodsBarcode?: string; goodsNum: number; goodsUnit: string }[]
}

/** What lists and details of both read. */
export interface Packed {
  id: number
  deliveryAddr?: string
  userAddr?: string
  userPhone?: string
  orderRemark?: string
  goodsTypeNum: number
  allGoodsNum: number
  /** In words. */
  containerInfo?: string
  /** Only the details have these. */
  allContainerNum?: number
  containerMapList?: Container[]
}

/** What both lists say alike. */
export const cardOf = (packed: Packed) => ({
  contact: packed.userPhone,
  person: phrase`共${packed.goodsTypeNum}种${packed.allGoodsNum}件商品`,
  notes: [
    `发货地址：${packed.deliveryAddr || '--'}`,
    `收货地址：${packed.userAddr || '--'}`,
    `备注：${packed.orderRemark || '--'}`,
  ],
})
