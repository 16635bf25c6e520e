/** Requests and user rights for the goods list, for connected (`dock`) and standalone (`alone`) companies. */

import type { ListQuery } from '@/composables/lists'
import { NoResponseError, request, requestList, requestReply } from '@/service/api'
import { getCompanyConfiguration, getSysConfig } from '@/service/companyConfig'
import { loadAloneRights, loadDockRights } from '@/service/rights'
import { onlyManagersEdit } from '@/store/companySwitches'
import type { GoodsSearch } from '@/store/orderGoods'
import { store } from '@/store/store'
import { type Mode, userInfo, userParams } from '@/store/user'
import { findDockGoods } from '@/trade/cart/catalogue'

/** Uses the field names of connected companies. */
export interface GoodsRow {
  goodsId: number
  goodsName: string
  goodsCode: string
  barcode: string
  salePrice: number | string
  imageUrl?: string
  /** Number of units or variants. */
  packNum: number
  isShelve: boolean
  /** Only standalone companies can disable goods. */
  isDisable?: boolean
  /** Only shown on the poster. */
  goodsUnit: string
  /** Quantity sold. Only shown on the poster. */
  saleNum: number
}

type GoodsStatus = Pick<GoodsRow, 'goodsId' | 'isShelve' | 'isDisable'>

export interface GoodsRights {
  look: boolean
  shelve: boolean
  edit: boolean
  /** Whether the user may see purchase prices. In connected companies, the goods contain this. */
  inPrice?: boolean
}

export interface GoodsCriteria {
  /** The last scanned barcode. It only counts while it is still the search text. */
  scanned: string
  /** Index of the tab. Undefined until the user taps one. */
  secondSelect?: number
  /** An empty record means all classes. */
  goodsClass: { id?: number; name?: string }
}

type GoodsQuery = ListQuery<GoodsCriteria, 'goodsSearchInfo'>

interface GoodsApi {
  folder: '/pages/goods/goods_dock' | '/pages/goods/goods_alone'
  editor: '/pages/goods/goods_dock/editGoodsDetail' | '/pages/goods/goods_alone/editGoods'
  /** Storage key for the id of changed goods, whose row the list reloads. */
  changedRowKey: 'refreshInfo' | 'refreshInfoGoods'
  /** Loads the company settings for the list and its filter. */
  prepare(): Promise<unknown>
  loadRights(): Promise<GoodsRights>
  /** An empty list is reloaded when it is shown again. */
  reloadsIfEmpty?: true
  loadPage(query: GoodsQuery): Promise<GoodsRow[]>
  /** Loads a single row again after a change. */
  loadRow(goodsId: number, filter: GoodsSearch): Promise<GoodsRow | undefined>
  isFiltered(filter?: GoodsSearch): boolean
  /** Puts goods on sale in a store, or takes them off. */
  shelve(goods: GoodsStatus, storeNo?: string): Promise<{ msg: string }>
  /** The message if the user lacks the right for that. */
  shelveDeniedText(action: string): string
  /** Disables or enables goods. */
  stop?(goods: GoodsStatus): Promise<{ msg: string }>
  /** The number of the store whose goods are listed. */
  storeOf?(filter: GoodsSearch): string
  /** The number of the store for the detail and the edit screen. */
  shownStoreOf?(filter: GoodsSearch): Promise<string>
  /** The codes on a card, in this order. */
  codes: [label: string, field: 'goodsCode' | 'barcode'][]
  hasSync?: true
  /** Whether the user may add goods. Missing if the app can't add any. */
  canAdd?(): boolean
}

const joinValues = (options: { value: number }[] = []) => options.map(({ value }) => value).join()

/** Parameters that are the same in both modes. */
function commonParams({ keyWord, scanned, goodsClass, filter, pageNum, pageSize }: GoodsQuery) {
  const { companyId, id: searchUserId, roleId, isSuper } = userInfo()
  const barcode = keyWord === scanned ? scanned : ''
  return {
    companyId,
    searchUserId,
    roleId,
    isSuper,
    pageNum,
    pageSize,
    keyWord: barcode ? '' : keyWord,
    barcode,
    selectGoodsType: '',
    goodsTypeId: goodsClass.id ?? '',
    isHaveImage: joinValues(filter.isShowGoodsImg),
  }
}

/** For users of all stores ("*"), this is the first store. */
const ownStore = () => (userInfo().storeNo === '*' ? '00' : userInfo().storeNo)
const chosenStore = ({ storeInfo }: GoodsSearch) => (storeInfo?.storeName ? storeInfo.storeNo! : undefined)
const storeOf = (filter: GoodsSearch) => chosenStore(filter) ?? ownStore()

