/**
 * What the pickers hand back: each writes one field of `searchInfo`, with the row as the service gave it.
 * Connected and standalone companies know the same thing by other fields.
 */
export interface SearchInfo {
  branchInfo?: { branchNo?: string; branchName?: string; id?: number; warehouseName?: string }
  departmentInfo?: { id?: number; deptName?: string }
  businessList?: { id?: number; businessCode?: string; name?: string }
  /** A price level of connected companies, or a customer level of standalone ones. */
  priceInfo?: { value?: number | string; label?: string; id?: number; levelName?: string }
  regionInfo?: { regionNo?: string; regionName?: string; id?: number; regionId?: number | '' }
  customerTypeInfo?: { supTypeNo?: string; supTypeName?: string }
}
