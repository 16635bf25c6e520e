/** Receipts for printers with 58 mm paper: GBK text with printer commands. */
import { encodeGbk } from './gbk'

export interface DocumentJob {
  /** 1 sales order, 3 wholesale order, 4 sales return, 5 purchase document. */
  type: 1 | 3 | 4 | 5
  /** A sales order that is printed as a delivery note. */
  isAlone?: boolean
  /** The customer, or the supplier of a purchase document. */
  userName: string
  sheetNo: string
  orderTime: string
  totalNum: number
  totalAmt: number
  remark: string
  orderDetail: {
    goodsName: string
    barcode: string
    goodsPrice: number
    /** With the unit. */
    goodsNum: string
    subAmt: number | string
  }[]
}

/** The report of a salesman at the end of a shift. */
interface ShiftJob {
  type: 2
  ondutySheetNo: string
  ondutyTime: string
  overDutyTime: string
  carCode: string
  businessName: string
  custOrderInfoList?: { custName: string; custAllAmount: number; custAllLeftAmount: number; payStatus: string }[]
  allRealAmount: number
  allPaidAmount: number
  zfbAmount: number
  wxAmount: number
  cashAmount: number
  bankAmount: number
  allLeftAmount: number
}

export type PrintJob = DocumentJob | ShiftJob

const reset = '\x1b@'
const bold = '\x1bE\x01'
const light = '\x1bE\x00'
/** For the title: centred, bold and twice as large. `plain` resets it. */
const large = `\x1ba\x01\x1d!\x11${bold}`
const plain = `\x1ba\x00\x1d!\x00${light}`
const separator = '-'.repeat(32)

/** Removes control characters from the values: the printer would run them as commands. Missing values are left out. */
const line = (texts: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: texts }, ...values.map((value) => String(value ?? '').replace(/\p{Cc}/gu, '')))

/** Joins groups of lines, with an empty line between two groups. */
const joinGroups = (groups: string[][]) => groups.flatMap((lines, index) => (index ? ['', ...lines] : lines))

const titles = { 1: '订货单', 3: '批发单', 4: '退货单', 5: '采购单' }

const documentLines = (job: DocumentJob) => [
  job.type === 1 && job.isAlone ? '配送单' : titles[job.type],
  '',
  plain + (job.type === 5 ? line`供应商:${job.userName}` : line`客户名称 :${job.userName}`),
  line`订单号：${job.sheetNo}`,
  line`下单日期：${job.orderTime}`,
  separator,
  `${bold}商品名称  单价   数量   小计金额`,
  separator + light,
  ...joinGroups(
    job.orderDetail.map((goods) => [
      line`${goods.goodsName}(${goods.barcode})`,
      line`        ${goods.goodsPrice}   ${goods.goodsNum}   ${goods.subAmt}`,
    ]),
  ),
  separator,
  line`合计数量：${job.totalNum}`,
  line`合计金额：${job.totalAmt}`,
  line`备注： ${job.remark}`,
  separator,
]

const shiftLines = (job: ShiftJob) => [
  '批发交班单',
  '',
  plain + line`班次编号：${job.ondutySheetNo}`,
  line`当班时间：${job.ondutyTime}`,
  line`交班时间：${job.overDutyTime}`,
  line`车牌号：${job.carCode}`,
  line`业务员：${job.businessName}`,
  separator,
  `${bold}客户名称  开单数   开单金额   欠款金额   结算状态`,
  separator + light,
  ...joinGroups(
    (job.custOrderInfoList ?? []).map((customer) => [
      line`${customer.custName}`,
      // The service doesn't send the number of orders, so that column stays empty.
      line`               ${customer.custAllAmount}   ${customer.custAllLeftAmount}   ${customer.payStatus}`,
    ]),
  ),
  separator,
  line`开单总金额：${job.allRealAmount}`,
  line`已收款金额：${job.allPaidAmount}`,
  line`支付宝收款金额：${job.zfbAmount}`,
  line`微信收款金额：${job.wxAmount}`,
  line`现金收款金额：${job.cashAmount}`,
  line`银行卡收款金额：${job.bankAmount}`,
  line`未收款金额：${job.allLeftAmount}`,
  separator,
]

/** Returns an empty array for an unknown type of job. */
export function receiptOf(job: PrintJob) {
  if (job.type !== 2 && !titles[job.type]) return new Uint8Array()
  const lines = job.type === 2 ? shiftLines(job) : documentLines(job)
  return encodeGbk(`${reset}${large}${lines.join('\n')}\n\n\n\n`)
}
