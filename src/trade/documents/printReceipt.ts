import { open } from '@/shell/stack'
import { phrase } from '@/utils/text'
import type { DocumentLine } from './orderPicture'
import type { DocumentJob } from './receipt'

/** Opens the printer screen with the receipt of a document. */
export function printReceipt(document: Omit<DocumentJob, 'orderDetail'>, lines: DocumentLine[]) {
  const orderDetail = lines.map(({ goodsName, barcode = '', num, goodsUnit, price, amount }) => ({
    goodsName,
    goodsPrice: price,
    goodsNum: phrase`${num}${goodsUnit}`,
    subAmt: amount,
    barcode,
  }))
  open('/pages/blueToothPrint/blueToothPrint', { orderInfo: JSON.stringify({ ...document, orderDetail }) })
}
