import type { LevelPrice, OrderRule, Places, Specification } from '@/store/goodsParts'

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
