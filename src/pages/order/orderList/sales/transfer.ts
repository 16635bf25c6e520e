/** A sales order of a connected company becomes a wholesale order. */
import { userInfo } from '@/store/user'
import { unitsIn } from '@/trade/quantity'
import { ask, askReply } from '@/utils/ask'

export interface TransferLine {
  /** Its place in the order: the service gives lines no id, and a unit can come twice. */
  key: number
  goodsId: number
  goodsPackId: number
  /** 6 a gift. */
  goodsType: number
  goodsName: string
  goodsCode: string
  barcode: string
  itemNo: string
  imageUrl?: string
  /** The unit of price and stock, and that of the quantities. */
  unitNo: string
  goodsUnit: string
  unitFactor: number
  /** In smallest units. */
  goodsStock?: number
  realOrderNum: number
  /** What is to leave the warehouse now. */
  realNum: number | string
  realPrice: number | string
  sourcePrice: number
  orderFreeqty: number
  itemOutTax: number
  voucherSheetSort: number
  remark?: string
}

export interface Transfer {
  /** Whether the stock is checked. */
  isSupportVirtual: boolean
  /** The decimals of quantities, as a mode of changeNum. */
  commodityUnit: number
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
  const { companyId, id: sysUserId } = userInfo()
  const order = await ask<Transfer>('getOrderGoodsInfo', { companyId, sheetNo, sysUserId })
  return { ...order, list: order.list.map((line, key) => ({ ...line, key })) }
}

export function convert({ transOrderInfoResDTO: order }: Transfer, lines: TransferLine[]) {
  const { companyId, roleId } = userInfo()
  return askReply('createTransWholeOrder', {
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