const dock: GoodsApi = {
  folder: '/pages/goods/goods_dock',
  editor: '/pages/goods/goods_dock/editGoodsDetail',
  changedRowKey: 'refreshInfo',
  prepare: getSysConfig,
  storeOf,
  async shownStoreOf(filter) {
    if (store.isStartOrganization === undefined) {
      await getSysConfig().catch((error) => {
        if (error instanceof NoResponseError) throw error // if the service refuses, assume a single store
      })
    }
    return chosenStore(filter) ?? (store.isStartOrganization ? ownStore() : '00')
  },
  isFiltered: (filter) => !!filter,
  shelveDeniedText: (action) => `您没有${action}商品的权限!`,
  codes: [
    ['货号:', 'goodsCode'],
    ['条码:', 'barcode'],
  ],
  hasSync: true,

  async loadRights() {
    const { goodsLook, goodsShelve, goodsUpdate } = await loadDockRights()
    return { look: goodsLook, shelve: goodsShelve, edit: goodsUpdate }
  },

  loadPage: (query) =>
    findDockGoods({
      ...commonParams(query),
      secondSelect: query.secondSelect || '',
      goodsBrandCode: query.filter.goodsBrand?.typeNo ?? '',
      supcustNo: query.filter.supplierInfo?.branchNo ?? '',
      goodsPromoIds: (query.filter.goodsPromoIdLis ?? []).map(({ id }) => id).join(),
      storeNo: storeOf(query.filter),
    }),
  loadRow(goodsId, filter) {
    return request('getNewGoodsInfoListById', { ...userParams(), goodsId, storeNo: storeOf(filter) })
  },

  shelve({ goodsId, isShelve }, storeNo) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    const change = { companyId, roleId, goodsId, isShelve: isShelve ? 0 : 1, sysUserId, storeNo }
    return requestReply('updateNewGoodsInfoShelve', change)
  },
}

const aloneRows = async (params: Record<string, unknown>): Promise<GoodsRow[]> => {
  const list = await requestList('getGoodsInfoListAlone', params)
  return list.map((row) => ({ ...row, salePrice: row.goodsPrice, imageUrl: row.goodsImgUrl }))
}

const alone: GoodsApi = {
  folder: '/pages/goods/goods_alone',
  editor: '/pages/goods/goods_alone/editGoods',
  changedRowKey: 'refreshInfoGoods',
  prepare: getCompanyConfiguration,
  reloadsIfEmpty: true,
  isFiltered: (filter = {}) => Object.keys(filter).length > 0,
  shelveDeniedText: () => '您没有上下架的权限!',
  codes: [
    ['条码:', 'barcode'],
    ['货号:', 'goodsCode'],
  ],
  canAdd: () => userInfo().isDefault || !onlyManagersEdit(),

  async loadRights() {
    const { goodsLook, goodsMaintain, goodsInPrice } = await loadAloneRights(1)
    return { look: goodsLook, shelve: goodsMaintain, edit: goodsMaintain, inPrice: goodsInPrice }
  },

  loadPage: (query) =>
    aloneRows({
      ...commonParams(query),
      secondSelect: query.secondSelect ?? '',
      goodsBrandId: query.filter.goodsBrand?.id ?? '',
      supplierId: query.filter.supplierInfo?.id ?? '',
      bindWarehouseId: query.filter.branchInfo?.id ?? '',
      goodsPromoIdList: (query.filter.goodsPromoIdLis ?? []).map(({ id }) => id),
      isDisableStr: joinValues(query.filter.isStop),
      sysUserId: userInfo().id,
    }),
  async loadRow(goodsId) {
    const { companyId, id: searchUserId, roleId, isSuper } = userInfo()
    const search = { goodsId, secondSelect: 0, pageNum: 1, pageSize: 1 }
    return (await aloneRows({ companyId, searchUserId, roleId, isSuper, ...search }))[0]
  },

  shelve({ goodsId, isShelve }) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    const change = isShelve ? { isShelve: 0, businessType: 4 } : { isShelve: 1, businessType: 3 }
    return requestReply('updateGoodsShelveInfoAlone', {
      companyId,
      roleId,
      sysUserId,
      goodsId,
      originType: 2,
      ...change,
    })
  },
  stop({ goodsId, isDisable }) {
    const change = isDisable ? { setIsDisable: 0, businessType: 2 } : { setIsDisable: 1, businessType: 1 }
    const params = { ...userParams(), disableType: 1, goodsId, originType: 2, ...change }
    return requestReply('updateGoodsDisableStatusInfoAlone', params, { stringify: false })
  },
}

export const goodsApis: Record<Mode, GoodsApi> = { dock, alone }
