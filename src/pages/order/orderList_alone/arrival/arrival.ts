/** Goods receipt for a purchase order: directly, or after every line has been counted. */
import { showToast } from 'vant'
import { request, requestReply } from '@/service/api'
import { noteReplacedNumber } from '@/shell/keyboard'
import { write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { roundQuantity } from '@/trade/cart/quantity'

export interface PurchaseLine {
  purchaseChildId: number
  goodsId: number
  packId: number
  isSpecification: boolean
  goodsName: string
  goodsImgUrl?: string
  goodsUnit: string
  /** How many of the smallest unit (`minUnit`) one `goodsUnit` contains. */
  unitFactor: number
  minUnit: string
  purchaseNum: number | string
  inWarehouseNum?: number | string
  notInNum?: number | string
  inPrice: number | string
  purchasePrice: number | string
  subAmount?: number | string
  goodsRemark?: string
}

interface Purchase {
  sheetNo: string
  /** 2: nothing received yet, 4: partly received. */
  sheetStatus: number | string
  supplierId: number
  supplierName: string
  warehouseId: number
  warehouseName: string
  /** The buyer. */
  purchaseName: string
  remark?: string
  goodsInfoList?: PurchaseLine[]
}

/** The quantity that isn't received yet. */
export const openNumOf = ({ purchaseNum, inWarehouseNum, notInNum }: PurchaseLine) =>
  notInNum ?? roundQuantity(Number(purchaseNum) - Number(inWarehouseNum ?? 0))

export const loadPurchase = (sheetNo?: string) =>
  request<Purchase>('getPurchaseOrderDetailInfoAlone', { companyId: userInfo().companyId, sheetNo })

/** `params` contains the received lines, or `checkSubmitType` if the service has the counted quantities already. */
export async function createStockIn({ sheetNo, supplierId, warehouseId, remark }: Purchase, params: object) {
  const { companyId, id } = userInfo()
  const key = { companyId, sysUserId: id, operId: id, warehouseId, supplierId, associatedNo: sheetNo }
  const { data } = await requestReply('addInWarehouseOrderFromPurchaseAlone', { ...key, type: 1, remark, ...params })
  write('editPurseSheetNo', sheetNo)
  return data
}

/** Limits a quantity to the ordered one (`most`). Shows a message if it was higher. */
export function capped(count: number, most: number) {
  if (count <= most) return count
  showToast('数量不能大于采购数量')
  noteReplacedNumber()
  return most
}

/** A purchase line whose goods are counted on receipt. */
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
  /** 1: not counted yet. */
  purchaseStatus: number | string
  checkPurchaseNum?: number | string
}
