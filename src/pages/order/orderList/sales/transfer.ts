/** Conversion of a sales order into a wholesale order, in connected companies. */

import { request, requestReply } from '@/service/api'
import { userInfo, userParams } from '@/store/user'
import { unitsIn } from '@/trade/cart/quantity'

export interface TransferLine {
  /** Position in the order: the service sends no line ids, and the same unit can occur twice. */
  key: number
  goodsId: number
  goodsPackId: number
  /** 6: free gift. */
  goodsType: number
  goodsName: string
  goodsCode: string
  barcode: string
  itemNo: string
  imageUrl?: string
  /** Unit of the price and the stock. The quantities are in `goodsUnit`. */
  unitNo: string
  goodsUnit: string
  unitFactor: number
  /** In smallest units. */
  goodsStock?: number
  realOrderNum: number
  /** The quantity to be sent out now. */
  realNum: number | string
  realPrice: number | string
  sourcePrice: number
  orderFreeqty: number
  itemOutTax: number
  voucherSheetSort: number
  remark?: string
}

export interface Transfer {
  /** Quantities are checked against the stock. */
  isSupportVirtual: boolean
  /** Decimals of the quantities, as the `mode` of <NumberInput>. Default: none. */
  commodityUnit?: number
  transOrderInfoResDTO: {
    sheetNo: string
    userId: number
    custNo: string
    businessName: string
    /** The salesman. */
    orderMan: string
    branchNo: string
    branchName: string
    memo?: string
    sendAddr?: string
  }
  list: TransferLine[]
}

export const isGift = ({ goodsType }: TransferLine) => goodsType === 6
export const stockOf = ({ goodsStock, unitFactor }: TransferLine) => Math.max(unitsIn(goodsStock, unitFactor), 0)

export async function readTransfer(sheetNo: string): Promise<Transfer> {
  const { list = [], ...order } = await request<Transfer>('getOrderGoodsInfo', { ...userParams(), sheetNo })
  return { ...order, list: list.map((line, key) => ({ ...line, key })) }
}

export function convert({ transOrderInfoResDTO: order }: Transfer, lines: TransferLine[]) {
  const { companyId, roleId } = userInfo()
  return requestReply('createTransWholeOrder', {
    companyId,
    roleId,
    userId: order.userId,
    branchNo: order.branchNo,
    branchName: order.branchName,
    businessCode: order.orderMan,
    custNo: order.custNo,
    custName: order.businessName,
    sheetNo: order.sheetNo,
    memo: order.memo,
    sendAddr: order.sendAddr,
    tranWay: 4,
    goodsList: lines.map((line) => ({
      goodsId: line.goodsId,
      goodsPackId: line.goodsPackId,
      goodsType: line.goodsType,
      itemNo: line.itemNo,
      barcode: line.barcode,
      unitNo: line.unitNo,
      unitFactor: line.unitFactor,
      sourcePrice: line.sourcePrice,
      goodsPrice: line.realPrice,
      orderNum: line.realNum,
      orderFreeqty: line.orderFreeqty,
      goodsMemo: line.remark,
      itemOutTax: line.itemOutTax,
      voucherSheetSort: line.voucherSheetSort,
    })),
  })
}
