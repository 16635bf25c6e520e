import { expect, test } from 'vitest'
import { enter, packOf, record, type SortLine, takeOver, type Way } from '../src/pages/pickeProcess/picking/lines'

const line = (fields: Partial<SortLine> = {}) => ({ childId: 1, goodsUnit: '箱', goodsNum: 10, ...fields }) as SortLine

test('a quantity is picked only if somebody has entered it, and never more than was ordered', () => {
  const cases: [typed: string | undefined, pickedNum: number | undefined, outcome: object][] = [
    ['9.9', undefined, { pickNum: 9.9 }],
    ['0', 0, { pickNum: 0 }],
    [undefined, 0, { say: '请输入拣货数量' }],
    [undefined, 4, { pickNum: 4 }],
    ['', 4, { say: '请输入拣货数量' }],
    ['11', undefined, { say: '拣货数量不能超过商品数量', entry: '10' }],
  ]
  for (const [typed, pickedNum, outcome] of cases) expect(enter(line({ pickedNum }), typed)).toEqual(outcome)
})

test('a recorded line tells what is missing, and leaves the tab that it doesn’t belong to any more', () => {
  const [all, open, short] = [0, 1, 3]
  const cases: [way: Way, pickNum: number, tab: number, outOfStock: number, leaves: boolean, isHeard: boolean][] = [
    ['missing', 0, open, 10, true, false],
    ['typed', 10, open, 0, true, true],
    ['typed', 9.9, all, 0.1, false, true],
    ['scanned', 10, open, 0, false, true],
    ['scanned', 10, short, 0, true, true],
    ['again', 10, short, 0, true, true],
    ['again', 4, short, 6, false, true],
  ]
  for (const [way, pickNum, tab, outOfStock, leaves, isHeard] of cases) {
    const outcome = record(line(), way, pickNum, tab)
    const state = { pickedNum: pickNum, outOfStock, isOutOfStock: outOfStock > 0 }
    expect(outcome, `${way} ${pickNum} ${tab}`).toMatchObject({ line: state, leaves, isHeard })
  }
})

test('what colleagues have picked is taken over, a line scanned here keeps its place', () => {
  const lines = [line(), line({ childId: 2, isScanned: true }), line({ childId: 3 })]
  const found = [line({ childId: 3, pickedNum: 4, aidPickerName: '沈国平' }), line({ childId: 4 })]
  expect(takeOver(lines, found)).toEqual([lines[1], { ...lines[2], pickedNum: 4, aidPickerName: '沈国平' }])
})

test('a line says what its unit holds', () => {
  const units = [
    { goodsUnit: '瓶', unitFactor: 1 },
    { goodsUnit: '箱', unitFactor: 12 },
  ]
  expect(packOf(line({ barcodeList: units }))).toBe('1箱=12瓶')
  expect(packOf(line({ barcodeList: units.slice(0, 1) }))).toBe('箱')
  expect(packOf(line({ isSpecification: true }))).toBe('箱')
})
