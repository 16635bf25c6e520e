import { addToStock } from '../model/goods.ts'
import { amountOf, countKinds, countPieces } from '../model/orders.ts'
import type { StockIn } from '../model/stockIns.ts'
import { documentNumber, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, includesCode, matchesId, type Params, pageOf } from '../reply.ts'
import { supplierCart, toPurchaseLines } from './purchaseCarts.ts'
import { editListOf, finishReview, lineOf } from './purchases.ts'

const nameOf = (all: { id: number; name: string }[], id?: number) => all.find((row) => row.id === id)?.name ?? null

const head = (order: StockIn, { suppliers, warehouses }: Model) => ({
  sheetNo: order.sheetNo,
  type: order.type,
  sheetStatus: order.status,
  supplierName: nameOf(suppliers, order.supplierId),
  warehouseName: nameOf(warehouses, order.warehouseId),
  allInNum: countPieces(order.lines),
  gmtInWarehouse: order.time,
})

/** Quantity and price have other field names than in a purchase. */
const toLines = (rows: Params[], orderId: number) =>
  toPurchaseLines(
    rows.map(({ inNum, inWarehousePrice, ...line }) => ({
      ...line,
      purchaseNum: inNum,
      purchasePrice: inWarehousePrice,
    })),
    orderId,
  )

export function addStockIn({ stockIns }: Model, order: Omit<StockIn, 'id' | 'sheetNo' | 'time'>) {
  const id = stockIns.at(-1)!.id + 7
  const time = formatTime()
  const lines = order.lines.map((line, index) => ({ ...line, id: id * 100 + index }))
  const document = { ...order, id, time, sheetNo: documentNumber('RK', time, id), lines }
  stockIns.push(document)
  return document
}

export const stockInOrders: Answers = {
  getInWarehouseOrderListAlone(params, model) {
    const { startTime, endTime, keyWord = '', typeStr, orderStatusStr, supplierId, warehouseId } = params
    const matches = model.stockIns
      .filter(
        (order) =>
          order.time >= startTime &&
          order.time <= endTime &&
          order.sheetNo.includes(keyWord) &&
          includesCode(typeStr, order.type) &&
          includesCode(orderStatusStr, order.status) &&
          matchesId(order.supplierId, supplierId) &&
          matchesId(order.warehouseId, warehouseId),
      )
      .reverse()
    return {
      list: pageOf(matches, params).map((order) => ({ ...head(order, model), goodsCount: countKinds(order.lines) })),
    }
  },
  getInWarehouseOrderDetailInfoAlone({ sheetNo }, model) {
    const order = model.stockIns.find((row) => row.sheetNo === sheetNo)
    if (!order) throw new ErrorReply(400, '入库单不存在')
    return {
      ...head(order, model),
      id: order.id,
      supplierId: order.supplierId ?? null,
      warehouseId: order.warehouseId,
      associatedNo: order.associatedNo ?? null,
      totalAmount: amountOf(order).toFixed(2),
      remark: order.remark || null,
      goodsInfoList: order.lines.map((line) => {
        const { purchasePrice: inWarehousePrice, purchaseNum: inNum, ...rest } = lineOf(line, model)
        return { ...rest, inWarehousePrice, inNum, mediumStr: null }
      }),
      editList: editListOf(order.lines, model),
    }
  },
  reviewInWarehouseOrderAlone({ inWarehouseOrderId }, model) {
    const { lines, warehouseId } = finishReview(model.stockIns, inWarehouseOrderId, 2)
    for (const { goodsId, packId, num } of lines) {
      addToStock(findById(model.goods, goodsId), packId, num, warehouseId)
    }
  },
  invalidInWarehouseOrderAlone({ inWarehouseOrderId }, model) {
    finishReview(model.stockIns, inWarehouseOrderId, 3)
  },

  createInWarehouseOrderAlone(params, model) {
    const cart = supplierCart(3, params, model)
    const { partnerId: supplierId, warehouseId } = cart
    if (!params.goodsInfoList) throw new ErrorReply(400, '入库商品不能为空')
    const lines = toLines(params.goodsInfoList, 0)
    const order = { type: Number(params.type), status: 1, supplierId, warehouseId, remark: params.remark, lines }
    const document = addStockIn(model, order)
    cart.lines = []
    const { sheetNo, supplierName, warehouseName } = head(document, model)
    return { sheetNo, supplierName, warehouseName, totalAmount: amountOf(document) }
  },
  editInWarehouseOrderAlone({ id, type, supplierId, warehouseId, remark, goodsInfoList = [] }, model) {
    const order = model.stockIns.find((row) => row.id === Number(id))
    if (order?.status !== 1) throw new ErrorReply(400, '入库单已审核')
    Object.assign(order, {
      type: Number(type),
      supplierId: supplierId ? Number(supplierId) : undefined,
      warehouseId: Number(warehouseId),
      remark,
      lines: toLines(goodsInfoList, order.id),
    })
  },
}
