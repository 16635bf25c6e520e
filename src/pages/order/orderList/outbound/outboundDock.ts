/** Detail of a wholesale order in a connected company. */

import { payStatuses } from '@/pages/order/orderList/sales/statuses'
import { request } from '@/service/api'
import type { Data } from '@/service/http'
import { loadDockRights } from '@/service/rights'
import { open } from '@/shell/stack'
import { custLevelTag } from '@/store/customer'
import { userInfo } from '@/store/user'
import type { DetailFlow } from '@/trade/documents/detail'
import type { Status } from '@/trade/documents/documents'
import type { DocumentLine, OrderPicture } from '@/trade/documents/orderPicture'
import { printReceipt } from '@/trade/documents/printReceipt'
import { toCents, toYuan, yuan } from '@/utils/money'
import { maskText, phrase } from '@/utils/text'

interface WholesaleOrder {
  orderWay: number
  businessName: string
  custLevel: string | number
  custName: string
  custNo: string
  userPhone?: string
  sendAddr?: string
  branchName: string
  realAmount: number
  /** In Chinese capital numerals. */
  realAmountStr?: string
  discountAmount?: number
  saleManName: string
  gmtOper: string
  isReceived: number
  receivedAmount?: number
  arrearsAmount?: number
  returnGoodsAmount?: number
  memo?: string
  goodsCount: number
  goodsNum: number
  lines: (DocumentLine & { imageUrl?: string; smallBarcode?: string })[]
}

const origins: Record<number, Status> = { 1: ['Harbeck拉取'], 2: ['手机代客下单'], 3: ['转单'] }

/** The delivery note on which the customer signs for the goods. */
const pictureOf = (sheetNo: string, order: WholesaleOrder, remark: string): OrderPicture => ({
  sheetNo,
  title: `【${userInfo().companyName}】批发订单`,
  head: [
    [phrase`业务员:${order.saleManName}`, phrase`批发仓库:${order.branchName}`, `批发单号:${sheetNo}`],
    [phrase`下单日期:${order.gmtOper}`],
  ],
  columns: ['单位', '数量', '小计'],
  lines: order.lines.map((line) => ({ ...line, barcode: line.barcode || line.smallBarcode })),
  total: { words: order.realAmountStr, amount: order.realAmount },
  totalNum: order.goodsNum,
  remark,
  notes: [
    '注：1、价格有变动请提前通知，否则收货时以此单为准',
    '注：2、请以货单条码和数量为准，超出数量无法收货',
    '注：3、替换新品需提前与仓管沟通，否则拒收',
  ],
  isSigned: true,
})

export const wholesaleOrder = (sheetNo: string): DetailFlow<WholesaleOrder> => ({
  once: true,
  rights: loadDockRights,

  async load() {
    const { companyId } = userInfo()
    const { goodsInfoList = [], ...order } = await request('getWholesaleOrderDetailInfoDock', { companyId, sheetNo })
    const lines = goodsInfoList.map((line: Data) => ({
      ...line,
      goodsUnit: line.unitNo,
      num: line.saleQnty,
      price: line.realPrice,
      amount: line.saleMoney,
    }))
    return { ...order, lines }
  },

  view: (order, rights) => ({
    number: sheetNo,
    tag: origins[order.orderWay],
    customer: {
      name: order.businessName,
      level: custLevelTag(order.custLevel),
      contact: [order.custName, maskText(order.userPhone ?? '', 3)].filter(Boolean).join(' '),
      address: order.sendAddr,
    },
    goodsTitle: phrase`仓库：${order.branchName}`,
    goods: order.lines.map(({ goodsName, imageUrl, goodsUnit, num, price, amount }) => ({
      goodsName,
      picture: imageUrl,
      counts: [[phrase`${goodsUnit} 数量：`, num]],
      price,
      amount,
    })),
    facts: [
      ['出库金额', yuan(order.realAmount)],
      ['应付金额', `￥${toYuan(toCents(order.realAmount) - toCents(order.discountAmount))}`, true],
      ['业务员', order.saleManName],
      ['出库时间', order.gmtOper],
    ],
    links: [
      [
        '收款记录',
        () =>
          open('/pages/home/contactAccount/contactAccountInfo', { wholesaleSheetNo: sheetNo, custNo: order.custNo }),
        payStatuses[order.isReceived],
      ],
    ],
    account: [
      ['已收款', yuan(order.receivedAmount)],
      ['欠款金额', yuan(order.arrearsAmount)],
      ['退款金额', yuan(order.returnGoodsAmount)],
    ],
    remark: order.memo,
    print: rights.wholesaleOrderPrint
      ? (remark) =>
          printReceipt(
            {
              type: 3,
              userName: order.custName,
              sheetNo,
              orderTime: order.gmtOper,
              totalAmt: order.realAmount,
              totalNum: order.goodsCount,
              remark,
            },
            order.lines,
          )
      : undefined,
    share: (remark) => pictureOf(sheetNo, order, remark),
    actions: [],
  }),
})
