/** Packed goods for a customer: a delivery task until a driver has it, then a waybill. */

interface Container {
  id: number
  containerNo: string
  goodsTypeNum: number
  allGoodsNum: number
  containerChild?: { goodsName: string; goodsBarcode?: string; goodsNum: number; goodsUnit: string }[]
}

/** Fields that tasks and waybills have in common. */
export interface Packed {
  id: number
  deliveryAddr?: string
  userAddr?: string
  userPhone?: string
  orderRemark?: string
  goodsTypeNum: number
  allGoodsNum: number
  /** Describes the containers as text. */
  containerInfo?: string
  /** Only on the detail screens. */
  allContainerNum?: number
  containerMapList?: Container[]
}

/** The fields of a card that both lists share. */
export const cardOf = (packed: Packed) => ({
  contact: packed.userPhone,
  person: `共${packed.goodsTypeNum ?? 0}种${packed.allGoodsNum ?? 0}件商品`,
  notes: [
    `发货地址：${packed.deliveryAddr || '--'}`,
    `收货地址：${packed.userAddr || '--'}`,
    `备注：${packed.orderRemark || '--'}`,
  ],
})
