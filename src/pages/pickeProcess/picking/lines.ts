/** Lines of the order being picked, and the rules for entering the picked quantity. */
import { roundQuantity } from '@/trade/cart/quantity'
import { decimalsMode } from '@/utils/numberInput'
import { phrase } from '@/utils/text'

export interface PickingLine {
  childId: number
  goodsId: number
  packId: number
  goodsName: string
  goodsImageUrl?: string
  goodsRemark?: string
  barcode?: string
  subBarcode?: string
  /** The unit. With `isSpecification` a variant such as a colour: then quantities are shown without it. */
  goodsUnit: string
  isSpecification?: boolean
  minGoodsUnit?: string
  /** All units of the goods, the smallest first. */
  barcodeList?: { goodsUnit: string; unitFactor: number; barcode?: string }[]
  /** Storage location, and the one with the reserve stock. */
  locationName?: string
  extraLocationName?: string
  stockNum?: number | string
  stockMaxNumStr?: string
  orderPrice?: number | string
  /** Quantity to pick. */
  goodsNum: number | string
  pickedMaxNumStr?: string
  pickedNum?: number | string
  outOfStock?: number | string
  isOutOfStock?: boolean
  /** 2: picked. */
  pickStatus?: number
  /** 1: can be picked again, 2: can't be changed any more. */
  localReviewPickStatus?: number
  /** The assistant who picked it. */
  aidPickerName?: string
  /** Scanned on the tab of lines to be picked: it stays there, with its input, until the next reload. */
  isScanned?: boolean
}

/** How a line is saved: as out of stock, or with a quantity that was typed, scanned or corrected later. */
export type PickType = 'missing' | 'typed' | 'scanned' | 'again'
/** Codes of the service. */
export const sortTypes: Record<PickType, 1 | 3 | 4> = { missing: 1, typed: 3, scanned: 4, again: 4 }

/** The recorded quantity. Undefined if the line hasn't been picked yet. */
export const recordedNum = ({ pickStatus, pickedNum }: PickingLine) =>
  Number(pickStatus) === 2 ? Number(pickedNum ?? 0) : undefined

/** What an input for the picked quantity contains at first. */
export const initialEntry = ({ pickedNum }: PickingLine) => (Number(pickedNum) ? String(pickedNum) : '')

/** Inputs for the picked quantity take two decimals, or as many as the quantity to pick has. */
export const entryMode = ({ goodsNum }: PickingLine) => Math.max(3, decimalsMode(goodsNum))

/** Returns the entered quantity as a number, or an error and, if possible, a corrected entry. */
export function validateEntry({ goodsNum }: PickingLine, entry: string) {
  if (entry === '') return { error: '请输入拣货数量' }
  if (Number(entry) > Number(goodsNum)) return { error: '拣货数量不能超过商品数量', corrected: String(goodsNum) }
  return { pickNum: Number(entry) }
}

/** Changes to a saved line, and whether it leaves the tab (1 to be picked, 3 out of stock). */
export function toPicked({ goodsNum }: PickingLine, type: PickType, pickNum: number, tab: number) {
  const outOfStock = roundQuantity(Number(goodsNum) - pickNum)
  const isOutOfStock = outOfStock > 0
  const isKept = type === 'scanned' && tab === 1
  return {
    line: { pickedNum: pickNum, outOfStock, isOutOfStock, pickStatus: 2, isScanned: isKept },
    leaves: (tab === 1 && !isKept) || (tab === 3 && !isOutOfStock),
    /** Whether the result is read out: pickers have their hands full. */
    isSpoken: type !== 'missing',
  }
}

/**
 * Updates lines from a new response: colleagues pick and add goods, too. Removes lines missing there, except scanned
 * ones. New lines come last, so that the others don't move.
 */
export function mergeLines(lines: PickingLine[], response: PickingLine[]) {
  const added = response.filter(({ childId }) => !lines.some((line) => line.childId === childId))
  const kept = lines.filter((line) => {
    const update = response.find(({ childId }) => childId === line.childId)
    if (update) Object.assign(line, update)
    return update || line.isScanned
  })
  return [...kept, ...added]
}

/** Conversion of the larger unit, such as "1箱=12瓶", or the name of the only unit. */
export function unitTextOf({ isSpecification, goodsUnit, barcodeList = [] }: PickingLine) {
  const [smallest, larger] = barcodeList
  if (isSpecification || (smallest && !larger)) return goodsUnit
  return larger ? phrase`1${larger.goodsUnit}=${larger.unitFactor}${smallest.goodsUnit}` : ''
}
