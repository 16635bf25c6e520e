/** Where goods lie: the warehouse of a standalone company has storage areas, which have locations. */
import type { StoredGoods } from '@/store/searchInfo'
import { userInfo } from '@/store/user'
import { askList } from '@/utils/ask'

interface Area {
  id: number
  reservoirAreaName: string
  childList?: { childId: number; locationName: string }[]
}

export const quiet = { errAlert: false }

export const readAreas = (params?: { keyWord: string }) =>
  askList<Area>('getAreaLocationInfoList', { companyId: userInfo().companyId, ...params }, quiet)

/** The locations of an area, each with its area's name and id. */
export const locationsIn = ({ id, reservoirAreaName, childList }: Area) =>
  (childList ?? []).map((location) => ({ ...location, reservoirAreaName, id }))

export type Location = ReturnType<typeof locationsIn>[number]

/** The id by which a row is bound to its location. */
export const unitIdOf = ({ isSpecification, specificationId, packId }: StoredGoods) =>
  isSpecification ? specificationId : packId

/** Several rows may be of the same goods. */
export const rowIdOf = (row: StoredGoods) => `${row.goodsId} ${unitIdOf(row)}`
