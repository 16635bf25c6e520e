import type { Goods } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { wanted } from './goods.ts'

type Pack = Goods['packs'][number]

/** A unit or a specification of goods, each of which has a place of its own. */
const stored = ({ id, goodsName, goodsCode, imageUrl, isSpecification }: Goods, pack: Pack) => ({
  goodsId: id,
  goodsName,
  goodsCode,
  goodsImageUrl: imageUrl || null,
  barcode: pack.barcode,
  goodsUnit: pack.unit,
  isSpecification,
  [isSpecification ? 'specificationId' : 'packId']: pack.id,
})

const find = ({ goods }: Model, isWanted: (pack: Pack, goods: Goods) => boolean) =>
  goods.flatMap((one) => one.packs.filter((pack) => isWanted(pack, one)).map((pack) => stored(one, pack)))

const packOf = ({ goods }: Model, { goodsId, packId, specificationId }: Params) =>
  goods
    .find(({ id }) => id === Number(goodsId))!
    .packs.find(({ id }) => [packId, specificationId].map(Number).includes(id))!

export const locations: Answers = {
  getAreaLocationInfoList: ({ keyWord = '' }, { storageAreas }) =>
    storageAreas.flatMap(({ id, reservoirAreaName, locations }) => {
      const found = locations.filter(({ locationName }) => (reservoirAreaName + locationName).includes(keyWord))
      const childList = found.map(({ id: childId, locationName }) => ({ childId, locationName }))
      return found.length || reservoirAreaName.includes(keyWord) ? [{ id, reservoirAreaName, childList }] : []
    }),
  deleteGoodsReservoirAreaOrLocationInfoList({ areaId, locationId }, model) {
    const area = model.storageAreas.find(({ id }) => id === Number(areaId))
    const gone = area?.locations.map(({ id }) => id) ?? [Number(locationId)]
    if (find(model, (pack) => gone.includes(pack.locationId!)).length) throw new Refuse(400, '库位上还有商品，不能删除')
    model.storageAreas = model.storageAreas.filter((one) => one !== area)
    for (const one of model.storageAreas) one.locations = one.locations.filter(({ id }) => !gone.includes(id))
  },

  getLocationGoodsInfo: ({ locationId }, model) => find(model, (pack) => pack.locationId === Number(locationId)),
  scanBarcodeGetGoodsInfoList(params, model) {
    // The bar code of the smallest unit also stands for the goods as a whole.
    const found = find(model, ({ barcode }, goods) => [barcode, goods.barcode].includes(params.barcode))
    if (!found.length) throw new Refuse(400, '没有找到该商品')
    return found
  },
  getLocationGoodsInfoList(params, model) {
    const isWanted = wanted(params, model)
    const found = find(model, (_, goods) => isWanted(goods))
    return { list: pageOf(found, params) }
  },
  updateGoodsLocationInfoList({ locationId, goodsInfoList }, model) {
    for (const one of goodsInfoList) packOf(model, one).locationId = Number(locationId)
  },
  unboundLocationGoodsInfo(params, model) {
    packOf(model, params).locationId = undefined
  },
}
