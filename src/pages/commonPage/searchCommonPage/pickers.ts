/** Everything that is chosen on a screen of its own: what both kinds of company share, then what differs. */
import type { Field, Picker, Row } from '@/components/picker'
import { custLevels } from '@/store/customer'
import { write } from '@/store/storage'
import type { Mode } from '@/store/user'
import { findDockGoods } from '@/trade/catalogue'
import { ask, askList, rowsOf } from '@/utils/ask'

type Own<F extends Field> = Pick<Picker<F>, 'load'> & Partial<Picker<F>>
type Definition<F extends Field = Field> = F extends Field ? Omit<Picker<F>, 'load'> & { [M in Mode]?: Own<F> } : never

const refreshSales = () => write('refreshSalesGoods', true)

const routes = async (params: Record<string, unknown>): Promise<Row[]> =>
  rowsOf((await ask('getRouteInfoAloneList', params))?.zqRouteInfoAloneResDTOList)

export const definitions: Record<string, Definition> = {
  branchList: {
    title: '仓库',
    placeholder: '输入仓库/门店名称',
    field: 'branchInfo',
    label: 'branchName',
    required: '请选择仓库',
    done: refreshSales,
    dock: {
      by: ['branchNo'],
      counts: 'shown',
      load: (search, { id }) => askList('getNewBranchInfoList', { ...search, searchUserId: id }),
    },
    alone: {
      label: 'warehouseName',
      place({ isInventoryAlertList, isAddAlertGoods }) {
        if (isInventoryAlertList) return 'branchInfo_inventoryAlertList'
        if (isAddAlertGoods) return 'branchInfo_addAlertGoods'
      },
      load: (search, { id }) => askList('getWarehouseListInfo', { ...search, sysUserId: id }),
    },
  },

  departmentList: {
    title: '部门',
    placeholder: '输入部门名称',
    field: 'departmentInfo',
    label: 'deptName',
    dock: { load: (search, { id }) => askList('getSalesDeptInfoDock', { ...search, sysUserId: id }) },
    alone: { load: (search, { id }) => askList('getDepartmentListInfo', { ...search, sysUserId: id }) },
  },

  businessList: {
    title: '业务员',
    placeholder: '请输入业务员名称',
    field: 'businessList',
    label: 'name',
    by: ['id', 'businessCode'],
    paged: true,
    done: refreshSales,
    dock: { load: (search, { id }) => askList('getDeptCodeInfoDock', { ...search, sysUserId: id }) },
    alone: { load: (search, { id }) => askList('getSalesManListInfo', { ...search, sysUserId: id }) },
  },

  priceList: {
    title: '价格级别',
    field: 'priceInfo',
    label: 'label',
    dock: { by: ['value'], load: async () => custLevels },
    alone: {
      title: '客户等级',
      label: 'levelName',
      load: (search, { id }, { isFromMobileAdminUser }) =>
        askList('getAllUserLevelInfo', {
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
    alone: { load: (search) => askList('getPaymentAccountListAlone', search) },
  },

  customerSelectList: {
    title: '客户',
    placeholder: '请输入商户名称/联系人名称/手机号',
    field: 'customerList',
    label: 'businessName',
    paged: true,
    counts: 'found',
    required: '请选择客户',
    denied: '您没有查看客户的权限！',
    done: refreshSales,
    dock: {
      load: (search, { id, dock, roleId }, { position }) =>
        askList('getAllReceptionUserInfoDock', {
          ...search,
          searchUserId: id,
          isDock: dock,
          isPositioning: position ? 1 : '',
          roleId,
        }),
    },
    alone: {
      load: (search, { id }, { position }) =>
        askList('getAllReceptionUserInfoAlone', { ...search, sysUserId: id, isPositioning: position ? 1 : '' }),
    },
  },

  customerRegionList: {
    title: '客户区域',
    placeholder: '请输入客户区域',
    field: 'regionInfo',
    label: 'regionName',
    done: refreshSales,
    dock: { by: ['id', 'regionNo'], paged: true, load: (search) => askList('getAllRegionsList', search) },
    alone: {
      // A customer knows his region by `regionId`, the table of regions by `id`.
      by: ['id', 'regionId'],
      none: { regionId: '' },
      load: async (search) =>
        (await askList('getRuleRegionTable', search)).map((region) => ({ ...region, regionId: region.id })),
    },
  },

  customerTypeList: {
    title: '客户分类',
    placeholder: '请输入客户分类',
    field: 'customerTypeInfo',
    label: 'supTypeName',
    dock: { load: (search) => askList('getCustomerCategoryList', search) },
    alone: { load: (search) => askList('getCustomerCategoryList', search) },
  },

  routeInfoList: {
    title: '路线筛选',
    placeholder: '请输入路线名称',
    field: 'routeInfo',
    label: 'routeName',
    searchedHere: true,
    counts: 'shown',
    none: '',
    required: '请选择路线',
    alone: { load: ({ companyId }) => routes({ companyId }) },
  },

  lineList: {
    title: '路线',
    placeholder: '输入路线名称',
    field: 'lineInfo',
    label: 'routeName',
    done: refreshSales,
    alone: { load: routes },
  },

  goodsSearchList: {
    title: '商品选择',
    placeholder: '请输入商品选货号/条码/名称/拼音码',
    field: 'goodsInfo',
    label: 'goodsName',
    by: ['goodsId'],
    paged: true,
    counts: 'found',
    dock: {
      load: (search, { id, roleId, isSuper }) => findDockGoods({ ...search, searchUserId: id, roleId, isSuper }),
    },
    alone: {
      load: (search, { id, roleId, isSuper }) =>
        askList('getGoodsInfoListAlone', { ...search, searchUserId: id, roleId, isSuper }),
    },
  },

  brandList: {
    title: '品牌',
    placeholder: '输入品牌名称',
    field: 'goodsBrand',
    label: 'label',
    counts: 'shown',
    none: '',
    dock: { load: (search, { dock }) => askList('getNewGoodsBrandInfoList', { ...search, isDock: dock }) },
    alone: {
      searchedHere: true,
      load: (search, { dock }) => askList('getGoodsBrandInfoListAlone', { ...search, isDock: dock, keyWord: '' }),
    },
  },

  supplierInfoList: {
    title: '供应商',
    placeholder: '输入供应商名称',
    field: 'supplierInfo',
    label: 'branchName',
    counts: 'shown',
    none: '',
    required: '请选择供应商',
    dock: { load: (search, { dock }) => askList('getNewSupplierInfoList', { ...search, isDock: dock }) },
    alone: {
      label: 'supplierName',
      load: (search, { dock }) => askList('getSupplierInfoAlone', { ...search, isDock: dock }),
    },
  },

  storeInfoList: {
    title: '机构选择',
    placeholder: '请输入机构名称',
    field: 'storeInfo',
    label: 'storeName',
    by: ['storeNo'],
    paged: true,
    dock: {
      load: (search, { id }, { active }) =>
        askList(active ? 'getStoreInfoList' : 'getStoreInfoListSearch', { ...search, sysUserId: id }),
    },
  },

  goodsPromoList: {
    title: '商品标签',
    placeholder: '输入标签名称',
    field: 'goodsPromoInfo',
    label: 'goodsPromoName',
    alone: { load: (search, { id }) => askList('getGoodsPromoInfoListAlone', { ...search, sysUserId: id }) },
  },

  goodsClassify: {
    title: '商品分类',
    placeholder: '输入分类名称',
    field: 'goodsClassify',
    label: 'name',
    counts: 'shown',
    none: '',
    alone: {
      load: (search, { id, dock, storeNo }) =>
        askList('getNewGoodsTypeInfoList', { ...search, isDock: dock, sysUserId: id, storeNo }),
    },
  },
}
