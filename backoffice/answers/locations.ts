import type { Goods } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'

type Pack = Goods['packs'][number]

/** A unit or variant of goods. Each has its own location. */
const describeUnit = ({ id, goodsName, goodsCode, imageUrl, isSpecification }: Goods, pack: Pack) => ({
  goodsId: id,
  goodsName,
  goodsCode,
  goodsImageUrl: imageUrl || null,
  barcode: pack.barcode,
  goodsUnit: pack.unit,
  isSpecification,
  [isSpecification ? 'specificationId' : 'packId']: pack.id,
})

const findUnits = ({ goods }: Model, isMatch: (pack: Pack, goods: Goods) => boolean) =>
  goods.flatMap((item) => item.packs.filter((pack) => isMatch(pack, item)).map((pack) => describeUnit(item, pack)))

const packOf = ({ goods }: Model, { goodsId, packId, specificationId }: Params) =>
  goods
    .find(({ id }) => id === Number(goodsId))!
    .packs.find(({ id }) => [packId, specificationId].map(Number).includes(id))!

export const locations: Answers = {
  getAreaLocationInfoList: ({ keyWord = '' }, { storageAreas }) =>
    storageAreas.flatMap(({ id, reservoirAreaName, locations }) => {
      const matches = locations.filter(({ locationName }) => (reservoirAreaName + locationName).includes(keyWord))
      const childList = matches.map(({ id: childId, locationName }) => ({ childId, locationName }))
      return matches.length || reservoirAreaName.includes(keyWord) ? [{ id, reservoirAreaName, childList }] : []
    }),
  deleteGoodsReservoirAreaOrLocationInfoList({ areaId, locationId }, model) {
    const area = model.storageAreas.find(({ id }) => id === Number(areaId))
    const removedIds = area?.locations.map(({ id }) => id) ?? [Number(locationId)]
    if (findUnits(model, (pack) => removedIds.includes(pack.locationId!)).length)
      throw new ErrorReply(400, '库位上还有商品，不能删除')
    model.storageAreas = model.storageAreas.filter((other) => other !== area)
    for (const storageArea of model.storageAreas)
      storageArea.locations = storageArea.locations.filter(({ id }) => !removedIds.includes(id))
  },

  getLocationGoodsInfo: ({ locationId }, model) => findUnits(model, (pack) => pack.locationId === Number(locationId)),
  scanBarcodeGetGoodsInfoList(params, model) {
    // The barcode of the smallest unit finds all units of the goods.
    const matches = findUnits(model, ({ barcode }, goods) => [barcode, goods.barcode].includes(params.barcode))
    if (!matches.length) throw new ErrorReply(400, '没有找到该商品')
    return matches
  },
  getLocationGoodsInfoList(params, model) {
    const isMatch = goodsFilter(params, model)
    const matches = findUnits(model, (_, goods) => isMatch(goods))
    return { list: pageOf(matches, params) }
  },
  updateGoodsLocationInfoList({ locationId, goodsInfoList }, model) {
    for (const row of goodsInfoList) packOf(model, row).locationId = Number(locationId)
  },
  unboundLocationGoodsInfo(params, model) {
    packOf(model, params).locationId = undefined
  },
}
