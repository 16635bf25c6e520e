import type { Page } from '@/shell/routes'
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import type { Mode } from '@/store/user'

/** What a chip stands for: a code, or a record that is told apart by its id or its value. */
export type Mark = string | number | boolean | { id: number } | { value: number | string; label?: string }

export const codeOf = (mark: Mark) => String(typeof mark === 'object' ? ('id' in mark ? mark.id : mark.value) : mark)

/** A group of chips, of which any number may be marked. What they stand for is kept in the order of the chips. */
export interface Chips<Filter> {
  title: string
  field: Extract<keyof Filter, string>
  options: [label: string, value: Mark][]
  /** One at most is marked, and kept by itself. */
  isSingle?: boolean
  /** Of a single mark: it is never missing, and this when the user has chosen none. */
  usual?: Mark
}

/** A row that opens a picker and shows the `label` of what was picked. */
export interface Choice {
  title: string
  field: keyof SearchInfo
  label: string
  picker: Page
}

const names = {
  dock: {
    branchInfo: ['branchList', 'branchName'],
    departmentInfo: ['departmentList', 'deptName'],
    businessList: ['businessList', 'name'],
    priceInfo: ['priceList', 'label'],
    customerList: ['customerSelectList', 'businessName'],
    regionInfo: ['customerRegionList', 'regionName'],
    customerTypeInfo: ['customerTypeList', 'supTypeName'],
    goodsInfo: ['goodsSearchList', 'goodsName'],
    goodsBrand: ['brandList', 'label'],
    supplierInfo: ['supplierInfoList', 'branchName'],
    storeInfo: ['storeInfoList', 'storeName'],
  },
  alone: {
    branchInfo: ['branchList', 'warehouseName'],
    departmentInfo: ['departmentList', 'deptName'],
    businessList: ['businessList', 'name'],
    priceInfo: ['priceList', 'levelName'],
    customerList: ['customerSelectList', 'businessName'],
    regionInfo: ['customerRegionList', 'regionName'],
    goodsInfo: ['goodsSearchList', 'goodsName'],
    goodsBrand: ['brandList', 'label'],
    goodsClassify: ['goodsClassify', 'name'],
    goodsPromoInfo: ['goodsPromoList', 'goodsPromoName'],
    supplierInfo: ['supplierInfoList', 'supplierName'],
    lineInfo: ['lineList', 'routeName'],
    routeInfo: ['routeInfoList', 'routeName'],
  },
} as const

/** Rows by their titles, each with the picker that fills its field. */
export const choicesOf = <M extends Mode>(mode: M, fields: Record<string, keyof (typeof names)[M]>): Choice[] =>
  Object.entries(fields).map(([title, field]) => {
    const [screen, label] = names[mode][field] as [never, string]
    return { title, field: field as keyof SearchInfo, label, picker: `${pickers[mode]}/${screen}` }
  })
