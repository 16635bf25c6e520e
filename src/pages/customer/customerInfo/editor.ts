/** Fields and requests of the customer form, for connected (`dock`) and standalone (`alone`) companies. */
import { coordinatesOf } from '@/pages/customer/contact'
import { request, requestList, requestReply } from '@/service/api'
import type { Page } from '@/shell/routes'
import type { Query } from '@/shell/stack'
import { custLevelName } from '@/store/customer'
import { pickers } from '@/store/pickers'
import type { SearchInfo } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'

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

  // connected companies only
  custLevel?: number | string
  /** The number of the saved region and of the currently selected one. */
  supRegionNo?: string
  regionNo?: string
  businessCode?: string
  /** 1 wholesale; 2 chain, which orders from a store instead of a warehouse. */
  custType?: number
  branchNo?: string
  branchName?: string
  creditAmt?: number | string
  isAllowLogin?: boolean

  // standalone companies only
  levelId?: number
  levelName?: string
  /** Id of the salesman. */
  sysUserId?: number | ''
  warehouseId?: number | ''
  warehouseName?: string
  routeId?: number | ''
  routeName?: string
  /** Ids of the allowed payment methods, separated by commas. */
  paymentId?: string
  balance?: number
  creditAmount?: number | string
}

/** Fields that are edited on `machineNumberAndEmail`, with their numbers in its query. */
export const fieldNumbers = { phone: 1, email: 2, creditAmt: 3, creditAmount: 4 } as const
export type EditedField = keyof typeof fieldNumbers

/** Fields that are edited on a separate screen. `type` identifies the screen, `from` the field that was tapped. */
export type CustomerPart = Partial<Customer> & { type?: number; from?: number }

/** A field whose value is selected on another screen. */
export interface PickerField {
  title: string
  value?: string
  picker: Page
  query?: Query
  /** The current value, preselected in the picker. */
  current: SearchInfo
  toFields(selection: SearchInfo): Partial<Customer>
}

interface Editor {
  load(userId: number): Promise<Customer>
  /** Read-only fields by label. */
  facts: Record<string, 'custNo' | 'businessName'>
  /** The fields above and below the payment methods. */
  choices(customer: Customer): [PickerField[], PickerField[]]
  payments?(): Promise<{ id: number; payName: string }[]>
  /** The field with the credit limit. */
  credit: 'creditAmt' | 'creditAmount'
  /** Also shows the prepaid balance. */
  hasBalance?: true
  /** The login account is always the contact's phone number. */
  accountIsMobile?: true
  /** The user can switch the sign-in of the customer on and off. */
  controlsLogin?: true
  save(customer: Customer): Promise<{ msg: string }>
}

/** The parameters that are saved in both modes. */
function commonParams(customer: Customer) {
  const { companyId } = userInfo()
  const { id: userId, account, password, realName, mobile, idCard, phone, email } = customer
  const { regionId, deptId, positioningAddress } = customer
  const person = { account, password, realName, mobile, idCard, phone, email }
  return { companyId, userId, ...person, regionId, deptId, positioningAddress, ...coordinatesOf(customer) }
}

const department = (picker: Page, { deptId: id, deptName }: Customer): PickerField => ({
  title: '指定部门',
  value: deptName,
  picker,
  current: { departmentInfo: { id, deptName } },
  toFields: ({ departmentInfo }) => ({ deptId: departmentInfo?.id, deptName: departmentInfo?.deptName }),
})

const warehouse = ({ branchNo, branchName }: Customer): PickerField => ({
  title: '默认订货仓库',
  value: branchName,
  picker: `${pickers.dock}/branchList`,
  current: { branchInfo: { branchNo, branchName } },
  toFields: ({ branchInfo }) => ({ branchNo: branchInfo?.branchNo ?? '', branchName: branchInfo?.branchName ?? '' }),
})

const store = ({ branchNo, branchName }: Customer): PickerField => ({
  title: '选择机构',
  value: branchName,
  picker: `${pickers.dock}/storeInfoList`,
  current: { storeInfo: { storeNo: branchNo, storeName: branchName } },
  toFields: ({ storeInfo }) => ({ branchNo: storeInfo?.storeNo ?? '', branchName: storeInfo?.storeName ?? '' }),
})

