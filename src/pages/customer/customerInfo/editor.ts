/** The record of a customer as both kinds of company keep it, and what is chosen for him on other screens. */
import { coordinatesOf } from '@/pages/customer/contact'
import type { Page } from '@/shell/routes'
import type { Query } from '@/shell/stack'
import { custLevelName } from '@/store/customer'
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'
import { ask, askList, askReply } from '@/utils/ask'

export interface Customer {
  id: number
  custNo: string
  businessName: string
  account?: string
  password?: string
  realName?: string
  mobile?: string
  idCard?: string
  phone?: string
  email?: string
  regionId?: number | ''
  regionName?: string
  deptId?: number
  deptName?: string
  saleMan?: string
  positioningAddress?: string
  positioningLongitudeAndLatitude?: string

  // connected
  custLevel?: number | string
  /** The region's number as it was, and as it is chosen now. */
  supRegionNo?: string
  regionNo?: string
  businessCode?: string
  /** 1 wholesale, 2 chain: its customers order from a store. */
  custType?: number
  branchNo?: string
  branchName?: string
  creditAmt?: number | string
  isAllowLogin?: boolean

  // standalone
  levelId?: number
  levelName?: string
  /** The salesman. */
  sysUserId?: number | ''
  warehouseId?: number | ''
  warehouseName?: string
  routeId?: number | ''
  routeName?: string
  /** The ways in which the customer may pay. */
  paymentId?: string
  balance?: number
  creditAmount?: number | string
}

/** Fields that are changed on a screen of their own. `type` tells that they were saved there, `from` the field that was tapped. */
export type CustomerPart = Partial<Customer> & { type?: number; from?: number }

/** A row whose value is chosen on another screen. */
export interface Choice {
  title: string
  value?: string
  picker: Page
  query?: Query
  /** What the customer has now. */
  seed: SearchInfo
  take(chosen: SearchInfo): Partial<Customer>
}

interface Editor {
  load(userId: number): Promise<Customer>
  /** What is only shown. */
  facts: Record<string, 'custNo' | 'businessName'>
  /** Up to the salesman, and after the ways to pay. */
  choices(customer: Customer): [Choice[], Choice[]]
  payments?(): Promise<{ id: number; payName: string }[]>
  /** The field of the credit limit, and the number by which its screen knows it. */
  credit: ['creditAmt', 3] | ['creditAmount', 4]
  /** Customers have a stored value besides. */
  hasBalance?: true
  /** The customer signs in with the contact's number. */
  oneNumber?: true
  /** Whether the customer may sign in is up to the user. */
  controlsLogin?: true
  save(customer: Customer): Promise<{ msg: string }>
}

/** What both kinds of company save. */
function common(customer: Customer) {
  const { companyId } = userInfo()
  const { id: userId, account, password, realName, mobile, idCard, phone, email } = customer
  const { regionId, deptId, positioningAddress } = customer
  const person = { account, password, realName, mobile, idCard, phone, email }
  return { companyId, userId, ...person, regionId, deptId, positioningAddress, ...coordinatesOf(customer) }
}

const department = (picker: Page, { deptId: id, deptName }: Customer): Choice => ({
  title: '指定部门',
  value: deptName,
  picker,
  seed: { departmentInfo: { id, deptName } },
  take: ({ departmentInfo }) => ({ deptId: departmentInfo?.id, deptName: departmentInfo?.deptName }),
})

const warehouse = ({ branchNo, branchName }: Customer): Choice => ({
  title: '默认订货仓库',
  value: branchName,
  picker: `${pickers.dock}/branchList`,
  seed: { branchInfo: { branchNo, branchName } },
  take: ({ branchInfo }) => ({ branchNo: branchInfo?.branchNo ?? '', branchName: branchInfo?.branchName ?? '' }),
})

const store = ({ branchNo, branchName }: Customer): Choice => ({
  title: '选择机构',
  value: branchName,
  picker: `${pickers.dock}/storeInfoList`,
  seed: { storeInfo: { storeNo: branchNo, storeName: branchName } },
  take: ({ storeInfo }) => ({ branchNo: storeInfo?.storeNo ?? '', branchName: storeInfo?.storeName ?? '' }),
})

