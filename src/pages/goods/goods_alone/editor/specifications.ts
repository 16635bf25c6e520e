import { reactive } from 'vue'
import type { LevelPrice, OrderRuleType, Places, Specification, UnitPrice } from '@/store/goodsParts'

type RowPrice = UnitPrice | 'orderPrice'

/** A variant of the goods, such as a colour and size, with its own price, stock and storage location. */
export interface Variant extends Places {
  specificationId?: number
  /** The ids of its values and, in the same order, of the specifications that they belong to. */
  smallSpecificationIds: number[]
  bigSpecificationIds: number[]
  smallSpecificationRelationIdGroup?: string
  largeSpecificationRelationIdGroup?: string
  smallSpecificationNames: string[]
  barcode: string
  imageUrl: string
  orderPrice: number | string
  inPrice: number | string
  marketPrice: number | string
  memberPrice: number | string
  lessFlag: OrderRuleType
  lessLimit: number | string
  virtualStock: number | string
  isEnable: boolean
  isLarge: boolean
  limitRule: number
  goodsLimit: number | string
  levelSpecificationInfoList: LevelPrice[]
  /** Prices that were copied from another row, with the key of that row. */
  follows?: { [price in RowPrice]?: string }
}

/** Rows that show all their fields. */
export const expandedRows = reactive(new WeakSet<Variant>())

/** Identifies a row by its values, in any order. Two specifications can have a value with the same id. */
export const keyOf = ({
  smallSpecificationIds,
  bigSpecificationIds,
}: Pick<Variant, 'smallSpecificationIds' | 'bigSpecificationIds'>) =>
  smallSpecificationIds
    .map((id, index) => `${bigSpecificationIds[index]} ${id}`)
    .sort()
    .join()

/** Sets a typed price, also for all rows without one. These rows follow later changes of the price, too. */
export function setRowPrice(rows: Variant[], row: Variant, field: RowPrice, price: number | string) {
  const key = keyOf(row)
  row[field] = price
  row.follows = { ...row.follows, [field]: undefined }
  for (const other of rows) {
    if (other === row || (Number(other[field]) && other.follows?.[field] !== key)) continue
    other[field] = price
    other.follows = { ...other.follows, [field]: key }
  }
}

export const orderRules: { value: OrderRuleType; label: string }[] = [
  { value: 1, label: '无限制' },
  { value: 2, label: '起订量倍数' },
  { value: 3, label: '最低起订量' },
]
export const ruleOf = ({ lessFlag }: Variant) => orderRules.find(({ value }) => value === lessFlag) ?? orderRules[2]

const blank = {
  barcode: '',
  imageUrl: '',
  orderPrice: '',
  inPrice: '',
  marketPrice: '',
  memberPrice: '',
  lessFlag: 1 as OrderRuleType,
  lessLimit: 1,
  virtualStock: '',
  isEnable: true,
  isLarge: false,
  limitRule: 0,
  goodsLimit: 0,
}

/** Creates a row for every value, or for every pair of values. Old rows with the same values are kept. */
export function toVariants(specifications: Specification[], old: Variant[]) {
  const [outer, inner] = specifications.map((specification) => specification.smallSpecificationInfoMapList)
  const combinations = outer.flatMap((value) => (inner ? inner.map((other) => [value, other]) : [[value]]))
  return combinations.map((values): Variant => {
    const ids = {
      smallSpecificationIds: values.map((value) => value.smallSpecificationId),
      bigSpecificationIds: specifications.map((specification) => specification.largeSpecificationId),
    }
    return {
      ...blank,
      levelSpecificationInfoList: [],
      ...old.find((row) => keyOf(row) === keyOf(ids)),
      ...ids,
      smallSpecificationNames: values.map((value) => value.smallSpecificationName),
    }
  })
}
