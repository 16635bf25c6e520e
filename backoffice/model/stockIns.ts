import type { Purchase, PurchaseLine } from './purchases.ts'
import { createRandom } from './random.ts'
import { documentNumber } from './time.ts'

export interface StockIn {
  id: number
  sheetNo: string
  time: string
  /** 1 purchase, 2 customer return, 3 surplus from stock-taking, 4 from another warehouse, 5 other. */
  type: number
  /** 1 to be reviewed, 2 reviewed, 3 void. */
  status: number
  supplierId?: number
  warehouseId: number
  /** Number of the purchase. */
  associatedNo?: string
  remark: string
  lines: PurchaseLine[]
}

/** Stock-in orders of the last six weeks, oldest first: received purchases, and others with random reasons. */
export function createStockIns(purchases: Purchase[]) {
  const { pick } = createRandom(53)
  return purchases.map(({ time, supplierId, warehouseId, lines, ...purchase }): StockIn => {
    const id = purchase.id + 20000
    const document = { id, sheetNo: documentNumber('RK', time, id), time, warehouseId }
    const ownLines = lines.map((line, index) => ({ ...line, id: id * 100 + index }))
    const receivedLines = ownLines.filter(({ inNum }) => inNum).map((line) => ({ ...line, num: line.inNum }))
    if (receivedLines.length) {
      const { sheetNo: associatedNo, remark } = purchase
      return { ...document, type: 1, status: 2, supplierId, associatedNo, remark, lines: receivedLines }
    }
    const type = pick([1, 2, 3, 4, 5, 5])
    const isFromSupplier = type === 1 || type === 5
    return {
      ...document,
      type,
      status: pick([1, 1, 2, 3]),
      supplierId: isFromSupplier ? supplierId : undefined,
      remark: '',
      lines: ownLines.slice(0, 5),
    }
  })
}
