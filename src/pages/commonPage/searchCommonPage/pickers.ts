/** The picker screens by route name. `dock` and `alone` contain what differs in connected and standalone companies. */
import type { Field, Picker, Row } from '@/components/picker'
import { request, requestList, rowsOf } from '@/service/api'
import { custLevels } from '@/store/customer'
import { write } from '@/store/storage'
import type { Mode } from '@/store/user'
import { findDockGoods } from '@/trade/cart/catalogue'

type ModeOptions<F extends Field> = Pick<Picker<F>, 'load'> & Partial<Picker<F>>
type Definition<F extends Field = Field> = F extends Field
  ? Omit<Picker<F>, 'load'> & { [M in Mode]?: ModeOptions<F> }
  : never

const refreshSales = () => write('refreshSalesGoods', true)

const loadRoutes = async (params: Record<string, unknown>): Promise<Row[]> =>
  rowsOf((await request('getRouteInfoAloneList', params))?.zqRouteInfoAloneResDTOList)

export const pickerDefinitions: Record<string, Definition> = {
  branchList: {
    title: '仓库',
    placeholder: '输入仓库/门店名称',
    field: 'branchInfo',
    label: 'branchName',
    required: '请选择仓库',
    done: refreshSales,
    dock: {
      idFields: ['branchNo'],
      confirmable: 'shown',
      load: (search, { id }) => requestList('getNewBranchInfoList', { ...search, searchUserId: id }),
    },
    alone: {
      label: 'warehouseName',
      storageKey({ isInventoryAlertList, isAddAlertGoods }) {
        if (isInventoryAlertList) return 'branchInfo_inventoryAlertList'
        if (isAddAlertGoods) return 'branchInfo_addAlertGoods'
      },
      load: (search, { id }) => requestList('getWarehouseListInfo', { ...search, sysUserId: id }),
    },
  },

  departmentList: {
    title: '部门',
    placeholder: '输入部门名称',
    field: 'departmentInfo',
    label: 'deptName',
    dock: { load: (search, { id }) => requestList('getSalesDeptInfoDock', { ...search, sysUserId: id }) },
    alone: { load: (search, { id }) => requestList('getDepartmentListInfo', { ...search, sysUserId: id }) },
  },

  businessList: {
    title: '业务员',
    placeholder: '请输入业务员名称',
    field: 'businessList',
    label: 'name',
    idFields: ['id', 'businessCode'],
    paged: true,
    done: refreshSales,
    dock: { load: (search, { id }) => requestList('getDeptCodeInfoDock', { ...search, sysUserId: id }) },
    alone: { load: (search, { id }) => requestList('getSalesManListInfo', { ...search, sysUserId: id }) },
  },

  priceList: {
    title: '价格级别',
    field: 'priceInfo',
    label: 'label',
    dock: { idFields: ['value'], load: async () => custLevels },
    alone: {
      title: '客户等级',
      label: 'levelName',
      load: (search, { id }, { isFromMobileAdminUser }) =>
        requestList('getAllUserLevelInfo', {
          ...search,
          ...(isFromMobileAdminUser && { isFromMobileAdminUser: true, sysUserId: id }),
        }),
    },
  },

  paymentAccountList: {
    title: '收款账户',
    placeholder: '请输入账户名称',
    field: 'paymentAccountInfo',
    label: 'accountName',
    fallback: (account) => account.isDefault,
    alone: { load: (search) => requestList('getPaymentAccountListAlone', search) },
  },

  customerSelectList: {
    title: '客户',
    placeholder: '请输入商户名称/联系人名称/手机号',
    field: 'customerList',
    label: 'businessName',
    paged: true,
    confirmable: 'found',
    required: '请选择客户',
    denied: '您没有查看客户的权限！',
    done: refreshSales,
    dock: {
      load: (search, { id, dock, roleId }, { position }) =>
        requestList('getAllReceptionUserInfoDock', {
          ...search,
          searchUserId: id,
          isDock: dock,
          isPositioning: position ? 1 : '',
          roleId,
        }),
    },
    alone: {
      load: (search, { id }, { position }) =>
        requestList('getAllReceptionUserInfoAlone', { ...search, sysUserId: id, isPositioning: position ? 1 : '' }),
    },
  },

  customerRegionList: {
    title: '客户区域',
    placeholder: '请输入客户区域',
    field: 'regionInfo',
    label: 'regionName',
    done: refreshSales,
    dock: { idFields: ['id', 'regionNo'], paged: true, load: (search) => requestList('getAllRegionsList', search) },
    alone: {
      // Customer records call the id of the region `regionId`, the list of regions calls it `id`.
      idFields: ['id', 'regionId'],
      emptyChoice: { regionId: '' },
      load: async (search) =>
        (await requestList('getRuleRegionTable', search)).map((region) => ({ ...region, regionId: region.id })),
    },
  },

  customerTypeList: {
    title: '客户分类',
    placeholder: '请输入客户分类',
    field: 'customerTypeInfo',
    label: 'supTypeName',
    dock: { load: (search) => requestList('getCustomerCategoryList', search) },
    alone: { load: (search) => requestList('getCustomerCategoryList', search) },
  },

  routeInfoList: {
    title: '路线筛选',
    placeholder: '请输入路线名称',
    field: 'routeInfo',
    label: 'routeName',
    searchedHere: true,
    confirmable: 'shown',
    emptyChoice: '',
    required: '请选择路线',
    alone: { load: ({ companyId }) => loadRoutes({ companyId }) },
  },

  lineList: {
    title: '路线',
    placeholder: '输入路线名称',
    field: 'lineInfo',
    label: 'routeName',
    done: refreshSales,
    alone: { load: loadRoutes },
  },

  goodsSearchList: {
    title: '商品选择',
    placeholder: '请输入商品选货号/条码/名称/拼音码',
    field: 'goodsInfo',
    label: 'goodsName',
    idFields: ['goodsId'],
    paged: true,
    confirmable: 'found',
    dock: {
      load: (search, { id, roleId, isSuper }) => findDockGoods({ ...search, searchUserId: id, roleId, isSuper }),
    },
    alone: {
      load: (search, { id, roleId, isSuper }) =>
        requestList('getGoodsInfoListAlone', { ...search, searchUserId: id, roleId, isSuper }),
    },
  },

  brandList: {
    title: '品牌',
    placeholder: '输入品牌名称',
    field: 'goodsBrand',
    label: 'label',
    confirmable: 'shown',
    emptyChoice: '',
    dock: { load: (search, { dock }) => requestList('getNewGoodsBrandInfoList', { ...search, isDock: dock }) },
    alone: {
      searchedHere: true,
      load: (search, { dock }) => requestList('getGoodsBrandInfoListAlone', { ...search, isDock: dock, keyWord: '' }),
    },
  },

  supplierInfoList: {
    title: '供应商',
    placeholder: '输入供应商名称',
    field: 'supplierInfo',
    label: 'branchName',
    confirmable: 'shown',
    emptyChoice: '',
    required: '请选择供应商',
    dock: { load: (search, { dock }) => requestList('getNewSupplierInfoList', { ...search, isDock: dock }) },
    alone: {
      label: 'supplierName',
      load: (search, { dock }) => requestList('getSupplierInfoAlone', { ...search, isDock: dock }),
    },
  },

  storeInfoList: {
    title: '机构选择',
    placeholder: '请输入机构名称',
    field: 'storeInfo',
    label: 'storeName',
    idFields: ['storeNo'],
    paged: true,
    dock: {
      load: (search, { id }, { active }) =>
        requestList(active ? 'getStoreInfoList' : 'getStoreInfoListSearch', { ...search, sysUserId: id }),
    },
  },

  goodsPromoList: {
    title: '商品标签',
    placeholder: '输入标签名称',
    field: 'goodsPromoInfo',
    label: 'goodsPromoName',
    alone: { load: (search, { id }) => requestList('getGoodsPromoInfoListAlone', { ...search, sysUserId: id }) },
  },

  goodsClassify: {
    title: '商品分类',
    placeholder: '输入分类名称',
    field: 'goodsClassify',
    label: 'name',
    confirmable: 'shown',
    emptyChoice: '',
    alone: {
      load: (search, { id, dock, storeNo }) =>
        requestList('getNewGoodsTypeInfoList', { ...search, isDock: dock, sysUserId: id, storeNo }),
    },
  },
}
