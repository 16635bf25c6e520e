import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'

const search = <Row>(rows: Row[], { keyWord = '' }: Params, ...fields: (keyof Row)[]) =>
  rows.filter((row) => fields.some((field) => String(row[field]).includes(keyWord)))

const departments: Answer = (params, model) => search(model.departments, params, 'deptName')
const staff: Answer = (params, model) => ({ list: pageOf(search(model.staff, params, 'name', 'mobile'), params) })
const stores: Answer = (params, model) => pageOf(search(model.stores, params, 'storeName'), params)
const brands: Answer = (params, model) => search(model.brands, params, 'label')

/** Options of the selection lists. */
export const choices: Answers = {
  getNewBranchInfoList: (params, model) =>
    search(model.warehouses, params, 'name').map(({ id, no, name }) => ({ id, branchNo: no, branchName: name })),
  getWarehouseListInfo: (params, model) =>
    search(model.warehouses, params, 'name').map(({ id, name }) => ({ id, warehouseName: name })),

  getSalesDeptInfoDock: departments,
  getDepartmentListInfo: departments,
  getDeptCodeInfoDock: staff,
  getSalesManListInfo: staff,
  getAllUserLevelInfo: (_, model) => model.levels,
  getPaymentAccountListAlone: (params, model) => ({
    list: search(model.paymentAccounts, params, 'accountName'),
    defaultMap: { orderDefault: 501 },
  }),

  getAllRegionsList: (params, model) => ({ list: pageOf(search(model.regions, params, 'regionName'), params) }),
  getRuleRegionTable: (params, model) => ({ list: search(model.regions, params, 'regionName') }),
  getCustomerCategoryList: (params, model) => search(model.customerTypes, params, 'supTypeName'),
  getRouteInfoAloneList: (params, model) => ({
    zqRouteInfoAloneResDTOList: search(model.routes, params, 'routeName'),
  }),

  getNewSupplierInfoList: (params, model) => ({
    list: pageOf(search(model.suppliers, params, 'name'), params).map(({ id, no, name }) => ({
      id,
      branchNo: no,
      branchName: name,
    })),
  }),
  getSupplierInfoAlone: (params, model) =>
    pageOf(search(model.suppliers, params, 'name'), params).map(({ id, name }) => ({ id, supplierName: name })),
  getStoreInfoListSearch: stores,
  getStoreInfoList: stores,

  getNewGoodsBrandInfoList: brands,
  getGoodsBrandInfoListAlone: brands,
  getGoodsPromoInfoListAlone: (params, model) => search(model.goodsTags, params, 'goodsPromoName'),
  getNewGoodsTypeInfoList: (params, model) => search(model.classes, params, 'name'),
  getNotGoodsLocationInfo: (_, model) =>
    model.storageAreas.map(({ locations, ...area }) => ({
      ...area,
      locationInfoList: locations.map((location) => ({
        ...location,
        isSelect: Number(model.goods.some(({ packs }) => packs.some((pack) => pack.locationId === location.id))),
      })),
    })),
}
