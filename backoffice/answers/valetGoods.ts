import { bucketIdOf } from '../model/carts.ts'
import { type Goods, priceFor, stockOf } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'
import { aloneGoods, dockGoods, lineOf, ruleOf, valetCart, valetOrder } from './valetOrder.ts'

/** Goods that the customer can order, filtered and sorted. */
function searchGoods(params: Params, model: Model) {
  const { secondSelect, shelveType } = params
  const { customer } = valetCart(params, model)
  const isMatch = goodsFilter(params, model)
  const sold = (goods: Goods, customerId?: number) =>
    model.orders.filter(
      (order) =>
        (!customerId || order.customerId === customerId) && order.lines.some((line) => line.goodsId === goods.id),
    ).length
  const quickFilter = {
    1: (goods: Goods) => sold(goods, customer.id) > 0,
    2: (goods: Goods) => !!goods.activity?.isValid || !!goods.gift,
    3: (goods: Goods) => sold(goods, customer.id) > 1,
  }[Number(secondSelect)]
  const matches = model.goods.filter(
    (goods) =>
      isMatch(goods) &&
      !goods.isDisable &&
      (shelveType === '0' || goods.isShelve === (shelveType === '1')) &&
      (!quickFilter || quickFilter(goods)),
  )
  const sort = (order: string, figure: (goods: Goods) => number) =>
    matches.sort((a, b) => (order === 'DESC' ? figure(b) - figure(a) : figure(a) - figure(b)))
  if (params.sortByPrice) sort(params.sortByPrice, (goods) => priceFor(goods.packs[0], customer.levelId))
  if (params.sortBySaleNum) sort(params.sortBySaleNum, sold)
  return pageOf(matches, params)
}

const unitFields = ({ packs, unit, isSpecification }: Goods) => ({
  maxPackNum: packs.at(-1)!.factor,
  maxUnit: isSpecification ? unit : packs.at(-1)!.unit,
  minUnit: unit,
})

/** The customer's price of a unit, not the price in the cart. */
function priceOf(goods: Goods, packId: number, params: Params, model: Model) {
  const { customer, cart } = valetCart(params, model)
  return lineOf({ ...cart, lines: [] }, customer, goods, packId, !!params.branchNo).price.toFixed(2)
}

function dockOffer(goods: Goods, params: Params, model: Model) {
  const { newBucketGoodsPackResDTOList: lines, ...record } = dockGoods(goods, params, model)
  return {
    ...record,
    ...unitFields(goods),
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
    ...unitFields(goods),
    goodsUnit: goods.isSpecification ? goods.unit : goodsUnit,
    goodsSize: goods.size,
    goodsPrice,
    activityPrice,
    isActivity,
    isValid,
  }
}

/** A unit of goods in the format of the scan screens. */
function scanLine(goods: Goods, packId: number, params: Params, model: Model) {
  const { goodsName, size, isSpecification, packs } = goods
  const { barcode, factor, stock } = findById(packs, packId)
  const { customer, cart } = valetCart(params, model)
  const { lessFlag, lessLimit } = ruleOf(goods, customer)
  const stockNum = isSpecification ? stock[cart.warehouseId] : stockOf(goods, cart.warehouseId) / factor
  const shown = { id: bucketIdOf({ packId }), goodsName, barcode, lessFlag, lessLimit: Math.ceil(lessLimit / factor) }
  if (params.branchNo) {
    const { imageUrl, isSupportVirtual, newBucketGoodsPackResDTOList: lines } = dockGoods(goods, params, model)
    const line = lines.find((row) => row.packId === packId)!
    return { ...line, ...shown, imageUrl, itemSize: size, isSupportVirtual, realGoodsStock: stockNum, isDonate: false }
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
    residueStock: stockNum,
  }
}

/** Adds the goods with a barcode to the cart. If several units match the text, the user chooses (status 300). */
const scan: Answer = (params, model) => {
  const { barcode = '' } = params
  const units = model.goods.flatMap((goods) => goods.packs.map((pack) => ({ goods, pack })))
  const barcodeMatches = units.filter(({ pack }) => pack.barcode === barcode)
  const nameMatches = units.filter(({ goods }) => goods.goodsCode === barcode || goods.goodsName.includes(barcode))
  const matches = barcodeMatches.length ? barcodeMatches : nameMatches
  if (!matches.length) throw new ErrorReply(400, '没有找到该商品')
  if (matches.length > 1) {
    const lines = matches.map(({ goods, pack }) => {
      const line = scanLine(goods, pack.id, params, model)
      return params.branchNo ? { ...line, id: pack.id, packId: goods.packs[0].id } : line // here `id` is the unit's id
    })
    throw new ErrorReply(300, '请选择商品', lines)
  }
  const [{ goods, pack }] = matches
  const { cart, customer } = valetCart(params, model)
  const line = lineOf(cart, customer, goods, pack.id, !!params.branchNo)
  const { lessFlag, lessLimit } = ruleOf(goods, customer)
  line.num += lessFlag === 3 && line.num ? 1 : Math.ceil(lessLimit / pack.factor)
  if (!cart.lines.includes(line)) cart.lines.push(line)
}

/** The lines of the cart, newest first. */
function cartRows(params: Params, model: Model) {
  const lines = valetCart(params, model).cart.lines.filter((line) => line.num + line.activityNum + line.donateNum > 0)
  return lines.reverse().map((line) => {
    const goods = findById(model.goods, line.goodsId)
    return { line, row: scanLine(goods, line.packId, params, model) }
  })
}

export const valetGoods: Answers = {
  getNewGoodsPromoInfoList: (_, model) => ({ list: model.goodsTags }),
  getNewValetOrderGoodsInfoList: (params, model) =>
    searchGoods(params, model).map((goods) => dockOffer(goods, params, model)),
  getValetOrderGoodsInfoAlone: (params, model) => ({
    list: searchGoods(params, model).map((goods) => aloneOffer(goods, params, model)),
  }),

  scanAddNewScanPageValetOrderBucket: scan,
  scanAddValetOrderBucketAlone: scan,
  /** Connected companies show free goods as a separate line. */
  getNewScanPageValetOrderBucketList: (params, model) => ({
    list: pageOf(
      cartRows(params, model).flatMap(({ line, row }) => [
        ...(line.num ? [row] : []),
        ...(line.donateNum ? [{ ...row, isDonate: true, goodsNum: line.donateNum }] : []),
      ]),
      params,
    ),
  }),
  getScanPageValetOrderBucketInfoAlone: (params, model) => ({
    zqMobileAdminValetBucketGoodsAloneResDTOList: pageOf(cartRows(params, model), params).map(({ row }) => row),
  }),
  updateValetOrderBucketInfoAlone(params, model, defaultReply) {
    const changed = valetOrder.updateValetOrderBucketInfoAlone!(params, model, defaultReply)
    const goods = findById(model.goods, params.goodsId)
    return params.showType ? [scanLine(goods, Number(params.packId), params, model)] : changed
  },
}