const dock: Editor = {
  facts: { 客户编号: 'custNo', 商户名称: 'businessName' },
  credit: 'creditAmt',
  accountIsMobile: true,
  controlsLogin: true,

  async load(userId) {
    const customer = await request('getReceptionUserDetailInfoDock', { companyId: userInfo().companyId, userId })
    return { ...customer, regionNo: customer.supRegionNo }
  },

  choices: (customer) => [
    [
      {
        title: '价格等级',
        value: custLevelName(customer.custLevel),
        picker: `${pickers.dock}/priceList`,
        current: { priceInfo: { value: customer.custLevel } },
        toFields: ({ priceInfo }) => (priceInfo?.label ? { custLevel: priceInfo.value } : {}),
      },
      {
        title: '所在区域',
        value: customer.regionName,
        picker: `${pickers.dock}/customerRegionList`,
        current: { regionInfo: { regionNo: customer.regionNo, regionName: customer.regionName } },
        toFields: ({ regionInfo }) => ({ regionNo: regionInfo?.regionNo, regionName: regionInfo?.regionName }),
      },
      department(`${pickers.dock}/departmentList`, customer),
      {
        title: '业务员',
        value: customer.saleMan,
        picker: `${pickers.dock}/businessList`,
        current: { businessList: { businessCode: customer.businessCode, name: customer.saleMan } },
        toFields: ({ businessList }) => ({
          saleMan: businessList?.name ?? '',
          businessCode: businessList?.businessCode ?? '',
        }),
      },
    ],
    [Number(customer.custType) === 1 ? warehouse(customer) : store(customer)],
  ],

  save: (customer) =>
    requestReply('updateReceptionUserInfoDock', {
      ...commonParams(customer),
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
  credit: 'creditAmount',
  hasBalance: true,

  load: (userId) => request('getReceptionUserDetailAlone', { companyId: userInfo().companyId, userId }),
  payments: () => requestList('getPaymentInfoListAlone', { companyId: userInfo().companyId }),

  choices: (customer) => [
    [
      {
        title: '客户等级',
        value: customer.levelName,
        picker: `${pickers.alone}/priceList`,
        query: { isFromMobileAdminUser: 1 },
        current: { priceInfo: { id: customer.levelId } },
        toFields: ({ priceInfo }) =>
          priceInfo?.levelName ? { levelId: priceInfo.id, levelName: priceInfo.levelName } : {},
      },
      {
        title: '客户区域',
        value: customer.regionName,
        picker: `${pickers.alone}/customerRegionList`,
        current: { regionInfo: { regionId: customer.regionId, regionName: customer.regionName } },
        toFields: ({ regionInfo }) => ({ regionId: regionInfo?.regionId, regionName: regionInfo?.regionName }),
      },
      department(`${pickers.alone}/departmentList`, customer),
      {
        title: '业务员',
        value: customer.saleMan,
        picker: `${pickers.alone}/businessList`,
        current: { businessList: { id: customer.sysUserId || undefined, name: customer.saleMan } },
        toFields: ({ businessList }) => ({ saleMan: businessList?.name ?? '', sysUserId: businessList?.id ?? '' }),
      },
    ],
    [
      {
        title: '默认订货仓库',
        value: customer.warehouseName,
        picker: `${pickers.alone}/branchList`,
        current: { branchInfo: { id: customer.warehouseId || undefined, warehouseName: customer.warehouseName } },
        toFields: ({ branchInfo }) => ({
          warehouseId: branchInfo?.id ?? '',
          warehouseName: branchInfo?.warehouseName ?? '',
        }),
      },
      {
        title: '绑定路线',
        value: customer.routeName,
        picker: `${pickers.alone}/lineList`,
        current: { lineInfo: { id: customer.routeId || undefined, routeName: customer.routeName } },
        toFields: ({ lineInfo }) => ({ routeId: lineInfo?.id ?? '', routeName: lineInfo?.routeName ?? '' }),
      },
    ],
  ],

  save: (customer) =>
    requestReply('updateReceptionUserInfo', {
      ...commonParams(customer),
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

export const customerEditors: Record<Mode, Editor> = { dock, alone }
