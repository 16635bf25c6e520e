/** What both kinds of company tell about one customer, and what the user may change there. */
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { computedDefaultUserOnlyCompanyId } from '@/store/companySwitches'
import { type CustomerRow, custLevelTag, statusOf } from '@/store/customer'
import { type Mode, userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import type { Data } from '@/utils/request'
import { aloneRights, dockRights } from '@/utils/rights'

/** How much of what a customer buys is of a class, or of a brand. */
interface Share {
  goodsTypeName?: string
  goodsBrandName?: string
  salesPercent: number
}

/** Named as standalone companies do. */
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
  /** The stored value of standalone customers. */
  balance?: number
  /** The credit limit of connected ones. */
  creditAmt?: number
}

export interface Rights {
  /** The buttons that the screen has. */
  offersStatus: boolean
  offersEdit: boolean
  /** What a tap on them may do. */
  activate: boolean
  stop: boolean
  edit: boolean
}

interface Detail {
  load(userId: number): Promise<Customer>
  rights(): Promise<Rights>
  /** Activates a customer, stops him or lets him go on: what his status calls for. */
  changeStatus(customer: Customer): Promise<unknown>
  orders: Page
  toAccount(customer: Customer): void
  /** Salesmen log their visits. */
  hasVisits?: true
  /** Customers have a credit limit; elsewhere a stored value stands in its place. */
  hasCredit?: true
}

const quiet = { errAlert: false }

const dock: Detail = {
  hasVisits: true,
  hasCredit: true,

  async load(userId) {
    const { companyId, id: sysUserId } = userInfo()
    const customer = await ask('getReceptionUserDetailInfoDock', { companyId, userId, sysUserId })
    return {
      ...customer,
      status: statusOf(customer.status),
      levelName: custLevelTag(customer.custLevel),
      topFiveGoodsList: customer.topFiveGoodsList?.map((goods: Data) => ({ ...goods, goodsImgUrl: goods.imageUrl })),
      typeOftenGoodsList: customer.typeFrequentlyGoodsList,
      brandOftenGoodsList: customer.brandFrequentlyGoodsList,
    }
  },

  async rights() {
    const power = await dockRights()
    return {
      offersStatus: true,
      offersEdit: true,
      activate: power.userActivate,
      stop: power.userStop,
      edit: power.userUpdate,
    }
  },

  changeStatus({ id: userId, status }) {
    const { companyId, roleId } = userInfo()
    if (status === 3) return ask('activateReceptionUserDock', { companyId, userId, roleId }, quiet)
    const next = status === 2 ? 1 : 2
    return ask('updateReceptionUserStatusDock', { companyId, roleId, userId, status: next }, quiet)
  },

  orders: '/pages/order/orderList/orderList',
  toAccount: ({ custNo, businessName }) =>
    open('/pages/home/contactAccount/contactAccountInfo', { custNo, businessName }),
}

/** By the status that the customer has. */
const aloneChanges: Record<number, { sign: number; businessType: number }> = {
  1: { sign: 3, businessType: 2 },
  2: { sign: 1, businessType: 4 },
  3: { sign: 1, businessType: 1 },
}

const alone: Detail = {
  async load(userId) {
    const customer = await ask('getReceptionUserDetailAlone', { companyId: userInfo().companyId, userId })
    return customer && { ...customer, status: statusOf(customer.status) }
  },

  async rights() {
    const power = await aloneRights(3)
    const mayChange = userInfo().isDefault || !computedDefaultUserOnlyCompanyId()
    return {
      offersStatus: power.userMaintain,
      offersEdit: power.userAddOrUpdate,
      activate: mayChange,
      stop: mayChange,
      edit: mayChange,
    }
  },

  changeStatus({ id, status }) {
    const { companyId, id: sysUserId } = userInfo()
    const change = { ...aloneChanges[status], status: 1, originType: 2 }
    return ask('updateUserStatusInfo', { companyId, id, sysUserId, ...change }, quiet)
  },

  orders: '/pages/order/orderList_alone/orderList',
  toAccount: ({ custNo, businessName, id: userId }) =>
    open('/pages/home/contactAccount_alone/contactAccountInfo', { custNo, businessName, userId }),
}

export const detailOf: Record<Mode, Detail> = { dock, alone }
