/** Requests and user rights for the customer detail, for connected (`dock`) and standalone (`alone`) companies. */

import { request } from '@/service/api'
import type { Data } from '@/service/http'
import { loadAloneRights, loadDockRights } from '@/service/rights'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { onlyManagersEdit } from '@/store/companySwitches'
import { type CustomerRow, custLevelTag, statusOf } from '@/store/customer'
import { type Mode, userInfo, userParams } from '@/store/user'

/** The share of a class or brand in the customer's purchases. */
interface Share {
  goodsTypeName?: string
  goodsBrandName?: string
  salesPercent: number
}

/** Uses the field names of standalone companies. */
export interface Customer extends CustomerRow {
  levelName?: string
  gmtCreate: string
  createDays: number
  saleMan?: string
  orderNum: number
  arrearsOrderNum: number
  recentOrderAmount?: number
  arrearsOrderAmount?: number
  topFiveGoodsList?: { goodsName: string; goodsImgUrl?: string }[]
  typeOftenGoodsList?: Share[]
  brandOftenGoodsList?: Share[]
  /** Prepaid balance, only in standalone companies. */
  balance?: number
  /** Credit limit, only in connected companies. */
  creditAmt?: number
}

export interface CustomerRights {
  /** Whether the screen has these buttons. */
  showsStatusButton: boolean
  showsEditButton: boolean
  /** Without the right, the button only shows a message. */
  activate: boolean
  stop: boolean
  edit: boolean
}

interface CustomerDetailApi {
  load(userId: number): Promise<Customer>
  loadRights(): Promise<CustomerRights>
  /** Activates, disables or enables the customer, depending on the current status. */
  changeStatus(customer: Customer): Promise<unknown>
  orders: Page
  openAccount(customer: Customer): void
  /** The screen has a tab with visit logs. */
  hasVisits?: true
  /** Shows the credit limit instead of the prepaid balance. */
  hasCredit?: true
}

const noAlert = { errAlert: false }

const dock: CustomerDetailApi = {
  hasVisits: true,
  hasCredit: true,

  async load(userId) {
    const customer = await request('getReceptionUserDetailInfoDock', { ...userParams(), userId })
    return {
      ...customer,
      status: statusOf(customer.status),
      levelName: custLevelTag(customer.custLevel),
      topFiveGoodsList: customer.topFiveGoodsList?.map((goods: Data) => ({ ...goods, goodsImgUrl: goods.imageUrl })),
      typeOftenGoodsList: customer.typeFrequentlyGoodsList,
      brandOftenGoodsList: customer.brandFrequentlyGoodsList,
    }
  },

  async loadRights() {
    const rights = await loadDockRights()
    return {
      showsStatusButton: true,
      showsEditButton: true,
      activate: rights.userActivate,
      stop: rights.userStop,
      edit: rights.userUpdate,
    }
  },

  changeStatus({ id: userId, status }) {
    const { companyId, roleId } = userInfo()
    if (status === 3) return request('activateReceptionUserDock', { companyId, userId, roleId }, noAlert)
    const next = status === 2 ? 1 : 2
    return request('updateReceptionUserStatusDock', { companyId, roleId, userId, status: next }, noAlert)
  },

  orders: '/pages/order/orderList/orderList',
  openAccount: ({ custNo, businessName }) =>
    open('/pages/home/contactAccount/contactAccountInfo', { custNo, businessName }),
}

/** Parameters of the status change, by the customer's current status. */
const statusChanges: Record<number, { sign: number; businessType: number }> = {
  1: { sign: 3, businessType: 2 },
  2: { sign: 1, businessType: 4 },
  3: { sign: 1, businessType: 1 },
}

const alone: CustomerDetailApi = {
  async load(userId) {
    const customer = await request('getReceptionUserDetailAlone', { companyId: userInfo().companyId, userId })
    return customer && { ...customer, status: statusOf(customer.status) }
  },

  async loadRights() {
    const rights = await loadAloneRights(3)
    const canChange = userInfo().isDefault || !onlyManagersEdit()
    return {
      showsStatusButton: rights.userMaintain,
      showsEditButton: rights.userAddOrUpdate,
      activate: canChange,
      stop: canChange,
      edit: canChange,
    }
  },

  changeStatus({ id, status }) {
    const change = { ...statusChanges[status], status: 1, originType: 2 }
    return request('updateUserStatusInfo', { ...userParams(), id, ...change }, noAlert)
  },

  orders: '/pages/order/orderList_alone/orderList',
  openAccount: ({ custNo, businessName, id: userId }) =>
    open('/pages/home/contactAccount_alone/contactAccountInfo', { custNo, businessName, userId }),
}

export const customerDetailApis: Record<Mode, CustomerDetailApi> = { dock, alone }
