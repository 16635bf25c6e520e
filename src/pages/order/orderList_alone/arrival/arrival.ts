/** The goods of a purchase order have arrived: they are taken into stock at once, or after they were counted line by line. */
import { showToast } from 'vant'
import { userInfo } from '@/store/user'
import { ask, askReply } from '@/utils/ask'

export interface PurchaseLine {
  purchaseChildId: number
  goodsId: number
  packId: number
  isSpecification: boolean
  goodsName: string
  goodsImgUrl?: string
  goodsUnit: string
  /** Smallest units in this one, and their name. */
  unitFactor: number
  minUnit: string
  purchaseNum: number | string
  inWarehouseNum: number | string
  /** What is still to come. */
  notInNum: number | string
  inPrice: number | string
  purchasePrice: number | string
  subAmount?: number | string
  goodsRemark?: string
}

interface Purchase {
  sheetNo: string
  /** 2 waits for its goods, 4 has received some. */
  sheetStatus: number | string
  supplierId: number
  supplierName: string
  warehouseId: number
  warehouseName: string
  /** The buyer. */
  purchaseName: string
  remark?: string
  goodsInfoList: PurchaseLine[]
}

export const readOrder = (sheetNo?: string) =>
  ask<Purchase>('getPurchaseOrderDetailInfoAlone', { companyId: userInfo().companyId, sheetNo })

/** `what` has arrived: the lines, or all that was counted. */
export async function takeIntoStock({ sheetNo, supplierId, warehouseId, remark }: Purchase, what: object) {
  const { companyId, id } = userInfo()
  const key = { companyId, sysUserId: id, operId: id, warehouseId, supplierId, associatedNo: sheetNo }
  const { data } = await askReply('addInWarehouseOrderFromPurchaseAlone', { ...key, type: 1, remark, ...what })
  return data
}

let cutAt = Number.NEGATIVE_INFINITY
/** More than was ordered counts as what was ordered. */
export function capped(count: number, most: number) {
  if (count <= most) return count
  showToast('数量不能大于采购数量')
  cutAt = performance.now()
  return most
}
/** Whether the tap that has left the box would book a figure that the user hasn't seen yet. */
export const isUnseen = () => performance.now() - cutAt <= 300

/** A line whose goods are counted on arrival. */
export interface CheckedLine {
  id: number
  goodsId: number
  goodsName: string
  imgUrl?: string
  barcode: string
  goodsUnitOrSize: string
  /** In smallest units. */
  stockNum: number | string
  minGoodsUnit: string
  purchasePrice: number | string
  subAmount: number | string
  isShelve: boolean
  goodsUnit: string
  purchaseNum: number | string
  /** 1 to be counted; else it was. */
  purchaseStatus: number | string
  checkPurchaseNum?: number | string
}
