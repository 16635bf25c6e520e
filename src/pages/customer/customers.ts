/** The customers of both kinds of company: what their lists ask of the service, and what the user may do there. */
import type { Point } from '@/platform/position'
import { computedDefaultUserOnlyCompanyId } from '@/store/companySwitches'
import type { CustomerRow } from '@/store/customer'
import type { Records } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import { ask, askReply, Denied } from '@/utils/ask'

export type CustomerFilter = Records['customerSearchInfo']

export interface Rights {
  add: boolean
  order: boolean
  activate: boolean
  /** Rows of customers who await activation have a button for it. */
  offersActivation: boolean
}

export interface Wanted {
  keyWord?: string
  filter?: CustomerFilter
  place?: Point
}

interface Customers {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  /** Whether every list waits for the rights before it loads. */
  rightsFirst: boolean
  /** Throws when the user may not see customers; some standalone lists leave that to the service. */
  rights(strict: boolean): Promise<Rights>
  page(pageNum: number, wanted: Wanted): Promise<CustomerRow[]>
  /** The row of one customer, after something about him has changed. */
  row(userId: number): Promise<CustomerRow | undefined>
  activate(row: CustomerRow): Promise<{ msg: string }>
  noActivation: string
  sync?: true
}

export const pageSize = 10

const quiet = { errAlert: false }
const joined = (codes?: unknown[]) => codes?.join(',') ?? ''

function identity() {
  const { companyId, roleId, id, dock } = userInfo()
  return { companyId, roleId, id, dock }
}

async function dockRows(params: object): Promise<CustomerRow[]> {
  const { companyId, roleId, id, dock } = identity()
  const common = { companyId, roleId, searchUserId: id, isDock: dock }
  return (await ask('getAllReceptionUserInfoDock', { ...common, ...params }, quiet)).list
}

async function aloneRows(params: object): Promise<CustomerRow[]> {
  const { companyId, roleId, id, dock } = identity()
  const common = { companyId, roleId, sysUserId: id, isDock: dock }
  return (await ask('getAllReceptionUserInfoAlone', { ...common, ...params }, quiet)).list
}

const dock: Customers = {
  folder: '/pages/customer/customerInfo',
  rightsFirst: true,
  noActivation: '您没有激活客户的权限！',
  sync: true,

  async rights() {
    const { companyId, roleId } = userInfo()
    const power = await ask('getPhonePowerInfoByUserDock', { companyId, roleId })
    if (!power.customerLook) throw new Denied()
    return { add: power.userAdd, order: power.valetOrder, activate: power.userActivate, offersActivation: true }
  },

  page: (pageNum, { keyWord = '', filter = {} }) =>
    dockRows({
      pageNum,
      pageSize,
      keyWord,
      deptId: filter.departmentInfo?.id ?? '',
      custLevel: filter.priceInfo?.value ?? '',
      statusStr: joined(filter.customerStyle),
      typeStr: joined(filter.customerType),
      originStr: joined(filter.customerFrom),
      branchNo: filter.branchInfo?.branchNo ?? '',
      supRegionNo: filter.regionInfo?.regionNo ?? '',
      businessCode: filter.businessList?.businessCode ?? '',
      payWay: joined(filter.payType),
      supTypeNo: filter.customerTypeInfo?.supTypeNo ?? '',
    }),
  row: async (userId) => (await dockRows({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id: userId }) {
    const { companyId, roleId } = userInfo()
    return askReply('activateReceptionUserDock', { companyId, userId, roleId }, quiet)
  },
}

const alone: Customers = {
  folder: '/pages/customer/customerInfo_alone',
  rightsFirst: false,
  noActivation: '您没有激活客户的权限!',

  async rights(strict) {
    const { companyId, roleId, isDefault } = userInfo()
    const powerOf = (type: number) => ask('getPowerInfoByUserAlone', { companyId, roleId, type, place: 2 })
    const orders = await powerOf(2)
    if (strict && orders.warehouseDivisioner) throw new Denied()
    const customers = await powerOf(3)
    return {
      add: customers.userAddOrUpdate,
      order: orders.valetOrder,
      activate: isDefault || !computedDefaultUserOnlyCompanyId(),
      offersActivation: customers.userMaintain,
    }
  },

  page: (pageNum, { keyWord = '', filter = {}, place }) =>
    aloneRows({
      pageNum,
      pageSize,
      keyWord,
      deptId: filter.departmentInfo?.id ?? '',
      levelId: filter.priceInfo?.id ?? '',
      statusStr: joined(filter.customerStyle),
      originStr: joined(filter.customerFrom),
      warehouseId: filter.branchInfo?.id ?? '',
      searchSysUserId: filter.businessList?.id ?? '',
      payTypeList: filter.payType ?? '',
      regionId: filter.regionInfo?.id ?? '',
      latitude: place?.latitude ?? '',
      longitude: place?.longitude ?? '',
    }),
  row: async (userId) => (await aloneRows({ pageNum: 1, pageSize: 1, userId }))[0],

  activate({ id }) {
    const { companyId, roleId } = userInfo()
    return askReply('updateUserStatusInfo', { companyId, id, roleId, sign: 2, status: 1 }, quiet)
  },
}

export const customersOf: Record<Mode, Customers> = { dock, alone }
