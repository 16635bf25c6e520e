import { afterEach, expect, test, vi } from 'vitest'
import { encodeForm } from '@/service/formEncoding'
import { correctQuantity, decreaseQuantity, increaseQuantity } from '@/trade/cart/quantity'
import { format, getDay } from '@/utils/dates'
import { getDistance } from '@/utils/distance'
import { costOf } from '@/utils/money'
import { extractNumber, parseNumberInput } from '@/utils/numberInput'
import { formatFileSize, isEmpty, maskText, removeEmoji, thumbnailUrl } from '@/utils/text'
import { throttle } from '@/utils/timing'

afterEach(() => void vi.useRealTimers())

test('requests are form-encoded as the service expects', () => {
  expect(encodeForm({ companyId: 1, list: [{ id: 5 }], keyWord: 'a b' })).toBe(
    'companyId=1&list%5B0%5D%5Bid%5D=5&keyWord=a%20b',
  )
  expect(encodeForm({ a: null, b: undefined, c: [], d: {}, e: '', f: false, g: "(!'*)~", h: '价' })).toBe(
    'a=&e=&f=false&g=%28%21%27%2A%29~&h=%E4%BB%B7',
  )
})

test('a picture link with a size keeps its signature', () => {
  expect(thumbnailUrl('a.png')).toBe('a.png?w=240&h=240')
  expect(thumbnailUrl('a.png?sign=b%3D')).toBe('a.png?sign=b%3D&w=240&h=240')
})

test('dates are formatted', () => {
  vi.useFakeTimers({ now: new Date(2024, 2, 15, 9, 5, 7) })
  expect(getDay(-30)).toBe('2024-02-14')
  expect(getDay(-30, true)).toBe('02月14')
  expect(format(new Date(), 'yyyy-MM-dd hh:mm:ss')).toBe('2024-03-15 09:05:07')
  expect(format(new Date(), 'yy年M月 q')).toBe('24年3月 1')
})

test('the texts "null" and "", 0 and false count as empty', () => {
  expect([undefined, null, 'null', '', 0, false, [], ['']].every(isEmpty)).toBe(true)
  expect([{}, ' ', '0', 1, [0]].some(isEmpty)).toBe(false)
})

test('typed numbers and texts are cleaned', () => {
  const typed: [string, number, string][] = [
    ['abc12.34567x', 3, '12.34'],
    ['3.', 3, '3.'],
    ['1234567', 4, '999999'],
    ['-5', 2, '5'],
    ['12.5', 1, '125'],
    ['.5', 3, '5'],
    ['x', 3, ''],
  ]
  for (const [text, mode, cleaned] of typed) expect(extractNumber(text, mode), text).toBe(cleaned)
  expect(removeEmoji('Ⅱ型①，2瓶😀🕊™️⭐5️⃣！#1')).toBe('Ⅱ型①，2瓶！#1')
  expect(maskText('13857112648', 3)).toBe('138****2648')
})

test('a number input shows what was typed and ignores invalid numbers', () => {
  const typed: [text: string, mode: number, shown: string, counts?: false][] = [
    ['2.5', 1, '2'], // not 25
    ['2.5', 2, '2.5'],
    ['.5', 3, '0.5'],
    ['2。。5', 3, '2.5'],
    ['0.5', 1, '0', false],
    ['.', 3, '0.', false],
    ['0.00', 3, '0.00'],
    ['', 3, ''],
    ['1234567', 1, '999999'],
    ['6920459950180', 1, '999999', false], // a scanned barcode
  ]
  for (const [text, mode, shown, counts = true] of typed) {
    expect(parseNumberInput(text, mode, 999999), text).toEqual({ shown, counts })
  }
})

test('file sizes are cut off, not rounded', () => {
  expect([1023, 1024, 1536, 1024 ** 2 - 1, 1024 ** 2, 5e6].map(formatFileSize)).toEqual([
    '1023B',
    '1KB',
    '1.5KB',
    '1023.99KB',
    '1M',
    '4.76M',
  ])
})

test('quantities follow the order rule of the goods', () => {
  type Step = typeof increaseQuantity
  const steps: [Step, number, number, number | string, number | string][] = [
    [increaseQuantity, 1, 0, 2, 3],
    [decreaseQuantity, 1, 0, 0.5, 0],
    [decreaseQuantity, 1, 0, 2.5, '1.50'],
    [decreaseQuantity, 1, 0, 2.125, 1.125],
    [increaseQuantity, 1, 0, 0.14, 1.14],
    [increaseQuantity, 2, 6, 0, 6],
    [correctQuantity, 2, 6, '7', 12],
    [correctQuantity, 2, 6, '', 0],
    [decreaseQuantity, 2, 6, 6, 0],
    [decreaseQuantity, 2, 6, 5, 0],
    [increaseQuantity, 3, 5, 0, 5],
    [increaseQuantity, 3, 5, 5, 6],
    [decreaseQuantity, 3, 5, 5, 0],
    [correctQuantity, 3, 5, 0, 5],
  ]
  for (const [step, lessFlag, lessLimit, goodsNum, expected] of steps) {
    const line = { goodsNum, lessFlag, lessLimit }
    step(line)
    expect(line.goodsNum, `${step.name} ${lessFlag} ${goodsNum}`).toBe(expected)
  }
  const line = { activityNum: 0, unitFactor: 10 }
  increaseQuantity(line, { lessFlag: 3, lessLimit: 24 }, 'activityNum')
  expect(line).toMatchObject({ activityNum: 3, lessLimit: 3 })
})

test('a throttled handler runs once in 300 ms', () => {
  vi.useFakeTimers()
  const run = vi.fn()
  const tap = throttle(run)
  tap()
  vi.advanceTimersByTime(300)
  tap()
  expect(run).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  tap()
  expect(run).toHaveBeenCalledTimes(2)
})

test('distances are in metres; an unknown position is very far away', () => {
  expect(getDistance({ latitude: 30.2, longitude: 120.2 }, { latitude: '30.3', longitude: '120.2' })).toBe(11131.9)
  expect(getDistance({ latitude: 30.2, longitude: 120.2 }, { latitude: '', longitude: 0 })).toBe(9999999)
})

test('the total of several lines is rounded only once', () => {
  expect(costOf([{ num: 100, price: '0.855' }])).toBe('85.50')
  expect(costOf([{ num: 1, price: 1.005 }])).toBe('1.01')
  expect(costOf([{ num: 3, price: 0.005 }, { num: '0.5', price: '0.01' }, {}])).toBe('0.02')
})
