/** The customers of both kinds of company: what their lists ask of the service, and what the user may do there. */
import { computedDefaultUserOnlyCompanyId } from '@/store/companySwitches'
import type { CustomerRow } from '@/store/customer'
import { sent } from '@/store/searchInfo'
import { type Records, read, write } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import { askList, askReply, Denied } from '@/utils/ask'
import type { Asked } from '@/utils/lists'
import { aloneRights, dockRights } from '@/utils/rights'

export type CustomerFilter = Records['customerSearchInfo']

export interface Rights {
  order: boolean
  activate: boolean
  add?: boolean
  /** Rows of customers who await activation have a button for it. */
  offersActivation?: boolean
}

/** Where the salesman is: asked only by standalone companies, which tell how far it is to a customer. */
export type Place = () => Promise<{ latitude: number | ''; longitude: number | '' }>

interface Customers {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  /** Whether every list waits for the rights before it loads. */
  rightsFirst: boolean
  /** Throws when the user may not see customers. Standalone companies are strict only on the tab. */
  rights(strict: boolean): Promise<Rights>
  /** What standalone companies tell by another request, for which no list waits. */
  otherRights?(): Promise<Partial<Rights>>
  /** Only some lists have a filter. */
  page(asked: Asked<{ place?: Place }>, filter?: CustomerFilter): Promise<CustomerRow[]>
  /** The row of one customer, after something about him has changed. */
  row(userId: number): Promise<CustomerRow | undefined>
  activate(row: CustomerRow): Promise<{ msg: string }>
  /** What a user reads who may not do something with customers. */
  denial(deed: string): string
  sync?: true
  /** Everybody may add customers, except from the tab. */
  everybodyAdds?: true
}

const quiet = { errAlert: false }
/** Every list of customers searches in these. */
export const searchHint = '输入商户名称/联系人/手机号'

export function rememberKeyWord(keyWord: string) {
  const history = read('historyList') ?? []
  if (!history.includes(keyWord)) write('historyList', [keyWord, ...history])
}

const joined = (codes?: unknown[]) => codes?.join(',') ?? ''

const dockFilter = (filter: CustomerFilter) => ({
  deptId: sent(filter.departmentInfo, 'id'),
  custLevel: sent(filter.priceInfo, 'value'),
  statusStr: joined(filter.customerStyle),
  typeStr: joined(filter.customerType),
  originStr: joined(filter.customerFrom),
  branchNo: sent(filter.branchInfo, 'branchNo'),
  supRegionNo: sent(filter.regionInfo, 'regionNo'),
  businessCode: sent(filter.businessList, 'businessCode'),
  payWay: joined(filter.payType),
  supTypeNo: sent(filter.customerTypeInfo, 'supTypeNo'),
})

const aloneFilter = (filter: CustomerFilter) => ({
  deptId: sent(filter.departmentInfo, 'id'),
  levelId: sent(filter.priceInfo, 'id'),
  statusStr: joined(filter.customerStyle),
  originStr: joined(filter.customerFrom),
  warehouseId: sent(filter.branchInfo, 'id'),
  searchSysUserId: sent(filter.businessList, 'id'),
  payTypeList: filter.payType ?? '',
  regionId: sent(filter.regionInfo, 'id'),
})

const rowsOf =
  (api: 'getAllReceptionUserInfoDock' | 'getAllReceptionUserInfoAlone', userKey: string) =>
  async (params: object): Promise<CustomerRow[]> => {
    const { companyId, roleId, id, dock } = userInfo()
    return askList(api, { companyId, roleId, [userKey]: id, isDock: dock, ...params }, quiet)
  }
const dockRows = rowsOf('getAllReceptionUserInfoDock', 'searchUserId')
const aloneRows = rowsOf('getAllReceptionUserInfoAlone', 'sysUserId')

const dock: Customers = {
  folder: '/pages/customer/customerInfo',
  rightsFirst: true,
  denial: (deed) => `您没有${deed}客户的权限！`,
  sync: true,

  async rights() {
    const power = await dockRights()
    if (!power.customerLook) throw new Denied()
    return { add: power.userAdd, order: power.valetOrder, activate: power.userActivate, offersActivation: true }
  },

  page: ({ pageNum, pageSize, keyWord }, filter) =>
    dockRows({ pageNum, pageSize, keyWord, ...(filter && dockFilter(filter)) }),
  row: async (userId) => (await dockRows({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id: userId }) {
    const { companyId, roleId } = userInfo()
    return askReply('activateReceptionUserDock', { companyId, userId, roleId }, quiet)
  },
}

const alone: Customers = {
  folder: '/pages/customer/customerInfo_alone',
  rightsFirst: false,
  denial: (deed) => `您没有${deed}客户的权限!`,

  async rights(strict) {
    const { warehouseDivisioner, valetOrder } = await aloneRights(2)
    if (strict && warehouseDivisioner) throw new Denied()
    return { order: valetOrder, activate: userInfo().isDefault || !computedDefaultUserOnlyCompanyId() }
  },
  async otherRights() {
    const { userAddOrUpdate: add, userMaintain: offersActivation } = await aloneRights(3)
    return { add, offersActivation }
  },
  everybodyAdds: true,

  page: async ({ pageNum, pageSize, keyWord, place }, filter) =>
    aloneRows({ pageNum, pageSize, keyWord, ...(filter && aloneFilter(filter)), ...(await place?.()) }),
  row: async (userId) => (await aloneRows({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id }) {
    const { companyId, roleId } = userInfo()
    return askReply('updateUserStatusInfo', { companyId, id, roleId, sign: 2, status: 1 }, quiet)
  },
}

export const customersOf: Record<Mode, Customers> = { dock, alone }
