import type { Goods } from '../model/goods.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, findById, type Params } from '../reply.ts'
import { flattenClasses, locationNames } from './goods.ts'

type Pack = Goods['packs'][number]

function locationFields({ locationId, extraLocationId }: Pack, model: Model) {
  const nameOf = (id?: number) => (id ? locationNames(id, model).join('_') : null)
  return {
    locationId: locationId ?? null,
    locationIdName: nameOf(locationId),
    extraLocationId: extraLocationId ?? null,
    extraLocationName: nameOf(extraLocationId),
  }
}

const levelPrices = ({ id, levelPrices }: Pack, { levels }: Model) =>
  levels.map((level) => ({
    id: id * 10 + level.id,
    userLevelId: level.id,
    levelName: level.levelName,
    discount: level.discount,
    orderPrice: levelPrices[level.id],
  }))

/** The unit of a variant consists of its values, such as a colour and a size. */
const valuesOf = ({ unit }: Pack, { specifications }: Model) =>
  unit.split('、').map((name) => {
    const isValue = (value: { smallSpecificationName: string }) => value.smallSpecificationName === name
    const large = specifications.find((specification) => specification.smallSpecificationInfoMapList.some(isValue))!
    return { large, small: large.smallSpecificationInfoMapList.find(isValue)! }
  })

/** The specifications that the goods use, each with the values in use. */
function specificationsOf({ id, packs }: Goods, model: Model) {
  const usedValues = packs.flatMap((pack) => valuesOf(pack, model))
  return [...new Set(usedValues.map(({ large }) => large))].map((large, index) => ({
    id: id * 100 + index,
    largeSpecificationId: large.largeSpecificationId,
    largeSpecificationName: large.largeSpecificationName,
    largeSpecificationSort: index + 1,
    specificationMapList: large.smallSpecificationInfoMapList
      .filter((value) => usedValues.some(({ small }) => small === value))
      .map((value) => ({ ...value, id: id * 1000 + value.smallSpecificationId })),
  }))
}

/** Goods for the edit form. Fields that no other screen reads are returned as the form saved them. */
const loadForm: Answer = ({ goodsId }, model) => {
  const goods = findById(model.goods, goodsId)
  const { packs, isSpecification, tagIds } = goods
  const lines = packs.map((pack) => ({
    isLarge: false,
    ...pack.saved,
    barcode: pack.barcode,
    inPrice: pack.inPrice,
    orderPrice: pack.price.toFixed(2),
    ...locationFields(pack, model),
  }))
  return {
    goodsSort: 0,
    limitRule: 0,
    goodsLimit: null,
    isHave: true,
    ...goods.saved,
    goodsName: goods.goodsName,
    goodsCode: goods.goodsCode,
    barcode: goods.barcode,
    goodsUnit: goods.unit,
    goodsSize: goods.size,
    goodsTypeId: goods.classId,
    goodsTypeName: findById(flattenClasses(model.classes), goods.classId).name,
    goodsBrandId: goods.brandId ?? null,
    goodsBrandName: findById(model.brands, goods.brandId)?.label,
    supplierId: goods.supplierId,
    goodsDesc: goods.description || null,
    goodsPromoId: tagIds.join(),
    goodsPromoNameList: tagIds.length ? tagIds.map((id) => findById(model.goodsTags, id).goodsPromoName) : null,
    goodsImageInfoList: goods.pictures,
    goodsDetailImageInfoList: goods.detailPictures,
    virtualStock: goods.virtualStock,
    virtualSaleNum: goods.virtualSaleNum,
    isShelve: goods.isShelve,
    isRefund: goods.isRefund,
    isSpecification,
    orderPrice: packs[0].price,
    ...locationFields(packs[0], model),
    goodsPackInfoList: isSpecification
      ? null
      : lines.map((line, index) => ({
          ...line,
          id: packs[index].id,
          goodsUnit: packs[index].unit,
          unitFactor: packs[index].factor,
          isShow: packs[index].isShow,
        })),
    levelPackInfoList: packs.flatMap((pack) =>
      levelPrices(pack, model).map((level) => ({
        ...level,
        packId: pack.id,
        ...(goods.rules[level.userLevelId] ?? { lessFlag: goods.lessFlag, lessLimit: goods.lessLimit }),
      })),
    ),
    levelSpecificationInfoList: model.levels.map(({ id, ...level }) => ({ ...level, userLevelId: id })),
    specificationInfoList: isSpecification ? specificationsOf(goods, model) : null,
    goodsSpecificationInfoList: isSpecification
      ? lines.map((line, index) => {
          const values = valuesOf(packs[index], model)
          return {
            lessFlag: goods.lessFlag,
            lessLimit: goods.lessLimit,
            limitRule: 0,
            ...line,
            specificationId: packs[index].id,
            smallSpecificationIds: values.map(({ small }) => small.smallSpecificationId),
            bigSpecificationIds: values.map(({ large }) => large.largeSpecificationId),
            smallSpecificationNames: values.map(({ small }) => small.smallSpecificationName),
            smallSpecificationRelationIdGroup: values.map(({ small }) => small.smallSpecificationId).join(),
            largeSpecificationRelationIdGroup: values.map(({ large }) => large.largeSpecificationId).join(),
            isEnable: Number(packs[index].isShow),
            levelSpecificationInfoList: levelPrices(packs[index], model),
          }
        })
      : null,
  }
}

