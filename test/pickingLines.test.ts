import { expect, test } from 'vitest'
import {
  mergeLines,
  type PickingLine,
  type PickType,
  toPicked,
  unitTextOf,
  validateEntry,
} from '../src/pages/pickeProcess/picking/lines'

const line = (fields: Partial<PickingLine> = {}) =>
  ({ childId: 1, goodsUnit: '箱', goodsNum: 10, ...fields }) as PickingLine

test('a picked quantity has to be entered and can’t exceed the ordered one', () => {
  const cases: [entry: string, outcome: object][] = [
    ['9.9', { pickNum: 9.9 }],
    ['0', { pickNum: 0 }],
    ['', { error: '请输入拣货数量' }],
    ['11', { error: '拣货数量不能超过商品数量', corrected: '10' }],
  ]
  for (const [entry, outcome] of cases) expect(validateEntry(line(), entry)).toEqual(outcome)
})

test('a picked line shows the missing quantity and leaves tabs that it no longer belongs to', () => {
  const [all, open, short] = [0, 1, 3]
  const cases: [
    type: PickType,
    pickNum: number,
    tab: number,
    outOfStock: number,
    leaves: boolean,
    isSpoken: boolean,
  ][] = [
    ['missing', 0, open, 10, true, false],
    ['typed', 10, open, 0, true, true],
    ['typed', 9.9, all, 0.1, false, true],
    ['scanned', 10, open, 0, false, true],
    ['scanned', 10, short, 0, true, true],
    ['again', 10, short, 0, true, true],
    ['again', 4, short, 6, false, true],
  ]
  for (const [type, pickNum, tab, outOfStock, leaves, isSpoken] of cases) {
    const outcome = toPicked(line(), type, pickNum, tab)
    const state = { pickedNum: pickNum, outOfStock, isOutOfStock: outOfStock > 0 }
    expect(outcome, `${type} ${pickNum} ${tab}`).toMatchObject({ line: state, leaves, isSpoken })
  }
})

test('lines picked or added by colleagues are updated; a line scanned on this phone stays in the list', () => {
  const lines = [line(), line({ childId: 2, isScanned: true }), line({ childId: 3 })]
  const response = [line({ childId: 3, pickedNum: 4, aidPickerName: '沈国平' }), line({ childId: 4 })]
  expect(mergeLines(lines, response)).toEqual([
    lines[1],
    { ...lines[2], pickedNum: 4, aidPickerName: '沈国平' },
    response[1],
  ])
})

test('a line shows how many pieces its unit contains', () => {
  const units = [
    { goodsUnit: '瓶', unitFactor: 1 },
    { goodsUnit: '箱', unitFactor: 12 },
  ]
  expect(unitTextOf(line({ barcodeList: units }))).toBe('1箱=12瓶')
  expect(unitTextOf(line({ barcodeList: units.slice(0, 1) }))).toBe('箱')
  expect(unitTextOf(line({ isSpecification: true }))).toBe('箱')
})
