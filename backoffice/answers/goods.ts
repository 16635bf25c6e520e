import { type Goods, type GoodsClass, stockOf } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { qrCode } from '../qrCode.ts'
import { type Answer, type Answers, type Params, pageOf } from '../reply.ts'

export const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))!
const goodsOf = ({ goodsId }: Params, { goods }: Model) => find(goods, goodsId)

export const flat = (classes: GoodsClass[]): GoodsClass[] =>
  classes.flatMap((one) => [one, ...flat(one.children ?? [])])

/** Tells whether goods are what a screen looks for by a text or a code, and by class, brand, supplier, tags and pictures. */
export function wanted(params: Params, { classes, brands, suppliers }: Model) {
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
  const classIds = goodsTypeId && flat([find(flat(classes), goodsTypeId)]).map(({ id }) => id)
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

/** One page of the catalogue, or the goods that the list asks for by their id. */
function listed(params: Params, model: Model) {
  const { goodsId, secondSelect, isDisableStr } = params
  const suits = wanted(params, model)
  const hasStatus = statuses[secondSelect] ?? (() => true)
  const found = model.goods.filter(
    (goods) =>
      (!goodsId || goods.id === Number(goodsId)) &&
      suits(goods) &&
      hasStatus(goods) &&
      (!isDisableStr || isDisableStr.includes(Number(goods.isDisable))),
  )
  return pageOf(found, params)
}

const soldOf = ({ id, virtualSaleNum }: Goods, { orders }: Model) =>
  orders.flatMap(({ lines }) => lines).reduce((sum, line) => sum + (line.goodsId === id ? line.num : 0), virtualSaleNum)

/** What both kinds of company tell about goods, in their lists and beside them. */
const common = (goods: Goods, model: Model) => ({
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

const dockRow = (goods: Goods, model: Model) => ({ ...common(goods, model), imageUrl: goods.imageUrl || null })

const aloneRow = (goods: Goods, model: Model) => ({
  ...common(goods, model),
  goodsPrice: goods.packs[0].price,
  goodsImgUrl: goods.imageUrl || null,
  isDisable: goods.isDisable,
})

/** What both kinds of company tell about one of their goods. */
const described = (goods: Goods, model: Model) => ({
  ...common(goods, model),
  goodsTypeName: find(flat(model.classes), goods.classId).name,
  isRefund: goods.isRefund,
  isHave: model.warehouses.some(({ id }) => stockOf(goods, id)),
  virtualStock: goods.virtualStock,
})

const urls = (pictures: string[]) => (pictures.length ? pictures.map((url) => ({ url })) : null)
const tagsOf = (goods: Goods, { goodsTags }: Model) => goods.tagIds.map((id) => find(goodsTags, id).goodsPromoName)

function dockDetail(params: Params, model: Model) {
  const goods = goodsOf(params, model)
  return {
    ...described(goods, model),
    brandName: find(model.brands, goods.brandId)?.label,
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
      .map(({ unit, factor, inPrice, price, levelPrices }) => ({
        unitNo: unit,
        packNum: factor,
        price: inPrice,
        basePrice: levelPrices[1],
        basePrice2: levelPrices[2],
        basePrice3: levelPrices[3],
        salePrice: price,
        vipPrice: levelPrices[7],
      })),
    lookGoodsInPrice: model.roles.some(
      ({ id, rights }) => id === Number(params.roleId) && rights.includes('goodsInPrice'),
    ),
    lookGoodsOrderPrice: true,
  }
}

/** The names of a storage location and of its area, that of the area first. */
export function placeOf(locationId: number | undefined, { storageAreas }: Model) {
  const area = storageAreas.find(({ locations }) => locations.some(({ id }) => id === locationId))
  return [area?.reservoirAreaName, area?.locations.find(({ id }) => id === locationId)?.locationName]
}

function aloneDetail(params: Params, model: Model) {
  const goods = goodsOf(params, model)
  const { isSpecification, packs, virtualStock } = goods
  const lines = packs.map(({ unit, inPrice, price, levelPrices }) => {
    const prices = [inPrice, ...model.levels.map(({ id }) => levelPrices[id])]
    const name = isSpecification ? 'goodsSpecificationLevelPriceList' : 'goodsPackLevelPriceList'
    return { goodsUnit: unit, orderPrice: price, virtualStock, [name]: prices }
  })
  return {
    ...described(goods, model),
    isSpecification,
    goodsSize: goods.size,
    goodsBrandName: find(model.brands, goods.brandId)?.label,
    bindWarehouseName: model.warehouses[0].name,
    promoNameSet: tagsOf(goods, model),
    goodsImageInfoList: goods.pictures.map((imageUrl) => ({ imageUrl })),
    goodsDetailImageInfoList: goods.detailPictures.map((imageUrl) => ({ imageUrl })),
    goodsPackInfoList: isSpecification ? null : lines,
    goodsSpecificationInfoList: isSpecification ? lines : null,
    levelNameList: ['进货价', ...model.levels.map(({ levelName }) => levelName)],
    locationList: packs.map(({ unit, locationId, extraLocationId }) => {
      const [areaName, locationName] = placeOf(locationId, model)
      const [extraAreaName, extraLocationName] = placeOf(extraLocationId, model)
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
  // Connected goods arrive as a reply inside the reply.
  getNewGoodsInfoList: (params, model) => ({
    status: 200,
    msg: '',
    data: listed(params, model).map((one) => dockRow(one, model)),
  }),
  getNewGoodsInfoListById: (params, model) => dockRow(goodsOf(params, model), model),
  getNewGoodsInfoDetail: dockDetail,
  updateNewGoodsInfoShelve: shelve,
  editNewGoodsInfo(params, model) {
    const one = goodsOf(params, model)
    Object.assign(one, {
      description: params.goodsDesc,
      virtualStock: Number(params.virtualStock),
      virtualSaleNum: Number(params.virtualSaleNumber),
      isShelve: params.isShelve === 'true',
      isRefund: params.isRefund === 'true',
      pictures: params.goodsImageList ?? [],
      detailPictures: params.goodsDetailImageList ?? [],
    })
    for (const { id, isShow } of params.allGoodsPackResDTOList) find(one.packs, id).isShow = isShow === 'true'
  },
  SyncGoodsInfo() {},

  getGoodsInfoListAlone: (params, model) => ({ list: listed(params, model).map((one) => aloneRow(one, model)) }),
  getGoodsDetailInfoAlone: aloneDetail,
  updateGoodsShelveInfoAlone: shelve,
  updateGoodsDisableStatusInfoAlone(params, model) {
    goodsOf(params, model).isDisable = params.setIsDisable === 1
  },

  getGoodsUrlQrcode: ({ companyId, goodsId }) => qrCode(`https://example.com/goods?c=${companyId}&id=${goodsId}`),
}
