import { expect, test } from 'vitest'
import {
  applyAccepted,
  applyLowPrice,
  applyReload,
  applyScan,
  type Card,
} from '../src/pages/recheckPackage/inspection/card.ts'
import type { ReviewLine } from '../src/store/review.ts'

const tooMany = '复核数量超出拣货数量请检查！'

/** A line as returned for a scanned code: 1 scanned, 5 picked, 2 of them already packed. */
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
const cardOf = (current: ReviewLine, waiting?: ReviewLine): Card => ({ current, waiting })
const [first, second] = [goods(1), goods(2)]

test.for([
  [
    'scanned goods that are packed already are refused',
    applyScan({}, [], false),
    { card: {}, message: '该商品已完成复核' },
  ],
  ['a single match: its price is checked first', applyScan({}, [first], false), { card: {}, check: first }],
  ['several matches: the user chooses', applyScan({}, [first, second], false), { card: {}, choose: [first, second] }],
  [
    'several matches: the goods on the card are counted once more',
    applyScan(cardOf(first), [second, first, goods(1, { id: 9 })], false),
    { card: cardOf(counted(2)) },
  ],
  [
    'less than one piece of weighed goods can be scanned',
    applyScan({}, [counted(1, { pickNum: 2.35 })], false),
    { card: {}, check: counted(0.35, { pickNum: 2.35 }) },
  ],
  [
    'a scanned weight isn’t replaced by the rest',
    applyScan({}, [counted(0.2, { pickNum: 2.35 })], false),
    { card: {}, check: counted(0.2, { pickNum: 2.35 }) },
  ],

  ['the first scan puts the goods on the card', applyAccepted({}, first, false), { card: cardOf(first) }],
  [
    'the first scan fills in the remaining quantity and announces it, if the company wants that',
    applyAccepted({}, first, true),
    { card: cardOf(counted(3)), spokenText: ' 3 箱 ' },
  ],
  [
    'a scan above the picked quantity is refused',
    applyAccepted({}, goods(1, { hasReviewNum: '5' }), true),
    { card: {}, message: tooMany },
  ],
  ['a scan adds to a typed quantity', applyAccepted(cardOf(counted('2')), first, false), { card: cardOf(counted(3)) }],
  [
    'a scan can’t exceed the remaining quantity',
    applyAccepted(cardOf(counted(3)), first, false),
    { card: cardOf(counted(3)), message: tooMany },
  ],
  [
    'a scan fills up a lowered quantity without an announcement',
    applyAccepted(cardOf(counted(1)), first, true),
    { card: cardOf(counted(3)) },
  ],
  [
    'decimal quantities are added without rounding errors',
    applyAccepted(cardOf(counted(0.1, { pickNum: 0.3, hasReviewNum: 0 })), goods(1, { reviewNum: 0.2 }), false),
    { card: cardOf(counted(0.3, { pickNum: 0.3, hasReviewNum: 0 })) },
  ],
  [
    'other goods wait until the current ones are packed',
    applyAccepted(cardOf(first), second, true),
    { card: cardOf(first, second), asksToSwitch: true },
  ],

  ['a low price has to be confirmed', applyLowPrice({}, first), { card: {}, warn: first }],
  [
    'a low price isn’t asked about if the goods are packed already',
    applyLowPrice({}, counted(4)),
    { card: {}, message: tooMany },
  ],

  [
    'packed goods are removed from the card',
    applyReload(cardOf(first), [goods(1, { hasReviewNum: 3 })], true),
    { card: {} },
  ],
  [
    'counted goods stay on the card while others are packed',
    applyReload(cardOf(counted(3)), [first, second], true),
    { card: cardOf(counted(3)) },
  ],
  [
    'waiting goods come next, with their current remaining quantity',
    applyReload(
      cardOf(first, second),
      [goods(1, { hasReviewNum: 3 }), goods(2, { hasReviewNum: 4, reviewNum: 4 })],
      true,
    ),
    { card: cardOf(goods(2, { hasReviewNum: 4 })), spokenText: ' 1 箱 ' },
  ],
  [
    'waiting goods are dropped if nothing remains to be packed',
    applyReload(cardOf(first, second), [goods(1, { hasReviewNum: 3 }), goods(2, { hasReviewNum: 5 })], false),
    { card: {} },
  ],
] as const)('%s', ([, result, expected]) => {
  expect(result).toEqual(expected)
})
