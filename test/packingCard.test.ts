import { expect, test } from 'vitest'
import { accepted, type Card, scanned, settled, tooCheap } from '../src/pages/recheckPackage/inspection/card.ts'
import type { ReviewLine } from '../src/store/review.ts'

const tooMany = '复核数量超出拣货数量请检查！'

/** Goods as a scan finds them: one more, 5 picked, 2 of them packed. */
const goods = (id: number, more: Partial<ReviewLine> = {}): ReviewLine => ({
  id,
  sheetNo: 'FJ1',
  goodsId: id,
  packId: id,
  goodsName: `商品${id}`,
  isSpecification: false,
  goodsUnit: '箱',
  unitFactor: 1,
  isLarge: false,
  pickNum: 5,
  hasReviewNum: 2,
  reviewNum: 1,
  reviewStatus: 1,
  ...more,
})
const counted = (reviewNum: number | string, more?: Partial<ReviewLine>) => goods(1, { ...more, reviewNum })
const on = (current: ReviewLine, waiting?: ReviewLine): Card => ({ current, waiting })
const [one, other] = [goods(1), goods(2)]

test.for([
  ['nothing is left of what was scanned', scanned({}, [], false), { card: {}, say: '该商品已完成复核' }],
  ['the price of the only goods is checked first', scanned({}, [one], false), { card: {}, check: one }],
  ['several may be meant', scanned({}, [one, other], false), { card: {}, choose: [one, other] }],
  [
    'of several the counted ones are meant, once',
    scanned(on(one), [other, one, goods(1, { id: 9 })], false),
    { card: on(counted(2)) },
  ],

  ['the first goods lie on the card as they were scanned', accepted({}, one, false), { card: on(one) }],
  ['or all that is left of them, aloud', accepted({}, one, true), { card: on(counted(3)), speak: ' 3 箱 ' }],
  [
    'goods that are packed are too many',
    accepted({}, goods(1, { hasReviewNum: '5' }), true),
    { card: {}, say: tooMany },
  ],
  ['a typed figure counts on', accepted(on(counted('2')), one, false), { card: on(counted(3)) }],
  ['until all are counted', accepted(on(counted(3)), one, false), { card: on(counted(3)), say: tooMany }],
  ['a lowered figure is filled up again, in silence', accepted(on(counted(1)), one, true), { card: on(counted(3)) }],
  [
    'tenths add up',
    accepted(on(counted(0.1, { pickNum: 0.3, hasReviewNum: 0 })), goods(1, { reviewNum: 0.2 }), false),
    { card: on(counted(0.3, { pickNum: 0.3, hasReviewNum: 0 })) },
  ],
  [
    'counted goods are not pushed off the card',
    accepted(on(one), other, true),
    { card: on(one, other), asksToSwitch: true },
  ],

  ['a low price is confirmed', tooCheap({}, one), { card: {}, warn: one }],
  ['but not of goods that are packed', tooCheap({}, counted(4)), { card: {}, say: tooMany }],

  ['packed goods leave the card', settled(on(one), [goods(1, { hasReviewNum: 3 })], true), { card: {} }],
  ['counted ones stay while others are packed', settled(on(counted(3)), [one, other], true), { card: on(counted(3)) }],
  [
    'then those that wait have their turn, with what is packed of them by now',
    settled(on(one, other), [goods(1, { hasReviewNum: 3 }), goods(2, { hasReviewNum: 4, reviewNum: 4 })], true),
    { card: on(goods(2, { hasReviewNum: 4 })), speak: ' 1 箱 ' },
  ],
  [
    'if anything is left of them',
    settled(on(one, other), [goods(1, { hasReviewNum: 3 }), goods(2, { hasReviewNum: 5 })], false),
    { card: {} },
  ],
] as const)('%s', ([, turn, expected]) => {
  expect(turn).toEqual(expected)
})
