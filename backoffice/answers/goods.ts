import { type Goods, type GoodsClass, priceFor, stockOf } from '../model/goods.ts'
import { roundQuantity } from '../model/random.ts'
import type { Model } from '../model.ts'
import { qrCode } from '../qrCode.ts'
import { type Answer, type Answers, findById, type Params, pageOf } from '../reply.ts'
import { sales } from '../reports.ts'

const goodsOf = ({ goodsId }: Params, { goods }: Model) => findById(goods, goodsId)

export const flattenClasses = (classes: GoodsClass[]): GoodsClass[] =>
  classes.flatMap((goodsClass) => [goodsClass, ...flattenClasses(goodsClass.children ?? [])])

/** Returns a function that checks goods against the search text, barcode and filters in `params`. */
export function goodsFilter(params: Params, { classes, brands, suppliers }: Model) {
  const {
    keyWord = '',
    barcode,
    goodsTypeId,
    goodsBrandId,
    goodsBrandCode,
    supplierId,
    supcustNo,
    isHaveImage,
  } = params
  const classIds = goodsTypeId && flattenClasses([findById(flattenClasses(classes), goodsTypeId)]).map(({ id }) => id)
  const brand = brands.find(({ id, typeNo }) => id === Number(goodsBrandId) || typeNo === goodsBrandCode)
  const supplier = suppliers.find(({ id, no }) => id === Number(supplierId) || no === supcustNo)
  const tagIds = (params.goodsPromoIdList ?? params.goodsPromoIds?.split(',') ?? []).filter(Boolean).map(Number)
  return (goods: Goods) => {
    const codes = [goods.barcode, ...goods.packs.map((pack) => pack.barcode)]
    return (
      [goods.goodsName, goods.goodsCode, ...codes].some((text) => text.includes(keyWord)) &&
      (!barcode || codes.includes(barcode)) &&
      (!classIds || classIds.includes(goods.classId)) &&
      (!brand || goods.brandId === brand.id) &&
      (!supplier || goods.supplierId === supplier.id) &&
      (!tagIds.length || goods.tagIds.some((id) => tagIds.includes(id))) &&
      (!isHaveImage || isHaveImage.includes(Number(!!goods.imageUrl)))
    )
  }
}

const statuses: Record<number, (goods: Goods) => boolean> = {
  1: (goods) => goods.isShelve,
  2: (goods) => !!goods.activity?.isValid || !!goods.gift,
  3: (goods) => !goods.isShelve,
}

/** One page of the goods list, or only the product with `goodsId`. */
function filterGoods(params: Params, model: Model) {
  const { goodsId, secondSelect, isDisableStr } = params
  const isMatch = goodsFilter(params, model)
  const hasStatus = statuses[secondSelect] ?? (() => true)
  const matches = model.goods.filter(
    (goods) =>
      (!goodsId || goods.id === Number(goodsId)) &&
      isMatch(goods) &&
      hasStatus(goods) &&
      (!isDisableStr || isDisableStr.includes(Number(goods.isDisable))),
  )
  return pageOf(matches, params)
}

/** In smallest units. */
function soldOf({ id, packs, virtualSaleNum }: Goods, model: Model) {
  const lines = sales(model).flatMap((order) => order.lines.filter(({ goodsId }) => goodsId === id))
  return roundQuantity(
    lines.reduce((sum, { packId, num }) => sum + num * findById(packs, packId).factor, virtualSaleNum),
  )
}

/** Fields of lists and details that both kinds of company have. */
const commonFields = (goods: Goods, model: Model) => ({
  goodsId: goods.id,
  goodsName: goods.goodsName,
  goodsCode: goods.goodsCode,
  barcode: goods.barcode,
  goodsUnit: goods.unit,
  isShelve: goods.isShelve,
  packNum: goods.packs.length,
  salePrice: goods.packs[0].price.toFixed(2),
  saleNum: soldOf(goods, model),
})

const dockRow = (goods: Goods, model: Model) => ({ ...commonFields(goods, model), imageUrl: goods.imageUrl || null })

const aloneRow = (goods: Goods, model: Model) => ({
  ...commonFields(goods, model),
  goodsPrice: goods.packs[0].price,
  goodsImgUrl: goods.imageUrl || null,
  isDisable: goods.isDisable,
})

/** Detail fields that both kinds of company have. */
const detailFields = (goods: Goods, model: Model) => ({
  ...commonFields(goods, model),
  goodsTypeName: findById(flattenClasses(model.classes), goods.classId).name,
  isRefund: goods.isRefund,
  isHave: model.warehouses.some(({ id }) => stockOf(goods, id)),
  virtualStock: goods.virtualStock,
})

const urls = (pictures: string[]) => (pictures.length ? pictures.map((url) => ({ url })) : null)
const tagsOf = (goods: Goods, { goodsTags }: Model) => goods.tagIds.map((id) => findById(goodsTags, id).goodsPromoName)

