/** Requests and user rights for the customer lists, for connected (`dock`) and standalone (`alone`) companies. */

import type { ListQuery } from '@/composables/lists'
import { AccessDeniedError, requestList, requestReply } from '@/service/api'
import { loadAloneRights, loadDockRights } from '@/service/rights'
import { onlyManagersEdit } from '@/store/companySwitches'
import type { CustomerRow } from '@/store/customer'
import { toFilterParam } from '@/store/searchInfo'
import { type Records, read, write } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'

export type CustomerFilter = Records['customerSearchInfo']

export interface CustomerRights {
  order: boolean
  activate: boolean
  add?: boolean
  /** Customers awaiting activation have a button for it. Without the right `activate` it only shows a message. */
  showsActivation?: boolean
}

/** Returns the position of the salesman. Standalone companies need it for the distance to each customer. */
export type GetPosition = () => Promise<{ latitude: number | ''; longitude: number | '' }>

interface CustomerApi {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  /** Whether all lists load the rights before the customers. Otherwise only the list of the customer tab does. */
  needsRightsToLoad: boolean
  /** Throws if the user may not see customers. Standalone companies check this only on the customer tab (`isTab`). */
  loadRights(isTab: boolean): Promise<CustomerRights>
  /** Rights that need a second request. The customers are shown without waiting for it. */
  loadOtherRights?(): Promise<Partial<CustomerRights>>
  loadPage(query: ListQuery<{ getPosition?: GetPosition }>, filter?: CustomerFilter): Promise<CustomerRow[]>
  loadRow(userId: number): Promise<CustomerRow | undefined>
  activate(row: CustomerRow): Promise<{ msg: string }>
  /** The message if the user lacks the right for an action. */
  deniedText(action: string): string
  /** Customers can be synchronized from the connected platform. */
  canSync?: true
  /** Adding customers needs no right, except on the customer tab. */
  anyoneCanAdd?: true
}

const noAlert = { errAlert: false }
export const searchPlaceholder = '输入商户名称/联系人/手机号'

export function addToSearchHistory(keyWord: string) {
  const history = read('historyList') ?? []
  if (!history.includes(keyWord)) write('historyList', [keyWord, ...history])
}

const joinCodes = (codes?: unknown[]) => codes?.join(',') ?? ''

const toDockParams = (filter: CustomerFilter) => ({
  deptId: toFilterParam(filter.departmentInfo, 'id'),
  custLevel: toFilterParam(filter.priceInfo, 'value'),
  statusStr: joinCodes(filter.customerStyle),
  typeStr: joinCodes(filter.customerType),
  originStr: joinCodes(filter.customerFrom),
  branchNo: toFilterParam(filter.branchInfo, 'branchNo'),
  supRegionNo: toFilterParam(filter.regionInfo, 'regionNo'),
  businessCode: toFilterParam(filter.businessList, 'businessCode'),
  payWay: joinCodes(filter.payType),
  supTypeNo: toFilterParam(filter.customerTypeInfo, 'supTypeNo'),
})

const toAloneParams = (filter: CustomerFilter) => ({
  deptId: toFilterParam(filter.departmentInfo, 'id'),
  levelId: toFilterParam(filter.priceInfo, 'id'),
  statusStr: joinCodes(filter.customerStyle),
  originStr: joinCodes(filter.customerFrom),
  warehouseId: toFilterParam(filter.branchInfo, 'id'),
  searchSysUserId: toFilterParam(filter.businessList, 'id'),
  payTypeList: filter.payType ?? '',
  regionId: toFilterParam(filter.regionInfo, 'id'),
})

const createLoader =
  (api: 'getAllReceptionUserInfoDock' | 'getAllReceptionUserInfoAlone', userKey: string) =>
  async (params: object): Promise<CustomerRow[]> => {
    const { companyId, roleId, id, dock } = userInfo()
    return requestList(api, { companyId, roleId, [userKey]: id, isDock: dock, ...params }, noAlert)
  }
const loadDock = createLoader('getAllReceptionUserInfoDock', 'searchUserId')
const loadAlone = createLoader('getAllReceptionUserInfoAlone', 'sysUserId')

const dock: CustomerApi = {
  folder: '/pages/customer/customerInfo',
  needsRightsToLoad: true,
  deniedText: (action) => `您没有${action}客户的权限！`,
  canSync: true,

  async loadRights() {
    const { customerLook, userAdd, valetOrder, userActivate } = await loadDockRights()
    if (!customerLook) throw new AccessDeniedError()
    return { add: userAdd, order: valetOrder, activate: userActivate, showsActivation: true }
  },

  loadPage: ({ pageNum, pageSize, keyWord }, filter) =>
    loadDock({ pageNum, pageSize, keyWord, ...(filter && toDockParams(filter)) }),
  loadRow: async (userId) => (await loadDock({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id: userId }) {
    const { companyId, roleId } = userInfo()
    return requestReply('activateReceptionUserDock', { companyId, userId, roleId }, noAlert)
  },
}

const alone: CustomerApi = {
  folder: '/pages/customer/customerInfo_alone',
  needsRightsToLoad: false,
  deniedText: (action) => `您没有${action}客户的权限!`,

  async loadRights(isTab) {
    const { warehouseDivisioner, valetOrder } = await loadAloneRights(2)
    if (isTab && warehouseDivisioner) throw new AccessDeniedError()
    return { order: valetOrder, activate: userInfo().isDefault || !onlyManagersEdit() }
  },
  async loadOtherRights() {
    const { userAddOrUpdate: add, userMaintain: showsActivation } = await loadAloneRights(3)
    return { add, showsActivation }
  },
  anyoneCanAdd: true,

  loadPage: async ({ pageNum, pageSize, keyWord, getPosition }, filter) =>
    loadAlone({ pageNum, pageSize, keyWord, ...(filter && toAloneParams(filter)), ...(await getPosition?.()) }),
  loadRow: async (userId) => (await loadAlone({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id }) {
    const { companyId, roleId } = userInfo()
    return requestReply('updateUserStatusInfo', { companyId, id, roleId, sign: 2, status: 1 }, noAlert)
  },
}

export const customerApis: Record<Mode, CustomerApi> = { dock, alone }
