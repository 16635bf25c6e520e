/** Fields and requests of the form for new customers, for connected (`dock`) and standalone (`alone`) companies. */
import type { PickerRow } from '@/components/filter'
import { request } from '@/service/api'
import type { Query } from '@/shell/stack'
import { pickers } from '@/store/pickers'
import type { SearchInfo, Warehouse } from '@/store/searchInfo'
import { type Mode, userInfo } from '@/store/user'

export type FormRow = PickerRow & { required?: true; query?: Query }

interface NewCustomers {
  choices: FormRow[]
  /** The default warehouse for customers that a salesman adds. */
  warehouse(): Warehouse
  /** The login account is always the contact's phone number. */
  accountIsMobile?: true
  /** Requires a valid mobile number, a region and a price level. */
  strict?: true
  add(customer: object, chosen: SearchInfo): Promise<unknown>
}

const dock: NewCustomers = {
  choices: [
    { title: '业务员', field: 'businessList', label: 'name', picker: `${pickers.dock}/businessList` },
    { title: '订货仓库', field: 'branchInfo', label: 'branchName', picker: `${pickers.dock}/branchList` },
  ],
  warehouse() {
    const { branchNo, branchName } = userInfo()
    return { branchNo, branchName }
  },
  accountIsMobile: true,
  add: (customer, { businessList, branchInfo }) =>
    request('addReceptionUserInfoDock', {
      ...customer,
      roleId: userInfo().roleId,
      branchNo: branchInfo?.branchNo ?? '',
      businessId: businessList?.id ?? '',
    }),
}

const alone: NewCustomers = {
  choices: [
    { title: '业务员', field: 'businessList', label: 'name', picker: `${pickers.alone}/businessList` },
    { title: '订货仓库', field: 'branchInfo', label: 'warehouseName', picker: `${pickers.alone}/branchList` },
    { title: '绑定路线', field: 'lineInfo', label: 'routeName', picker: `${pickers.alone}/lineList` },
    {
      title: '客户等级',
      field: 'priceInfo',
      label: 'levelName',
      picker: `${pickers.alone}/priceList`,
      query: { isFromMobileAdminUser: 1 },
      required: true,
    },
    {
      title: '客户区域',
      field: 'regionInfo',
      label: 'regionName',
      picker: `${pickers.alone}/customerRegionList`,
      required: true,
    },
  ],
  warehouse() {
    const { branchId, branchName } = userInfo()
    return { id: branchId, warehouseName: branchName }
  },
  strict: true,
  add: (customer, { businessList, branchInfo, priceInfo, regionInfo, lineInfo }) =>
    request('addReceptionUserInfo', {
      ...customer,
      warehouseId: branchInfo?.id ?? '',
      salesmanId: businessList?.id ?? '',
      levelId: priceInfo?.id,
      regionId: regionInfo?.id,
      routeId: lineInfo?.id ?? '',
      routeName: lineInfo?.routeName ?? '',
    }),
}

export const newCustomers: Record<Mode, NewCustomers> = { dock, alone }
