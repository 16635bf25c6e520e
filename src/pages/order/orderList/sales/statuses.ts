/** The status of sales orders, as shown to the user. */
import type { Status } from '@/trade/documents/documents'

/** Fields that both APIs send. */
export interface OrderRow {
  sheetNo: string
  businessName: string
  userPhone: string
  saleMan: string
  payAmount: number
  goodsCount: number
  goodsNum: number
}

export interface DockRow extends OrderRow {
  gmtOrder: string
  orderWay: number
  /** 1: chain order, 2: wholesale order. */
  orderType: number
  orderStatus: number
  /** 1: in the warehouse, 2: about to be sent out, 3: sent out. */
  outStatus: number
  isTransferWholesale: boolean
  isDeliver: number
  isConfirm: number
  isPaid: number
  /** The company has separate steps for shipping and for the confirmation of receipt (`isConfirmReceipt`). */
  isStartDeliver: boolean
  isConfirmReceipt: boolean
}

export interface AloneRow extends OrderRow {
  gmtCreate: string
  /** Where the order was placed: a key of `origins`. */
  orderType: number
  orderStatus: number
  isAccept: boolean
  isDelete: boolean
  payStatus: number
}

export function dockStatus(
  row: Pick<DockRow, 'orderStatus' | 'orderType' | 'outStatus' | 'isTransferWholesale'> & Partial<DockRow>,
): Status | undefined {
  const { orderStatus, outStatus, isTransferWholesale, isDeliver, isConfirm, isStartDeliver, isConfirmReceipt } = row
  const isWholesale = row.orderType === 2
  const isOut = outStatus === 3
  if (orderStatus === 3) return ['已作废']
  /** The last step of this company is done. Chain orders don't need it: they end when they are sent out. */
  const lastStep = isConfirmReceipt ? isConfirm === 2 : isStartDeliver ? isDeliver === 1 : isOut
  if (isWholesale ? lastStep : isOut) return ['已完成', 'good']
  const isSent = isStartDeliver ? isDeliver === 1 : isOut
  if (isConfirmReceipt && (isWholesale || isStartDeliver) && (isConfirm === 1 || (isConfirm === 0 && isSent))) {
    return ['待收货', 'todo']
  }
  if (isStartDeliver && isWholesale && (isDeliver === 2 || (isDeliver === 0 && isOut))) return ['待发货', 'todo']
  if (outStatus === 2 || (outStatus === 1 && isTransferWholesale)) return ['待出库', 'todo']
  if (outStatus === 1) return ['待转单', 'todo']
}

const aloneStatuses: Record<number, Status> = {
  2: ['待出库', 'todo'],
  3: ['交易关闭'],
  4: ['待发货', 'todo'],
  5: ['待收货', 'todo'],
  7: ['已完成', 'good'],
  8: ['交易关闭'],
  9: ['缺货退款', 'bad'],
}

/** `isOpenAccept`: the company accepts orders before it reviews them. */
export function aloneStatus(
  { orderStatus, isDelete, isAccept }: Pick<AloneRow, 'orderStatus' | 'isAccept'> & Partial<AloneRow>,
  isOpenAccept?: boolean,
): Status | undefined {
  if (isDelete) return ['交易关闭']
  if (orderStatus !== 1) return aloneStatuses[orderStatus]
  return [isOpenAccept && !isAccept ? '未接单' : '待审核', 'todo']
}

/** Where an order was placed. */
export const origins: Record<number, string> = { 1: '代客下单', 2: 'pc前台', 3: '手机前台' }

export const payStatuses: Record<number, string> = { 0: '未收款', 1: '已收款', 2: '部分收款' }
