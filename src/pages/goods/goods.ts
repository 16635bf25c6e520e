/** The goods of both kinds of company: what their list asks of the service, and what the user may do there. */
import { computedDefaultUserOnlyCompanyId } from '@/store/companySwitches'
import type { GoodsSearch } from '@/store/orderGoods'
import { getCompanyConfiguration, getSysConfig, store } from '@/store/store'
import { type Mode, userInfo } from '@/store/user'
import { findDockGoods } from '@/trade/catalogue'
import { ask, askList, askReply, NoAnswer } from '@/utils/ask'
import type { Asked } from '@/utils/lists'
import { aloneRights, dockRights } from '@/utils/rights'

/** Named as connected companies do. */
export interface GoodsRow {
  goodsId: number
  goodsName: string
  goodsCode: string
  barcode: string
  salePrice: number | string
  imageUrl?: string
  /** How many units or specifications it is sold in. */
  packNum: number
  isShelve: boolean
  /** Out of use: only standalone companies stop goods. */
  isDisable?: boolean
  /** What the poster of connected companies shows besides. */
  goodsUnit: string
  saleNum: number
}

/** Goods whose status is to change. */
export type Changing = Pick<GoodsRow, 'goodsId' | 'isShelve' | 'isDisable'>

export interface Rights {
  look: boolean
  shelve: boolean
  edit: boolean
  /** Whether the user sees what the company pays. Connected companies tell that with the goods. */
  inPrice?: boolean
}

export interface Choice {
  /** What was scanned: a bar code, as long as it stands in the search box. */
  scanned: string
  /** A tab; none until the user has tapped one. */
  secondSelect?: number
  /** An empty record for all classes. */
  goodsClass: { id?: number; name?: string }
}

type Wanted = Asked<Choice, 'goodsSearchInfo'>

interface Goods {
  folder: '/pages/goods/goods_dock' | '/pages/goods/goods_alone'
  editor: '/pages/goods/goods_dock/editGoodsDetail' | '/pages/goods/goods_alone/editGoods'
  /** Where screens that change goods leave their id for the list. */
  changed: 'refreshInfo' | 'refreshInfoGoods'
  /** Asks for what the list and its filter need to know of the company. */
  prepare(): Promise<unknown>
  rights(): Promise<Rights>
  /** Whether a list that is shown without rows loads anew. */
  refills?: true
  page(asked: Wanted): Promise<GoodsRow[]>
  /** The row of one of the goods, after something about it has changed. */
  row(goodsId: number, filter: GoodsSearch): Promise<GoodsRow | undefined>
  isFiltered(filter?: GoodsSearch): boolean
  /** Puts goods on sale or takes them off, in a store. */
  shelve(goods: Changing, storeNo?: string): Promise<{ msg: string }>
  /** What a user reads who may not do that. */
  shelveDenial(deed: string): string
  /** Stops goods, or takes them into use again. */
  stop?(goods: Changing): Promise<{ msg: string }>
  /** The store whose goods are listed, and the one that the screens of single goods are for. */
  storeOf?(filter: GoodsSearch): string
  shownStoreOf?(filter: GoodsSearch): Promise<string>
  /** A row names these after its goods, in this order. */
  codes: [label: string, field: 'goodsCode' | 'barcode'][]
  hasSync?: true
  /** Whether the user may add goods, where the app can. */
  mayAdd?(): boolean
}

const joined = (options: { value: number }[] = []) => options.map(({ value }) => value).join()

/** What both services are told of a search. */
function common({ keyWord, scanned, goodsClass, filter, pageNum, pageSize }: Wanted) {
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
    isHaveImage: joined(filter.isShowGoodsImg),
  }
}

/** A user of all stores counts as one of the first. */
const ownStore = () => (userInfo().storeNo === '*' ? '00' : userInfo().storeNo)
const chosenStore = ({ storeInfo }: GoodsSearch) => (storeInfo?.storeName ? storeInfo.storeNo! : undefined)
const storeOf = (filter: GoodsSearch) => chosenStore(filter) ?? ownStore()

