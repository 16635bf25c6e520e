import { reactive } from 'vue'
import type { LevelPrice, OrderRule, Places, Specification, UnitPrice } from '@/store/goodsParts'

/** Goods in one colour and size, or whatever they come in: ordered, priced and stored by itself. */
export interface SpecificationRow extends Places {
  specificationId?: number
  /** The values that make it, and what they are values of, in the same order. */
  smallSpecificationIds: number[]
  bigSpecificationIds: number[]
  smallSpecificationRelationIdGroup?: string
  largeSpecificationRelationIdGroup?: string
  /** The names of the values. */
  smallSpecificationNames: string[]
  barcode: string
  imageUrl: string
  orderPrice: number | string
  inPrice: number | string
  marketPrice: number | string
  memberPrice: number | string
  lessFlag: OrderRule
  lessLimit: number | string
  virtualStock: number | string
  isEnable: boolean
  isLarge: boolean
  limitRule: number
  goodsLimit: number | string
  levelSpecificationInfoList: LevelPrice[]
  /** The app has taken these from another row: its values. */
  follows?: { [price in UnitPrice]?: string }
}

/** Rows that show what is rarely set, too. */
export const unfolded = reactive(new WeakSet<SpecificationRow>())

export const keyOf = (row: SpecificationRow) => row.smallSpecificationIds.join()

/** A price that is typed for one row counts for all that have none, also when it is corrected. */
export function setRowPrice(rows: SpecificationRow[], row: SpecificationRow, field: UnitPrice, price: number | string) {
  const key = keyOf(row)
  row[field] = price
  row.follows = { ...row.follows, [field]: undefined }
  for (const other of rows) {
    if (other === row || (Number(other[field]) && other.follows?.[field] !== key)) continue
    other[field] = price
    other.follows = { ...other.follows, [field]: key }
  }
}

export const orderRules: { value: OrderRule; label: string }[] = [
  { value: 1, label: '无限制' },
  { value: 2, label: '起订量倍数' },
  { value: 3, label: '最低起订量' },
]
export const ruleOf = ({ lessFlag }: SpecificationRow) =>
  orderRules.find(({ value }) => value === lessFlag) ?? orderRules[2]

const blank = {
  barcode: '',
  imageUrl: '',
  orderPrice: '',
  inPrice: '',
  marketPrice: '',
  memberPrice: '',
  lessFlag: 1 as OrderRule,
  lessLimit: 1,
  virtualStock: '',
  isEnable: true,
  isLarge: false,
  limitRule: 0,
  goodsLimit: 0,
}

const sameIds = (some: number[], others: number[]) => [...some].sort().join() === [...others].sort().join()

/** One row for every value, or every pair of values. What was typed for the same values stays. */
export function rowsOf(specifications: Specification[], old: SpecificationRow[]) {
  const [outer, inner] = specifications.map((specification) => specification.smallSpecificationInfoMapList)
  const combinations = outer.flatMap((value) => (inner ? inner.map((other) => [value, other]) : [[value]]))
  return combinations.map((values): SpecificationRow => {
    const smallSpecificationIds = values.map((value) => value.smallSpecificationId)
    return {
      ...blank,
      levelSpecificationInfoList: [],
      ...old.find((row) => sameIds(row.smallSpecificationIds, smallSpecificationIds)),
      smallSpecificationIds,
      bigSpecificationIds: specifications.map((specification) => specification.largeSpecificationId),
      smallSpecificationNames: values.map((value) => value.smallSpecificationName),
    }
  })
}
