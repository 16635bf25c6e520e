/** Converts goods between the form and the requests of the service. */

import { request, requestList, requestReply } from '@/service/api'
import type { Data } from '@/service/http'
import type { GoodsUnit, LevelPrice, Places, Specification } from '@/store/goodsParts'
import type { CompanyConfig } from '@/store/store'
import { userInfo, userParams } from '@/store/user'
import { type Level, levelPriceOf, levelsOf, savedLevelsOf, savedUnitPriceOf } from './prices'
import type { Variant } from './specifications'

/** Loads the price levels. Their id becomes `userLevelId`, because the `id` of a level price is that of the price. */
export async function loadLevels(
  user: object = { isFromMobileAdminUser: true, sysUserId: userInfo().id },
): Promise<Level[]> {
  const { companyId } = userInfo()
  const levels = await requestList('getAllUserLevelInfo', { companyId, ...user }, { errAlert: false })
  return levels.map(({ id: userLevelId, ...level }) => ({ ...level, userLevelId }))
}

/** Goods in the form. Fields that are missing in `toRecord` are never sent. */
export interface Goods extends Places {
  /** Missing for new goods. */
  goodsId?: number
  goodsName: string
  goodsCode: string
  barcode: string
  goodsTypeId?: number
  goodsTypeName?: string
  goodsBrandId?: number
  goodsBrandName?: string
  /** The unit names of saved goods with variants. */
  goodsUnit?: string
  goodsSize: string
  supplierId?: number
  supplierName?: string
  bindWarehouseId?: number
  bindWarehouseName?: string
  goodsSort: number | string
  goodsDesc: string
  goodsIntroduce: string
  goodsExplain: string
  goodsNote: string
  /** Period of the purchase limit: 0 no limit, 1 day, 2 week, 3 month. */
  limitRule: number
  goodsLimit: number | string
  /** Only shown, and only for saved goods. */
  orderPrice?: number | string
  virtualSaleNum: number | string
  virtualStock: number | string
  isShelve: boolean
  isRefund: boolean
  isHave: boolean
  isSpecification: boolean
  tags: { id: number | string; goodsPromoName?: string }[]
  pictures: { url: string }[]
  detailPictures: { url: string }[]
  units: GoodsUnit[]
  specifications: Specification[]
  rows: Variant[]
  /** The price levels, for variants without level prices of their own. */
  levels: LevelPrice[]
}

export const newGoods = (): Goods => ({
  goodsName: '',
  goodsCode: '',
  barcode: '',
  goodsSize: '',
  goodsSort: 0,
  goodsDesc: '',
  goodsIntroduce: '',
  goodsExplain: '',
  goodsNote: '',
  limitRule: 0,
  goodsLimit: 0,
  virtualSaleNum: '',
  virtualStock: '',
  isShelve: true,
  isRefund: false,
  isHave: true,
  isSpecification: false,
  tags: [],
  pictures: [],
  detailPictures: [],
  units: [],
  specifications: [],
  rows: [],
  levels: [],
})

export const unitNames = ({ units, goodsUnit }: Goods) => units.map((unit) => unit.goodsUnit).join('、') || goodsUnit

/** Converts saved goods for the form. */
function toForm(record: Data): Goods {
  const list = (name: string): Data[] => record[name] ?? []
  const { isSpecification, goodsPromoId } = record
  const units = list('goodsPackInfoList').map((unit) => ({
    ...unit,
    orderPriceList: list('levelPackInfoList')
      .filter((level) => level.packId === unit.id)
      .map((level) => ({ ...level, price: savedUnitPriceOf(level.orderPrice, unit.orderPrice, level) })),
  }))
  const specifications = list('specificationInfoList').map(({ specificationMapList, ...specification }) => ({
    ...specification,
    smallSpecificationInfoMapList: specificationMapList ?? [],
  }))
  const levels = list('levelSpecificationInfoList')
  const rows = list('goodsSpecificationInfoList').map((row) => ({
    ...row,
    bigSpecificationIds: row.bigSpecificationIds ?? [],
    smallSpecificationNames: row.smallSpecificationNames ?? [],
    isEnable: Number(row.isEnable) === 1,
    lessFlag: row.lessFlag || 1,
    levelSpecificationInfoList: savedLevelsOf(row.levelSpecificationInfoList, levels, row.orderPrice),
  }))
  return {
    ...record,
    tags: (goodsPromoId ? String(goodsPromoId).split(',') : []).map((id, index) => ({
      id,
      goodsPromoName: list('goodsPromoNameList')[index],
    })),
    pictures: list('goodsImageInfoList').map((url) => ({ url })),
    detailPictures: list('goodsDetailImageInfoList').map((url) => ({ url })),
    units: isSpecification ? [] : units,
    specifications: isSpecification ? specifications : [],
    rows: isSpecification ? rows : [],
    levels,
  }
}

export async function loadSavedGoods(goodsId: number): Promise<Goods> {
  const record = await request('getEditGoodsDetailInfoAlone', { ...userParams(), goodsId }, { errAlert: false })
  return { ...toForm(record), goodsId }
}