const dock: Editor = {
  facts: { 客户编号: 'custNo', 商户名称: 'businessName' },
  credit: ['creditAmt', 3],
  oneNumber: true,
  controlsLogin: true,

  async load(userId) {
    const customer = await ask('getReceptionUserDetailInfoDock', { companyId: userInfo().companyId, userId })
    return { ...customer, regionNo: customer.supRegionNo }
  },

  choices: (customer) => [
    [
      {
        title: '价格等级',
        value: custLevelName(customer.custLevel),
        picker: `${pickers.dock}/priceList`,
        seed: { priceInfo: { value: customer.custLevel } },
        take: ({ priceInfo }) => (priceInfo?.label ? { custLevel: priceInfo.value } : {}),
      },
      {
        title: '所在区域',
        value: customer.regionName,
        picker: `${pickers.dock}/customerRegionList`,
        seed: { regionInfo: { regionNo: customer.regionNo, regionName: customer.regionName } },
        take: ({ regionInfo }) => ({ regionNo: regionInfo?.regionNo, regionName: regionInfo?.regionName }),
      },
      department(`${pickers.dock}/departmentList`, customer),
      {
        title: '业务员',
        value: customer.saleMan,
        picker: `${pickers.dock}/businessList`,
        seed: { businessList: { businessCode: customer.businessCode, name: customer.saleMan } },
        take: ({ businessList }) => ({
          saleMan: businessList?.name ?? '',
          businessCode: businessList?.businessCode ?? '',
        }),
      },
    ],
    [Number(customer.custType) === 1 ? warehouse(customer) : store(customer)],
  ],

  save: (customer) =>
    askReply('updateReceptionUserInfoDock', {
      ...common(customer),
      custLevel: customer.custLevel,
      regionNo: customer.regionNo || customer.supRegionNo,
      businessCode: customer.businessCode,
      branchNo: customer.branchNo,
      creditAmt: customer.creditAmt,
      isAllowLogin: customer.isAllowLogin,
    }),
}

const alone: Editor = {
  facts: { 商户名称: 'businessName' },
  credit: ['creditAmount', 4],
  hasBalance: true,

  load: (userId) => ask('getReceptionUserDetailAlone', { companyId: userInfo().companyId, userId }),
  payments: () => askList('getPaymentInfoListAlone', { companyId: userInfo().companyId }),

  choices: (customer) => [
    [
      {
        title: '客户等级',
        value: customer.levelName,
        picker: `${pickers.alone}/priceList`,
        query: { isFromMobileAdminUser: 1 },
        seed: { priceInfo: { id: customer.levelId } },
        take: ({ priceInfo }) =>
          priceInfo?.levelName ? { levelId: priceInfo.id, levelName: priceInfo.levelName } : {},
      },
      {
        title: '客户区域',
        value: customer.regionName,
        picker: `${pickers.alone}/customerRegionList`,
        seed: { regionInfo: { regionId: customer.regionId, regionName: customer.regionName } },
        take: ({ regionInfo }) => ({ regionId: regionInfo?.regionId, regionName: regionInfo?.regionName }),
      },
      department(`${pickers.alone}/departmentList`, customer),
      {
        title: '业务员',
        value: customer.saleMan,
        picker: `${pickers.alone}/businessList`,
        seed: { businessList: { id: customer.sysUserId || undefined, name: customer.saleMan } },
        take: ({ businessList }) => ({ saleMan: businessList?.name ?? '', sysUserId: businessList?.id ?? '' }),
      },
    ],
    [
      {
        title: '默认订货仓库',
        value: customer.warehouseName,
        picker: `${pickers.alone}/branchList`,
        seed: { branchInfo: { id: customer.warehouseId || undefined, warehouseName: customer.warehouseName } },
        take: ({ branchInfo }) => ({
          warehouseId: branchInfo?.id ?? '',
          warehouseName: branchInfo?.warehouseName ?? '',
        }),
      },
      {
        title: '绑定路线',
        value: customer.routeName,
        picker: `${pickers.alone}/lineList`,
        seed: { lineInfo: { id: customer.routeId || undefined, routeName: customer.routeName } },
        take: ({ lineInfo }) => ({ routeId: lineInfo?.id ?? '', routeName: lineInfo?.routeName ?? '' }),
      },
    ],
  ],

  save: (customer) =>
    askReply('updateReceptionUserInfo', {
      ...common(customer),
      levelId: customer.levelId,
      sysUserId: customer.sysUserId,
      warehouseId: customer.warehouseId,
      routeId: customer.routeId,
      routeName: customer.routeName,
      paymentId: customer.paymentId ?? '',
      balance: customer.balance,
      creditAmount: customer.creditAmount,
    }),
}

export const editorOf: Record<Mode, Editor> = { dock, alone }
