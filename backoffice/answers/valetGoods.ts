import { bucketIdOf } from '../model/carts.ts'
import { type Goods, stockOf } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { wanted } from './goods.ts'
import { aloneGoods, dockGoods, lineOf, ruleOf, valetCart, valetOrder } from './valetOrder.ts'

/** The goods that a customer may order, as the app filters and sorts them. */
function offered(params: Params, model: Model) {
  const { secondSelect, shelveType } = params
  const { customer } = valetCart(params, model)
  const suits = wanted(params, model)
  const sold = (goods: Goods, customerId?: number) =>
    model.orders.filter(
      (order) =>
        (!customerId || order.customerId === customerId) && order.lines.some((line) => line.goodsId === goods.id),
    ).length
  const quick = {
    1: (goods: Goods) => sold(goods, customer.id) > 0,
    2: (goods: Goods) => !!goods.activity?.isValid || !!goods.gift,
    3: (goods: Goods) => sold(goods, customer.id) > 1,
  }[Number(secondSelect)]
  const found = model.goods.filter(
    (goods) =>
      suits(goods) &&
      !goods.isDisable &&
      (shelveType === '0' || goods.isShelve === (shelveType === '1')) &&
      (!quick || quick(goods)),
  )
  const sort = (order: string, figure: (goods: Goods) => number) =>
    found.sort((a, b) => (order === 'DESC' ? figure(b) - figure(a) : figure(a) - figure(b)))
  if (params.sortByPrice) sort(params.sortByPrice, (goods) => goods.packs[0].levelPrices[customer.levelId])
  if (params.sortBySaleNum) sort(params.sortBySaleNum, sold)
  return pageOf(found, params)
}

const packedOf = ({ packs, unit }: Goods) => ({
  maxPackNum: packs.at(-1)!.factor,
  maxUnit: packs.at(-1)!.unit,
  minUnit: unit,
})

/** What a unit costs a customer, whatever has been agreed on in the cart. */
function priceOf(goods: Goods, packId: number, params: Params, model: Model) {
  const { customer, cart } = valetCart(params, model)
  return lineOf({ ...cart, lines: [] }, customer, goods, packId, !!params.branchNo).price.toFixed(2)
}

function dockOffer(goods: Goods, params: Params, model: Model) {
  const { newBucketGoodsPackResDTOList: lines, ...record } = dockGoods(goods, params, model)
  return {
    ...record,
    ...packedOf(goods),
    minSpecifi: `${goods.size}/${goods.unit}`,
    goodsPackResDTOList: lines
      .filter((_, index) => goods.packs[index].isShow)
      .map(({ packId: id, ...line }) => ({ ...line, id, goodsPrice: priceOf(goods, id, params, model) })),
  }
}

function aloneOffer(goods: Goods, params: Params, model: Model) {
  const record = aloneGoods(goods, params, model)
  const shown = (lines: typeof record.goodsPackInfoList) =>
    lines
      .map((line, index) => ({ ...line, goodsPrice: priceOf(goods, goods.packs[index].id, params, model) }))
      .filter((_, index) => goods.packs[index].isShow)
  const goodsPackInfoList = shown(record.goodsPackInfoList)
  const goodsSpecificationInfoList = shown(record.goodsSpecificationInfoList)
  const [line] = goods.isSpecification ? goodsSpecificationInfoList : goodsPackInfoList
  const { goodsUnit, goodsPrice, activityPrice, isActivity, isValid } = line
  return {
    ...record,
    goodsPackInfoList,
    goodsSpecificationInfoList,
    ...(goods.isSpecification ? { maxPackNum: 1, maxUnit: goods.unit } : packedOf(goods)),
    goodsUnit: goods.isSpecification ? goods.unit : goodsUnit,
    goodsSize: goods.size,
    goodsPrice,
    activityPrice,
    isActivity,
    isValid,
  }
}

