/** Loads sales orders for their details, pictures and receipts. */

import { request } from '@/service/api'
import type { Data } from '@/service/http'
import { type Mode, userInfo } from '@/store/user'
import { isEmpty, phrase } from '@/utils/text'
import type { DocumentLine, OrderPicture } from './orderPicture'

export interface SalesOrder {
  sheetNo: string
  businessName: string
  userName: string
  userPhone: string
  userAddr: string
  saleMan: string
  /** Time of the order: `gmtOrder` or `gmtCreate`, depending on the kind of company. */
  gmtOrder: string
  gmtCreate: string
  remark: string
  totalAmount: number
  /** In Chinese capital numerals. */
  totalAmountStr: string
  payAmount: number
  goodsNum: number
  lines: DocumentLine[]
}

/** The fields of a line with quantity, price and amount. */
const fields = {
  dock: ['realNum', 'realPrice', 'realAmt'],
  alone: ['goodsNum', 'goodsPrice', 'goodsAmt'],
} as const

export async function readSalesOrder<Order extends SalesOrder>(mode: Mode, sheetNo: string): Promise<Order> {
  const [num, price, amount] = fields[mode]
  const api = mode === 'dock' ? 'getOrderDetailInfoDock' : 'getOrderDetailInfoAlone'
  const { goodsInfoList = [], ...order } = await request(api, { companyId: userInfo().companyId, sheetNo })
  const lines = goodsInfoList.map((line: Data) => ({
    ...line,
    num: line[num],
    price: line[price],
    amount: line[amount],
  }))
  return { ...order, lines }
}

/**
 * The form on which the customer confirms the receipt of the goods. With `hasDamageNote`, damaged or missing goods have
 * to be reported within 24 hours.
 */
export function salesOrderPicture(order: SalesOrder, showsPrices?: boolean, hasDamageNote = false): OrderPicture {
  const { sheetNo, payAmount, totalAmountStr } = order
  const address = order.userAddr ?? ''
  const claims = hasDamageNote
    ? '发现货物破损或者少货问题，请在24小时内告知受理，逾期本公司不作受理。'
    : '对货物如有质疑问题，请在三天内告知受理，逾期本公司不作受理'
  return {
    sheetNo,
    title: `${userInfo().companyName}订货单`,
    subtitle: `电话:${isEmpty(order.userPhone) ? '--' : order.userPhone}`,
    head: [
      [phrase`客户名称:${order.businessName}`, undefined, `单据编号:${sheetNo}`],
      [
        `客户地址:${address.length > 25 ? `${address.slice(0, 25)}...` : address}`,
        phrase`业务员:${order.saleMan}`,
        phrase`下单日期:${order.gmtOrder ?? order.gmtCreate}`,
      ],
    ],
    columns: ['单位', '数量', '金额', '备注'],
    lines: order.lines,
    total: showsPrices ? { words: totalAmountStr, amount: payAmount } : undefined,
    totalNum: order.goodsNum,
    remark: order.remark ?? '',
    notes: ['注：1、请在收货时，数量、规格等当面核实并在订货单上签名及盖章确定生效', `注：2、收货确认后，${claims}`],
    isSigned: true,
  }
}
