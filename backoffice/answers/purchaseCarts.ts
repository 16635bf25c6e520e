import { type Cart, describeGoods, findLine, getCart, goodsIn, totalsOf } from '../model/carts.ts'
import { type Goods, stockOf } from '../model/goods.ts'
import { amountOf } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents } from '../model/random.ts'
import { documentNumber, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { availableStock } from '../reports.ts'
import { goodsFilter } from './goods.ts'
import { remarkKey } from './valetOrder.ts'

/** 3 purchase, 4 purchase return. */
type CartType = 3 | 4

/** Connected companies send the numbers of supplier and warehouse instead of their ids. */
export function supplierCart(type: CartType, params: Params, { carts, suppliers, warehouses }: Model) {
  const { companyId, branchNo, supcustNo = branchNo, supplierId, outSupplierId = supplierId } = params
  const supplier = suppliers.find(({ id, no }) => no === supcustNo || id === Number(outSupplierId))
  const warehouse = warehouses.find(({ id, no }) => no === params.warehouseNo || id === Number(params.warehouseId))
  const key = { companyId, userId: Number(params.interceptSysUserId), partnerId: supplier?.id ?? 0 }
  const stockInType = params.type && Number(params.type)
  return getCart(carts, { type, stockInType, ...key, warehouseId: (warehouse ?? warehouses[0]).id })
}

const lineOf = (cart: Cart, { id, packs }: Goods, packId: number) =>
  findLine(cart, id, packId, findById(packs, packId).inPrice)

function describe(goods: Goods, cart: Cart, { warehouseNo, warehouseId }: Params, { remarks }: Model) {
  const key = remarkKey({ userId: cart.partnerId, goodsId: goods.id, type: cart.type, warehouseNo, warehouseId })
  return { ...describeGoods(goods, cart), goodsRemark: remarks[key] ?? null }
}

type GoodsFormatter = (goods: Goods, cart: Cart, params: Params, model: Model) => Record<string, unknown>

const dockLines = (goods: Goods, cart: Cart) =>
  goods.packs.map(({ id, unit }) => {
    const { num, price } = lineOf(cart, goods, id)
    return { id, goodsId: goods.id, unitNo: unit, goodsNum: num, goodsPrice: price.toFixed(2) }
  })

const dockGoods: GoodsFormatter = (goods, cart, params, model) => ({
  ...describe(goods, cart, params, model),
  imageUrl: goods.imageUrl,
  newPurchaseWarehousingBucketResDTOList: dockLines(goods, cart).map(({ id, ...line }) => ({ ...line, packId: id })),
})

const dockOffer: GoodsFormatter = (goods, cart, params, model) => ({
  ...describe(goods, cart, params, model),
  imageUrl: goods.imageUrl,
  goodsUnit: goods.packs[0].unit,
  goodsPackResDTOList: dockLines(goods, cart).map((line, index) => ({
    ...line,
    goodsPrice: goods.packs[index].inPrice.toFixed(2), // not the price in the cart
  })),
})

/** Variants share the unit of their goods and differ in `smallNameList`. */
export function aloneLines({ id: goodsId, packs, isSpecification, unit: commonUnit }: Goods, { purchases }: Model) {
  return packs.map(({ id: packId, unit, factor, inPrice }) => ({
    goodsId,
    packId,
    isSpecification,
    goodsUnit: isSpecification ? commonUnit : unit,
    smallNameList: isSpecification ? [unit] : null,
    unitFactor: factor,
    inPrice,
    goodsPrice: inPrice.toFixed(2),
    configOriginalInPrice: purchases
      .flatMap(({ lines }) => lines)
      .filter((line) => line.packId === packId)
      .at(-1)?.price,
  }))
}

/** `bucketId` is the line's position in the cart. */
const aloneGoods: GoodsFormatter = (goods, cart, params, model) => {
  const lines = aloneLines(goods, model).map((line) => {
    const { num, price } = lineOf(cart, goods, line.packId)
    const bucketId = 70000 + cart.lines.findIndex(({ packId }) => packId === line.packId)
    return { ...line, bucketId, number: num, goodsPrice: price.toFixed(2) }
  })
  return {
    ...describe(goods, cart, params, model),
    goodsImageUrl: goods.imageUrl,
    isSpecification: goods.isSpecification,
    [goods.isSpecification ? 'goodsSpecInfoList' : 'goodsPackInfoList']: lines,
  }
}

const aloneOffer =
  (count: 'purchaseNum' | 'goodsNum'): GoodsFormatter =>
  (goods, cart, params, model) => {
    const { isSpecification, packs, imageUrl, isShelve, size } = goods
    const lines = aloneLines(goods, model).map(({ packId, ...line }) => {
      const { num } = lineOf(cart, goods, packId)
      return {
        ...line,
        [isSpecification ? 'specificationId' : 'packId']: packId,
        [count]: num,
        goodsStock: findById(packs, packId).stock[cart.warehouseId],
      }
    })
    return {
      ...describe(goods, cart, params, model),
      goodsImgUrl: imageUrl,
      isShelve,
      isSpecification,
      goodsSize: size,
      goodsUnit: lines[0].goodsUnit,
      goodsPrice: lines[0].goodsPrice,
      allGoodsStock: stockOf(goods, cart.warehouseId),
      allGoodsVirStock: availableStock(goods, [cart.warehouseId], model),
      [isSpecification ? 'goodsSpecificationInfoList' : 'goodsPackInfoList']: lines,
    }
  }

/** The goods in the cart, in the order they were added. */
const list =
  (type: CartType, format: GoodsFormatter): Answer =>
  (params, model) => {
    const cart = supplierCart(type, params, model)
    if (!goodsIn(cart).length) return null
    const goods = pageOf(goodsIn(cart), params).map((id) => format(findById(model.goods, id), cart, params, model))
    return { list: goods, ...totalsOf(cart), commodityUnit: 1 }
  }

const totals =
  (type: CartType): Answer =>
  (params, model) =>
    totalsOf(supplierCart(type, params, model))

const remove =
  (type: CartType): Answer =>
  (params, model) => {
    const cart = supplierCart(type, params, model)
    cart.lines = cart.lines.filter((line) => line.goodsId !== Number(params.goodsId))
  }

const change =
  (type: CartType): Answer =>
  (params, model) => {
    const { goodsId, packId, number, goodsNum = number, goodsPrice } = params
    const cart = supplierCart(type, params, model)
    const line = lineOf(cart, findById(model.goods, goodsId), Number(packId))
    Object.assign(line, { num: Number(goodsNum), price: Number(goodsPrice) })
    if (!cart.lines.includes(line)) cart.lines.push(line)
  }

/** Goods that can be added to the cart, those of its supplier first. */
function searchGoods(type: CartType, format: GoodsFormatter, params: Params, model: Model) {
  const cart = supplierCart(type, params, model)
  const isFromSupplier = ({ supplierId }: Goods) => Number(supplierId === cart.partnerId)
  const matches = model.goods.filter(goodsFilter(params, model)).sort((a, b) => isFromSupplier(b) - isFromSupplier(a))
  return pageOf(matches, params).map((goods) => format(goods, cart, params, model))
}

/** Adds the goods with a barcode to the cart. For a part of a name, the user chooses from a list (status 300). */
const scan =
  (type: CartType, format: GoodsFormatter, unitsOf: (offer: Params) => Params[]): Answer =>
  (params, model) => {
    const cart = supplierCart(type, params, model)
    const supplierGoods = model.goods.filter(({ supplierId }) => supplierId === cart.partnerId)
    for (const goods of supplierGoods) {
      const pack = goods.packs.find(({ barcode }) => barcode === params.barcode)
      if (!pack) continue
      const line = lineOf(cart, goods, pack.id)
      line.num++
      if (!cart.lines.includes(line)) cart.lines.push(line)
      return
    }
    const nameMatches = supplierGoods.filter(({ goodsName }) => goodsName.includes(params.barcode))
    if (!nameMatches.length) throw new ErrorReply(400, '没有找到该商品')
    const choices = nameMatches.map((goods) => {
      const offer = format(goods, cart, params, model)
      const [{ id, specificationId = id, packId = specificationId, purchaseNum, ...unit }] = unitsOf(offer)
      return { ...unit, ...offer, packId, number: purchaseNum, goodsImageUrl: goods.imageUrl }
    })
    throw new ErrorReply(300, '请选择商品', choices)
  }

type NewPurchase = Pick<Purchase, 'supplierId' | 'warehouseId' | 'buyerId' | 'remark' | 'discount'>

/** Adds a purchase or purchase return. */
export function addPurchase(type: CartType, order: NewPurchase, rows: Params[], model: Model) {
  const documents = type === 3 ? model.purchases : model.purchaseReturns
  const id = documents.at(-1)!.id + 7
  const time = formatTime()
  const sheetNo = documentNumber(type === 3 ? 'CG' : 'CT', time, id)
  const lines = toPurchaseLines(rows, id)
  const document = { ...order, id, sheetNo, time, status: 1, isPaid: false, warehousingType: 0, lines }
  documents.push(document)
  return document
}

/** Creates a purchase or purchase return and empties the cart. */
function create(type: CartType, params: Params, rows: Params[], discount: number, model: Model) {
  if (!rows.length) throw new ErrorReply(400, '购物车中没有商品')
  const cart = supplierCart(type, params, model)
  const { partnerId: supplierId, warehouseId, userId: buyerId } = cart
  const order = { supplierId, warehouseId, buyerId, remark: params.remark, discount }
  cart.lines = []
  return addPurchase(type, order, rows, model)
}

/** Converts the lines that the app sends. Existing lines keep their ids. */
export const toPurchaseLines = (rows: Params[], documentId: number): PurchaseLine[] =>
  rows.map(({ id, goodsId, packId, purchaseNum, refundNum = purchaseNum, purchasePrice, ...line }, index) => ({
    id: Number(id ?? documentId * 100 + index + 50),
    goodsId: Number(goodsId),
    packId: Number(packId),
    num: Number(refundNum),
    price: Number(line.refundPrice ?? purchasePrice),
    inNum: 0,
    remark: line.remark ?? '',
  }))

const createAlone =
  (type: CartType): Answer =>
  (params, model) => {
    const { purchaseGoodsInfoList, refundPurchaseGoodsInfoList = purchaseGoodsInfoList, businessDiscount } = params
    const order = create(type, params, refundPurchaseGoodsInfoList ?? [], Number(businessDiscount), model)
    return {
      sheetNo: order.sheetNo,
      totalAmount: amountOf(order),
      supplierName: findById(model.suppliers, order.supplierId).name,
      warehouseName: findById(model.warehouses, order.warehouseId).name,
    }
  }

export const purchaseCarts: Answers = {
  getNewPurchaseWarehousingBucketList: list(3, dockGoods),
  getNewPurchaseWarehousingBucketListSumm: totals(3),
  updateNewPurchaseWarehousingBucket: change(3),
  deleteNewPurchaseWarehousingBucket: remove(3),
  getNewPurchaseWarehousingGoodsInfoList: (params, model) => searchGoods(3, dockOffer, params, model),
  scanAddNewPurchaseWarehousingBucket: scan(3, dockOffer, (offer) => offer.goodsPackResDTOList),
  getSubmitGoodsInfoDetail(params, model) {
    const cart = supplierCart(3, params, model)
    const { totalAmount, totalNum, typeCount } = totalsOf(cart)
    const goods = goodsIn(cart).map((id) => ({ imageUrl: findById(model.goods, id).imageUrl }))
    return { list: goods, purchaseAmount: totalAmount, goodsVarietyNum: typeCount, goodsAllNum: totalNum }
  },
  /** The app sends no lines: they are taken from the cart. `branchNo` is the number of the warehouse here. */
  createNewPurchaseWarehousingOrder({ branchNo: warehouseNo, ...params }, model) {
    const key = { ...params, warehouseNo }
    const cart = supplierCart(3, key, model)
    const lines = cart.lines.filter(({ num }) => num)
    const discount = cents(Number(totalsOf(cart).totalAmount) - Number(params.actualPurchaseAmount))
    const rows = lines.map(({ num, price, ...line }) => ({ ...line, purchaseNum: num, purchasePrice: price }))
    return create(3, key, rows, discount, model).sheetNo
  },

  getPurchaseBucketInfoAlone: list(3, aloneGoods),
  getPurchaseBucketTotalDataInfoAlone: totals(3),
  changePurchaseGoodsBucketInfoAlone: change(3),
  deletePurchaseBucketInfoAlone: remove(3),
  getPurchaseGoodsInfoAlone: (params, model) => ({ list: searchGoods(3, aloneOffer('purchaseNum'), params, model) }),
  createPurchaseOrderAlone: createAlone(3),

  getInWarehouseBucketInfoAlone: list(3, aloneGoods),
  getInWarehouseBucketInfoAloneSummary: totals(3),
  changeInWarehouseGoodsBucketInfoAlone: change(3),
  deleteInWarehouseBucketInfoAlone: remove(3),
  getInWarehouseGoodsInfoAlone: (params, model) => ({ list: searchGoods(3, aloneOffer('goodsNum'), params, model) }),

  getRefundPurchaseBucketInfoAlone: list(4, aloneGoods),
  getNewRefundPurchaseWarehousingBucketListSumm: totals(4),
  getRefundPurchaseBucketTotalDataInfoAlone: totals(4),
  changeRefundPurchaseGoodsBucketInfoAlone: change(4),
  deleteRefundPurchaseBucketInfoAlone: remove(4),
  getRefundPurchaseGoodsInfoAlone: (params, model) => ({
    list: searchGoods(4, aloneOffer('purchaseNum'), params, model),
  }),
  scanAddRefundPurchaseGoodsInfoAlone: scan(
    4,
    aloneOffer('purchaseNum'),
    (offer) => offer.goodsPackInfoList ?? offer.goodsSpecificationInfoList,
  ),
  createRefundPurchaseOrderAlone: createAlone(4),
}
