/** Storage locations of standalone companies. A warehouse has areas, and an area has locations. */

import { requestList } from '@/service/api'
import type { StoredGoods } from '@/store/searchInfo'
import { userInfo } from '@/store/user'

interface Area {
  id: number
  reservoirAreaName: string
  childList?: { childId: number; locationName: string }[]
}

export const noAlert = { errAlert: false }

export const loadAreas = (params?: { keyWord: string }) =>
  requestList<Area>('getAreaLocationInfoList', { companyId: userInfo().companyId, ...params }, noAlert)

/** The locations of an area, each with its area's name and id. */
export const locationsIn = ({ id, reservoirAreaName, childList }: Area) =>
  (childList ?? []).map((location) => ({ ...location, reservoirAreaName, id }))

export type Location = ReturnType<typeof locationsIn>[number]

/** The id of the unit or variant that is bound to the location. */
export const unitIdOf = ({ isSpecification, specificationId, packId }: StoredGoods) =>
  isSpecification ? specificationId : packId

/** Contains the unit, because the same goods can have several rows. */
export const rowIdOf = (row: StoredGoods) => `${row.goodsId} ${unitIdOf(row)}`
