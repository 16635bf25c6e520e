import type { Page } from '@/shell/routes'
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import type { Mode } from '@/store/user'

/** The value of a chip: a code, or a record that is identified by its id or value. */
export type ChipValue = string | number | boolean | { id: number } | { value: number | string; label?: string }

export const codeOf = (value: ChipValue) =>
  String(typeof value === 'object' ? ('id' in value ? value.id : value.value) : value)

/** A group of chips. Several can be selected; their values are stored in the order of the chips. */
export interface Chips<Filter> {
  title: string
  field: Extract<keyof Filter, string>
  options: [label: string, value: ChipValue][]
  /** Only one chip can be selected. Its value is stored without an array. */
  isSingle?: boolean
  /** The default of a single selection. One chip is then always selected. */
  defaultValue?: ChipValue
}

/** A row that opens a picker. It shows the field `label` of the chosen record. */
export interface PickerRow {
  title: string
  field: keyof SearchInfo
  label: string
  picker: Page
}

/** The picker screen for each field, and the label of its records. */
const pickerScreens = {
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

/** Creates the rows from their titles and the fields of `searchInfo` that they fill. */
export const pickerRows = <M extends Mode>(
  mode: M,
  fields: Record<string, keyof (typeof pickerScreens)[M]>,
): PickerRow[] =>
  Object.entries(fields).map(([title, field]) => {
    const [screen, label] = pickerScreens[mode][field] as [never, string]
    return { title, field: field as keyof SearchInfo, label, picker: `${pickers[mode]}/${screen}` }
  })