const dock: Goods = {
  folder: '/pages/goods/goods_dock',
  editor: '/pages/goods/goods_dock/editGoodsDetail',
  changed: 'refreshInfo',
  prepare: getSysConfig,
  storeOf,
  async shownStoreOf(filter) {
    if (store.isStartOrganization === undefined) {
      await getSysConfig().catch((error) => {
        if (error instanceof NoAnswer) throw error // refused, there is one store
      })
    }
    return chosenStore(filter) ?? (store.isStartOrganization ? ownStore() : '00')
  },
  isFiltered: (filter) => !!filter,
  shelveDenial: (deed) => `您没有${deed}商品的权限!`,
  codes: [
    ['货号:', 'goodsCode'],
    ['条码:', 'barcode'],
  ],
  hasSync: true,

  async rights() {
    const { goodsLook, goodsShelve, goodsUpdate } = await dockRights()
    return { look: goodsLook, shelve: goodsShelve, edit: goodsUpdate }
  },

  page: (asked) =>
    findDockGoods({
      ...common(asked),
      secondSelect: asked.secondSelect || '',
      goodsBrandCode: asked.filter.goodsBrand?.typeNo ?? '',
      supcustNo: asked.filter.supplierInfo?.branchNo ?? '',
      goodsPromoIds: (asked.filter.goodsPromoIdLis ?? []).map(({ id }) => id).join(),
      storeNo: storeOf(asked.filter),
    }),
  row(goodsId, filter) {
    const { companyId, id: sysUserId } = userInfo()
    return ask('getNewGoodsInfoListById', { companyId, goodsId, sysUserId, storeNo: storeOf(filter) })
  },

  shelve({ goodsId, isShelve }, storeNo) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    const change = { companyId, roleId, goodsId, isShelve: isShelve ? 0 : 1, sysUserId, storeNo }
    return askReply('updateNewGoodsInfoShelve', change)
  },
}

const aloneRows = async (params: Record<string, unknown>): Promise<GoodsRow[]> => {
  const list = await askList('getGoodsInfoListAlone', params)
  return list.map((row) => ({ ...row, salePrice: row.goodsPrice, imageUrl: row.goodsImgUrl }))
}

const alone: Goods = {
  folder: '/pages/goods/goods_alone',
  editor: '/pages/goods/goods_alone/editGoods',
  changed: 'refreshInfoGoods',
  prepare: getCompanyConfiguration,
  refills: true,
  isFiltered: (filter = {}) => Object.keys(filter).length > 0,
  shelveDenial: () => '您没有上下架的权限!',
  codes: [
    ['条码:', 'barcode'],
    ['货号:', 'goodsCode'],
  ],
  mayAdd: () => userInfo().isDefault || !computedDefaultUserOnlyCompanyId(),

  async rights() {
    const { goodsLook, goodsMaintain, goodsInPrice } = await aloneRights(1)
    return { look: goodsLook, shelve: goodsMaintain, edit: goodsMaintain, inPrice: goodsInPrice }
  },

  page: (asked) =>
    aloneRows({
      ...common(asked),
      secondSelect: asked.secondSelect ?? '',
      goodsBrandId: asked.filter.goodsBrand?.id ?? '',
      supplierId: asked.filter.supplierInfo?.id ?? '',
      bindWarehouseId: asked.filter.branchInfo?.id ?? '',
      goodsPromoIdList: (asked.filter.goodsPromoIdLis ?? []).map(({ id }) => id),
      isDisableStr: joined(asked.filter.isStop),
      sysUserId: userInfo().id,
    }),
  async row(goodsId) {
    const { companyId, id: searchUserId, roleId, isSuper } = userInfo()
    const only = { goodsId, secondSelect: 0, pageNum: 1, pageSize: 1 }
    return (await aloneRows({ companyId, searchUserId, roleId, isSuper, ...only }))[0]
  },

  shelve({ goodsId, isShelve }) {
    const { companyId, roleId, id: sysUserId } = userInfo()
    const change = isShelve ? { isShelve: 0, businessType: 4 } : { isShelve: 1, businessType: 3 }
    return askReply('updateGoodsShelveInfoAlone', { companyId, roleId, sysUserId, goodsId, originType: 2, ...change })
  },
  stop({ goodsId, isDisable }) {
    const { companyId, id: sysUserId } = userInfo()
    const change = isDisable ? { setIsDisable: 0, businessType: 2 } : { setIsDisable: 1, businessType: 1 }
    const params = { companyId, disableType: 1, goodsId, originType: 2, sysUserId, ...change }
    return askReply('updateGoodsDisableStatusInfoAlone', params, { stringify: false })
  },
}

export const goodsOf: Record<Mode, Goods> = { dock, alone }