/** A unit in the cart, or one that could be, as the scan screens show it. */
function scanLine(goods: Goods, packId: number, params: Params, model: Model) {
  const { goodsName, size, isSpecification, packs } = goods
  const { barcode, factor, stock } = packs.find((pack) => pack.id === packId)!
  const { customer, cart } = valetCart(params, model)
  const { lessFlag, lessLimit } = ruleOf(goods, customer)
  const left = isSpecification ? stock[cart.warehouseId] : stockOf(goods, cart.warehouseId) / factor
  const shown = { id: bucketIdOf({ packId }), goodsName, barcode, lessFlag, lessLimit: Math.ceil(lessLimit / factor) }
  if (params.branchNo) {
    const { imageUrl, isSupportVirtual, newBucketGoodsPackResDTOList: lines } = dockGoods(goods, params, model)
    const line = lines.find((one) => one.packId === packId)!
    return { ...line, ...shown, imageUrl, itemSize: size, isSupportVirtual, realGoodsStock: left, isDonate: false }
  }
  const { goodsImgUrl, supportNegative, ...record } = aloneGoods(goods, params, model)
  const lines = isSpecification ? record.goodsSpecificationInfoList : record.goodsPackInfoList
  const line = lines[packs.findIndex((pack) => pack.id === packId)]
  return {
    ...line,
    ...shown,
    bucketId: shown.id,
    goodsImgUrl,
    goodsSize: size,
    goodsUnitOrSize: line.goodsUnit,
    isSpecification,
    supportNegative,
    residueStock: left,
  }
}

/** Puts the goods with a bar code into the cart. A number or a name of goods may mean several units. */
const scan: Answer = (params, model) => {
  const { barcode = '' } = params
  const units = model.goods.flatMap((goods) => goods.packs.map((pack) => ({ goods, pack })))
  const scanned = units.filter(({ pack }) => pack.barcode === barcode)
  const named = units.filter(({ goods }) => [goods.goodsCode, goods.goodsName].includes(barcode))
  const found = scanned.length ? scanned : named
  if (!found.length) throw new Refuse(400, '没有找到该商品')
  if (found.length > 1) {
    const lines = found.map(({ goods, pack }) => {
      const line = scanLine(goods, pack.id, params, model)
      return params.branchNo ? { ...line, id: pack.id, packId: goods.packs[0].id } : line // here only the id names the unit
    })
    throw new Refuse(300, '请选择商品', lines)
  }
  const [{ goods, pack }] = found
  const { cart, customer } = valetCart(params, model)
  const line = lineOf(cart, customer, goods, pack.id, !!params.branchNo)
  const { lessFlag, lessLimit } = ruleOf(goods, customer)
  line.num += lessFlag === 3 && line.num ? 1 : Math.ceil(lessLimit / pack.factor)
  if (!cart.lines.includes(line)) cart.lines.push(line)
}

/** The lines of the cart, the last one first. */
function scanned(params: Params, model: Model) {
  const lines = valetCart(params, model).cart.lines.filter((line) => line.num + line.activityNum + line.donateNum > 0)
  return lines.reverse().map((line) => {
    const goods = model.goods.find((one) => one.id === line.goodsId)!
    return { line, row: scanLine(goods, line.packId, params, model) }
  })
}

export const valetGoods: Answers = {
  getNewGoodsPromoInfoList: (_, model) => ({ list: model.goodsTags }),
  getNewValetOrderGoodsInfoList: (params, model) =>
    offered(params, model).map((goods) => dockOffer(goods, params, model)),
  getValetOrderGoodsInfoAlone: (params, model) => ({
    list: offered(params, model).map((goods) => aloneOffer(goods, params, model)),
  }),

  scanAddNewScanPageValetOrderBucket: scan,
  scanAddValetOrderBucketAlone: scan,
  /** Connected companies see a gift as a line of its own. */
  getNewScanPageValetOrderBucketList: (params, model) => ({
    list: pageOf(
      scanned(params, model).flatMap(({ line, row }) => [
        ...(line.num ? [row] : []),
        ...(line.donateNum ? [{ ...row, isDonate: true, goodsNum: line.donateNum }] : []),
      ]),
      params,
    ),
  }),
  getScanPageValetOrderBucketInfoAlone: (params, model) => ({
    zqMobileAdminValetBucketGoodsAloneResDTOList: pageOf(scanned(params, model), params).map(({ row }) => row),
  }),
  updateValetOrderBucketInfoAlone(params, model, usual) {
    const changed = valetOrder.updateValetOrderBucketInfoAlone!(params, model, usual)
    const goods = model.goods.find((one) => one.id === Number(params.goodsId))!
    return params.showType ? [scanLine(goods, Number(params.packId), params, model)] : changed
  },
}