function dockDetail(params: Params, model: Model) {
  const goods = goodsOf(params, model)
  return {
    ...detailFields(goods, model),
    brandName: findById(model.brands, goods.brandId)?.label,
    lessFlag: goods.lessFlag,
    lessLimit: goods.lessLimit,
    goodsDesc: goods.description || null,
    virtualSaleNumber: goods.virtualSaleNum,
    goodsPromoNameList: tagsOf(goods, model),
    goodsImageList: urls(goods.pictures),
    goodsDetailImageList: urls(goods.detailPictures),
    goodsBranchStockList: model.warehouses.map(({ id, no, name }) => ({
      branchNo: no,
      branchName: name,
      goodsStock: stockOf(goods, id),
    })),
    allGoodsPackResDTOList: goods.packs.map(({ id, unit, isShow }) => ({ id, unitNo: unit, isShow })),
    goodsPackResDTOList: goods.packs
      .filter((pack) => pack.isShow)
      .map((pack) => ({
        unitNo: pack.unit,
        packNum: pack.factor,
        price: pack.inPrice,
        basePrice: priceFor(pack, 1),
        basePrice2: priceFor(pack, 2),
        basePrice3: priceFor(pack, 3),
        salePrice: pack.price,
        vipPrice: priceFor(pack, 7),
      })),
    lookGoodsInPrice: model.roles.some(
      ({ id, rights }) => id === Number(params.roleId) && rights.includes('goodsInPrice'),
    ),
    lookGoodsOrderPrice: true,
  }
}

/** Returns the names of the area and of the location. */
export function locationNames(locationId: number | undefined, { storageAreas }: Model) {
  const area = storageAreas.find(({ locations }) => locations.some(({ id }) => id === locationId))
  return [area?.reservoirAreaName, area?.locations.find(({ id }) => id === locationId)?.locationName]
}

function aloneDetail(params: Params, model: Model) {
  const goods = goodsOf(params, model)
  const { isSpecification, packs, virtualStock } = goods
  const lines = packs.map((pack) => {
    const { unit, inPrice, price } = pack
    const prices = [inPrice, ...model.levels.map(({ id }) => priceFor(pack, id))].map((amount) => amount.toFixed(2))
    const name = isSpecification ? 'goodsSpecificationLevelPriceList' : 'goodsPackLevelPriceList'
    return { goodsUnit: unit, orderPrice: price, virtualStock, [name]: prices }
  })
  return {
    ...detailFields(goods, model),
    isSpecification,
    goodsSize: goods.size,
    goodsBrandName: findById(model.brands, goods.brandId)?.label,
    bindWarehouseName: model.warehouses[0].name,
    promoNameSet: tagsOf(goods, model),
    goodsImageInfoList: goods.pictures.map((imageUrl) => ({ imageUrl })),
    goodsDetailImageInfoList: goods.detailPictures.map((imageUrl) => ({ imageUrl })),
    goodsPackInfoList: isSpecification ? null : lines,
    goodsSpecificationInfoList: isSpecification ? lines : null,
    levelNameList: ['进货价', ...model.levels.map(({ levelName }) => levelName)],
    locationList: packs.map(({ unit, locationId, extraLocationId }) => {
      const [areaName, locationName] = locationNames(locationId, model)
      const [extraAreaName, extraLocationName] = locationNames(extraLocationId, model)
      return { packOrSpecification: unit, areaName, locationName, extraAreaName, extraLocationName }
    }),
    goodsStockInfoList: packs.flatMap(({ unit, factor, stock }) =>
      model.warehouses.map(({ id, name }) => ({
        goodsUnit: unit,
        virtualStockNum: virtualStock,
        warehouseName: name,
        stockNum: isSpecification ? stock[id] : Math.floor(stockOf(goods, id) / factor),
      })),
    ),
  }
}

const shelve: Answer = (params, model) => {
  goodsOf(params, model).isShelve = params.isShelve === '1'
}

export const goods: Answers = {
  // Connected companies get a reply nested in the reply.
  getNewGoodsInfoList: (params, model) => ({
    status: 200,
    msg: '',
    data: filterGoods(params, model).map((goods) => dockRow(goods, model)),
  }),
  getNewGoodsInfoListById: (params, model) => dockRow(goodsOf(params, model), model),
  getNewGoodsInfoDetail: dockDetail,
  updateNewGoodsInfoShelve: shelve,
  editNewGoodsInfo(params, model) {
    const goods = goodsOf(params, model)
    Object.assign(goods, {
      description: params.goodsDesc,
      virtualStock: Number(params.virtualStock),
      virtualSaleNum: Number(params.virtualSaleNumber),
      isShelve: params.isShelve === 'true',
      isRefund: params.isRefund === 'true',
      pictures: params.goodsImageList ?? [],
      detailPictures: params.goodsDetailImageList ?? [],
    })
    for (const { id, isShow } of params.allGoodsPackResDTOList) findById(goods.packs, id).isShow = isShow === 'true'
  },
  SyncGoodsInfo() {},

  getGoodsInfoListAlone: (params, model) => ({
    list: filterGoods(params, model).map((goods) => aloneRow(goods, model)),
  }),
  getGoodsDetailInfoAlone: aloneDetail,
  updateGoodsShelveInfoAlone: shelve,
  updateGoodsDisableStatusInfoAlone(params, model) {
    goodsOf(params, model).isDisable = params.setIsDisable === 1
  },

  getGoodsUrlQrcode: ({ companyId, goodsId }) => qrCode(`https://example.com/goods?c=${companyId}&id=${goodsId}`),
}
