/** Draws a document as a picture, which the customer or supplier gets in a chat, or prints and signs. */

import { whileLoading } from '@/composables/actions'
import { sharePicture } from '@/platform/share'
import { showError } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import { store } from '@/store/store'
import { phrase } from '@/utils/text'

/** A line of goods in a document. */
export interface DocumentLine {
  goodsName: string
  barcode?: string
  goodsUnit: string
  num: number
  price: number
  amount: number | string
  remark?: string
}

export interface OrderPicture {
  sheetNo: string
  title: string
  subtitle?: string
  /** Two rows of text above the table. */
  head: [left: string, middle?: string, right?: string][]
  /** Headings of the columns. Without the last one there is no column for remarks. */
  columns: [unit: string, num: string, amount: string, remark?: string]
  lines: DocumentLine[]
  /** The total in words and as a number. Without it, the picture shows no prices. */
  total?: { words?: string; amount: number }
  totalNum: number
  /** Shown below the table, even if it is empty. Undefined: no line for a remark. */
  remark?: string
  /** Fixed texts below the remark. */
  notes?: string[]
  /** Has fields for the signatures of both sides. */
  isSigned?: boolean
}

const width = 820
const [left, middle, right] = [28, 400, 790]
const rowHeight = 30

async function draw({ lines, total, remark, notes = [], ...order }: OrderPicture) {
  const tableEnd = 199 + rowHeight * lines.length
  const height = tableEnd + 231 + 20 * Math.max(0, notes.length - 6)
  const density = Math.min(2, Math.sqrt(16_000_000 / (width * height))) // larger canvases stay empty on some phones
  const canvas = document.createElement('canvas')
  canvas.width = width * density
  canvas.height = height * density
  const context = canvas.getContext('2d')!
  context.scale(density, density)
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.fillStyle = '#000'
  context.strokeStyle = '#5a5a59'
  context.textBaseline = 'middle'

  /** Text that is wider than `maxWidth` is condensed. */
  function write(
    text: unknown,
    x: number,
    y: number,
    align: CanvasTextAlign = 'left',
    maxWidth = right - left,
    size = 12,
  ) {
    context.font = `bold ${size}px 黑体, sans-serif`
    context.textAlign = align
    if (text) context.fillText(String(text), x, y, maxWidth)
  }

  const shorten = (text = '', maxWidth: number, length: number) =>
    context.measureText(text).width > maxWidth ? `${text.slice(0, length)}...` : text

  /** Draws table cells with borders. `ends` are the right edges of the columns. */
  function drawRows(ends: number[], rows: unknown[][], top: number, textTop = 16) {
    for (const [row, cells] of rows.entries()) {
      const y = top + rowHeight * row
      for (const [column, end] of ends.entries()) {
        const start = ends[column - 1] ?? left
        context.strokeRect(start, y, end - start, rowHeight)
        write(cells[column], (start + end) / 2, y + textTop, 'center', end - start - 8)
      }
    }
  }

  write(order.title, middle, 50, 'center', undefined, 30)
  write(order.subtitle, middle, 100, 'center', undefined, 16)
  for (const [row, [first, second, third]] of order.head.entries()) {
    const y = 138 + 20 * row
    write(first, left, y, 'left', second ? 290 : 480)
    write(second, middle, y, 'center', 180)
    write(third, right, y, 'right', 270)
  }

  const [unit, num, amount, remarkHeading] = order.columns
  const columns: [heading: string | undefined, end: number, cell: (line: DocumentLine, index: number) => unknown][] = [
    ['序号', 58, (_, index) => index + 1],
    ['商品名称', 270, (line) => shorten(line.goodsName, 212, 20)],
    ['商品条码', 390, (line) => shorten(line.barcode, 120, 16)],
    [unit, 450, (line) => line.goodsUnit],
    [num, total ? 500 : 590, (line) => line.num],
    [total && '单价', 590, (line) => String(line.price ?? '')],
    [total && amount, remarkHeading ? 650 : right, (line) => String(line.amount ?? '')],
    [remarkHeading, right, (line) => shorten(line.remark, 140, 16)],
  ]
  const shown = columns.filter(([heading]) => heading)
  const ends = shown.map(([, end]) => end)
  drawRows(ends, [shown.map(([heading]) => heading)], 168, 14)
  const rows = lines.map((line, index) => shown.map(([, , cell]) => cell(line, index)))
  drawRows(ends, rows, 199)
  const sum = total ? ['成交金额(大写):', phrase`${total.words}（￥${total.amount})`] : []
  const sumEnds = total ? [270, 450, 590, right] : [450, 590, right]
  drawRows(sumEnds, [[...sum, '商品数量:', order.totalNum]], tableEnd)

  let y = tableEnd + 61
  for (const text of remark === undefined ? notes : [`订单备注：${shorten(remark, 750, 60)}`, ...notes]) {
    write(text, left, y)
    y += 20
  }
  if (order.isSigned) {
    write('送货单位及经手人（盖章）', left, y)
    write('收货单位及经手人（盖章）', middle, y)
  }
  context.fillStyle = '#999'
  write(import.meta.env.VITE_PICTURE_FOOTER, middle, height - 20, 'center')

  const picture = await new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!)))
  return { picture, name: `${order.sheetNo}.png` }
}

/** Whether pictures of a standalone company show prices. If its configuration fails to load, the last known one applies. */
export async function sharesPrices() {
  await getCompanyConfiguration().catch(showError)
  return store.companyConfig.isShareShowPrice
}

/** Draws the picture and opens the system's share sheet. */
export async function shareOrderPicture(description: OrderPicture | Promise<OrderPicture>) {
  const { picture, name } = await whileLoading('生成中,请稍后...', Promise.resolve(description).then(draw))
  await sharePicture(picture, name)
}