const toLevelPrice = (price: string | number | null = null) => (price === '' || price === null ? null : Number(price))

function save(goods: Goods, params: Params, model: Model) {
  const { isSpecification } = params
  const values = model.specifications.flatMap((specification) => specification.smallSpecificationInfoMapList)
  const nameOf = (id: number) => values.find((value) => value.smallSpecificationId === id)!.smallSpecificationName
  const lines: Params[] = isSpecification ? params.goodsSpecificationInfoList : params.goodsPackInfoList
  const packs = lines.map((line, index): Pack => {
    const levels: Params[] = isSpecification
      ? line.levelSpecificationInfoList
      : params.goodsLevelPackInfoList.filter((level: Params) => level.goodsUnit === line.goodsUnit)
    const locationSource = !isSpecification && !index && model.config.locationType === 1 ? params : line
    return {
      id: goods.id * 10 + index,
      unit: isSpecification ? line.smallSpecificationIds.map(nameOf).join('、') : line.goodsUnit,
      factor: Number(line.unitFactor ?? 1),
      barcode: line.barcode || (index ? '' : params.barcode),
      inPrice: Number(line.inPrice),
      price: Number(line.orderPrice),
      levelPrices: Object.fromEntries(levels.map((level) => [level.userLevelId, toLevelPrice(level.orderPrice)])),
      isShow: isSpecification ? line.isEnable === 1 : line.isShow,
      stock: goods.packs[index]?.stock ?? Object.fromEntries(model.warehouses.map(({ id }) => [id, 0])),
      locationId: Number(locationSource.locationId) || undefined,
      extraLocationId: Number(locationSource.extraLocationId) || undefined,
      saved: line,
    }
  })
  Object.assign(goods, {
    goodsName: params.goodsName,
    goodsCode: params.goodsCode,
    barcode: params.barcode,
    unit: params.goodsUnit,
    size: params.goodsSize,
    classId: Number(params.goodsTypeId),
    brandId: Number(params.goodsBrandId) || undefined,
    supplierId: Number(params.supplierId),
    tagIds: params.goodsPromoIds.split(',').filter(Boolean).map(Number),
    packs,
    rules: Object.fromEntries(
      (params.goodsLevelPackInfoList as Params[]).map(({ userLevelId, lessFlag, lessLimit }) => [
        userLevelId,
        { lessFlag, lessLimit: Number(lessLimit) },
      ]),
    ),
    pictures: params.goodsImageInfoList,
    detailPictures: params.goodsDetailImageInfoList,
    description: params.goodsDesc,
    virtualStock: Number(params.virtualStock),
    virtualSaleNum: Number(params.virtualSaleNum),
    isSpecification,
    isShelve: params.isShelve,
    isRefund: params.isRefund,
    saved: params,
  })
}

export const goodsForm: Answers = {
  getAutoGoodsCode: (_, { goods }) => String(90000000 + goods.length),
  getGoodsUnitInfoListAlone: ({ keyWord }, { goods }) => {
    const names = new Set(goods.flatMap((item) => (item.isSpecification ? [] : item.packs.map((pack) => pack.unit))))
    const units = [...names].map((unitName, index) => ({ id: 801 + index, unitName }))
    return { list: units.filter(({ unitName }) => unitName.includes(keyWord ?? '')) }
  },
  getBigAndSmallSpecificationInfoList: (_, { specifications }) => specifications,
  checkDelGoodsBigSpecificationInfoList() {},
  checkDelGoodsSmallSpecificationInfoList() {},

  getEditGoodsDetailInfoAlone: loadForm,
  updateGoodsInfoAlone: (params, model) => save(findById(model.goods, params.goodsId), params, model),
  addGoodsInfoAlone(params, model) {
    const id = Math.max(...model.goods.map((item) => item.id)) + 1
    // A spread would lose the getter `imageUrl`.
    const goods: Goods = Object.defineProperties({} as Goods, Object.getOwnPropertyDescriptors(model.goods[0]))
    Object.assign(goods, {
      id,
      packs: [],
      shelfTime: formatTime(),
      lessFlag: 1,
      lessLimit: 1,
      isDisable: false,
      activity: undefined,
      gift: undefined,
    })
    save(goods, params, model)
    model.goods.push(goods)
  },
}