/** Converts the form to the parameters of the service. */
function toRecord(goods: Goods, { isOpenSorting }: CompanyConfig) {
  const { id: sysId, companyId, roleId } = userInfo()
  const { goodsId, isSpecification, rows, levels } = goods
  const units = isSpecification ? [] : goods.units
  const [smallest] = goods.units
  /** These are only sent for saved goods. */
  const ifSaved = (fields: object) => (goodsId ? fields : {})

  const placesOf = (places: Places) => ({
    locationId: places.locationId ?? '',
    locationIdName: places.locationIdName ?? '',
    extraLocationId: places.extraLocationId ?? '',
    extraLocationName: places.extraLocationName ?? '',
  })

  return {
    sysId,
    companyId,
    ...ifSaved({
      goodsId,
      roleId,
      sysUserId: sysId,
      businessType: 6,
      originType: 2,
      goodsLevelSpecificationInfoList: levels,
    }),
    goodsName: goods.goodsName,
    goodsCode: goods.goodsCode,
    barcode: goods.barcode,
    goodsTypeId: goods.goodsTypeId,
    goodsBrandId: goods.goodsBrandId ?? '',
    goodsPromoIds: goods.tags.map(({ id }) => id).join(),
    goodsUnit: smallest && !(goodsId && isSpecification) ? smallest.goodsUnit : unitNames(goods),
    goodsSize: goods.goodsSize,
    isShelve: goods.isShelve,
    isRefund: goods.isRefund,
    isHave: goods.isHave,
    virtualSaleNum: goods.virtualSaleNum,
    virtualStock: goods.virtualStock,
    goodsPackInfoList: units.map((unit, index) => ({
      ...ifSaved({ id: unit.id ?? '' }),
      goodsUnit: unit.goodsUnit,
      isShow: unit.isShow,
      unitFactor: unit.unitFactor,
      inPrice: unit.inPrice || 0,
      orderPrice: unit.orderPrice,
      marketPrice: unit.marketPrice || 0,
      memberPrice: unit.memberPrice || 0,
      isLarge: !!unit.isLarge,
      barcode: index ? unit.barcode : goodsId && goods.barcode,
      locationId: unit.locationId ?? '',
      extraLocationId: unit.extraLocationId ?? '',
    })),
    goodsLevelPackInfoList: units.flatMap(({ goodsUnit, orderPriceList = [] }) =>
      orderPriceList.map((level) => ({
        ...ifSaved({ id: level.id ?? '' }),
        goodsUnit,
        userLevelId: level.userLevelId,
        orderPrice: level.price,
        lessFlag: level.lessFlag,
        lessLimit: level.lessLimit,
      })),
    ),
    goodsImageInfoList: goods.pictures.map(({ url }) => url),
    goodsDetailImageInfoList: goods.detailPictures.map(({ url }) => url),
    isSpecification,
    specificationInfoList: goods.specifications.map((specification) => ({
      largeSpecificationId: specification.largeSpecificationId,
      ...ifSaved({
        largeSpecificationSort: specification.largeSpecificationSort,
        largeSpecificationName: specification.largeSpecificationName,
      }),
      specificationMapList: specification.smallSpecificationInfoMapList,
    })),
    goodsSpecificationInfoList: rows.map((row) => ({
      companyId,
      ...ifSaved({
        specificationId: row.specificationId ?? '',
        smallSpecificationRelationIdGroup: row.smallSpecificationRelationIdGroup,
        largeSpecificationRelationIdGroup: row.largeSpecificationRelationIdGroup,
      }),
      smallSpecificationIds: row.smallSpecificationIds,
      bigSpecificationIds: row.bigSpecificationIds,
      barcode: row.barcode,
      orderPrice: row.orderPrice,
      inPrice: row.inPrice,
      marketPrice: row.marketPrice,
      memberPrice: row.memberPrice,
      lessFlag: row.lessFlag,
      lessLimit: Number(row.lessLimit) ? row.lessLimit : 1,
      virtualStock: row.virtualStock,
      isEnable: Number(row.isEnable),
      isLarge: row.isLarge,
      imageUrl: row.imageUrl,
      levelSpecificationInfoList: levelsOf(row.levelSpecificationInfoList, levels).map((level) => ({
        ...ifSaved({ id: level.id ?? '', specificationId: row.specificationId ?? '' }),
        userLevelId: level.userLevelId,
        orderPrice: levelPriceOf(level, row.orderPrice),
      })),
      ...placesOf(row),
      limitRule: row.limitRule,
      goodsLimit: row.goodsLimit,
    })),
    supplierId: goods.supplierId ?? '',
    goodsDesc: goods.goodsDesc,
    goodsIntroduce: goods.goodsIntroduce,
    goodsExplain: goods.goodsExplain,
    goodsNote: goods.goodsNote,
    goodsSort: Number(goods.goodsSort),
    bindWarehouseId: goods.bindWarehouseId ?? '',
    limitRule: goods.limitRule,
    goodsLimit: Number(goods.goodsLimit),
    ...(!isSpecification && (goodsId || isOpenSorting) && placesOf(goods)),
  }
}

/** Creates the goods, or updates saved ones. Returns the service's message. */
export async function saveGoods(goods: Goods, config: CompanyConfig) {
  const api = goods.goodsId ? 'updateGoodsInfoAlone' : 'addGoodsInfoAlone'
  return (await requestReply(api, toRecord(goods, config), { stringify: false, errAlert: false })).msg
}
