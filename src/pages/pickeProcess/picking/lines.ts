/** The lines of the order that is being picked, and what the picker finds of each. */
import { exact } from '@/trade/quantity'
import { phrase } from '@/utils/util'

export interface SortLine {
  childId: number
  goodsId: number
  packId: number
  goodsName: string
  goodsImageUrl?: string
  goodsRemark?: string
  barcode?: string
  subBarcode?: string
  /** The unit, or a specification such as a colour: that is no unit of quantities. */
  goodsUnit: string
  isSpecification?: boolean
  minGoodsUnit?: string
  /** All units of the goods, the smallest first. */
  barcodeList?: { goodsUnit: string; unitFactor: number; barcode?: string }[]
  /** Where it lies, and where more of it is kept. */
  locationName?: string
  extraLocationName?: string
  stockNum?: number | string
  stockMaxNumStr?: string
  orderPrice?: number | string
  /** What is to be picked. */
  goodsNum: number | string
  pickedMaxNumStr?: string
  pickedNum?: number | string
  outOfStock?: number | string
  isOutOfStock?: boolean
  /** 2 picked. */
  pickStatus?: number
  /** 1 may be picked again, 2 is past that. */
  localReviewPickStatus?: number
  /** Who has helped to pick it. */
  aidPickerName?: string
  /** Picked by a scan since the list was read: it stays in its place until then. */
  isScanned?: boolean
}

/** How a line is recorded: nothing of it is there, or he has typed, scanned or corrected how much he has. */
export type Way = 'missing' | 'typed' | 'scanned' | 'again'
/** The service's codes. */
export const sortTypes: Record<Way, 1 | 3 | 4> = { missing: 1, typed: 3, scanned: 4, again: 4 }

/** How much he has picked. What can't be is said, and put right if possible. */
export function enter({ goodsNum, pickedNum }: SortLine, entry = Number(pickedNum) ? String(pickedNum) : '') {
  if (entry === '') return { say: '请输入拣货数量' }
  if (Number(entry) > Number(goodsNum)) return { say: '拣货数量不能超过商品数量', entry: String(goodsNum) }
  return { pickNum: Number(entry) }
}

/** What becomes of a line once it is recorded, and whether it leaves the tab: 1 what is to be picked, 3 what is missing. */
export function record({ goodsNum }: SortLine, way: Way, pickNum: number, tab: number) {
  const outOfStock = exact(Number(goodsNum) - pickNum)
  const isOutOfStock = outOfStock > 0
  const isKept = way === 'scanned' && tab === 1
  const state = way === 'scanned' ? { isScanned: isKept } : { pickStatus: 2 }
  return {
    line: { pickedNum: pickNum, outOfStock, isOutOfStock, ...state },
    leaves: (tab === 1 && !isKept) || (tab === 3 && !isOutOfStock),
    /** Whoever has his hands full hears what he has picked. */
    isHeard: way !== 'missing',
  }
}

/** Brings the lines to what the service knows: others pick, too. What it doesn't list any more has left. */
export const takeOver = (lines: SortLine[], found: SortLine[]) =>
  lines.filter((line) => {
    const known = found.find(({ childId }) => childId === line.childId)
    if (known) Object.assign(line, known)
    return known || line.isScanned
  })

/** How much the larger unit holds, or the only one. */
export function packOf({ isSpecification, goodsUnit, barcodeList = [] }: SortLine) {
  const [smallest, larger] = barcodeList
  if (isSpecification || (smallest && !larger)) return goodsUnit
  return larger ? phrase`1${larger.goodsUnit}=${larger.unitFactor}${smallest.goodsUnit}` : ''
}
