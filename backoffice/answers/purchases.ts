import { addToStock, documentNames } from '../model/goods.ts'
import { amountOf, countKinds, countPieces } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents, roundQuantity } from '../model/random.ts'
import type { Model } from '../model.ts'
import { toCapitalNumerals } from '../numerals.ts'
import { type Answers, ErrorReply, findById, includesCode, matchesId, type Params, pageOf } from '../reply.ts'
import { aloneLines, toPurchaseLines } from './purchaseCarts.ts'

export function purchaseOf({ purchases }: Model, { sheetNo }: Params) {
  const match = purchases.find((purchase) => purchase.sheetNo === sheetNo)
  if (!match) throw new ErrorReply(400, '采购单不存在')
  return match
}

const labels = ['', '待审核', '待入库', '已终止', '已完成', '已作废', '已退货']

/** The app expects status 4 for a partly received order. */
const statusOf = ({ status, lines }: Purchase) => (status === 2 && lines.some((line) => line.inNum) ? 4 : status)

export function lineOf({ id, goodsId, packId, num, price, inNum, remark }: PurchaseLine, { goods: all }: Model) {
  const goods = findById(all, goodsId)
  const { imageUrl, unit: minUnit, isSpecification, packs } = goods
  const { factor, inPrice } = findById(packs, packId)
  return {
    purchaseChildId: id,
    goodsId,
    packId,
    ...documentNames(goods, packId),
    goodsImgUrl: imageUrl,
    unitFactor: factor,
    minUnit,
    isSpecification,
    purchaseNum: num,
    inWarehouseNum: inNum,
    notInNum: roundQuantity(num - inNum),
    inPrice,
    purchasePrice: price.toFixed(2),
    subAmount: cents(num * price),
    remark,
    goodsRemark: remark || null,
  }
}

/** The lines of an order in the format of a cart, for editing. */
export function editListOf(lines: PurchaseLine[], model: Model) {
  return [...new Set(lines.map(({ goodsId }) => goodsId))].map((goodsId) => {
    const goods = findById(model.goods, goodsId)
    const { goodsName, goodsCode, barcode, imageUrl, isSpecification } = goods
    const units = aloneLines(goods, model).flatMap((unit) => {
      const line = lines.find(({ packId }) => packId === unit.packId)
      return line ? [{ ...unit, id: line.id, number: line.num, goodsPrice: line.price.toFixed(2) }] : []
    })
    return {
      goodsId,
      goodsName,
      goodsCode,
      barcode,
      goodsImageUrl: imageUrl,
      goodsRemark: lines.find((line) => line.goodsId === goodsId)!.remark || null,
      isSpecification,
      subAmount: cents(units.reduce((sum, { number, goodsPrice }) => sum + number * Number(goodsPrice), 0)),
      [isSpecification ? 'goodsSpecInfoList' : 'goodsPackInfoList']: units,
    }
  })
}

/** Filters purchases or purchase returns, newest first. */
function filterDocuments(all: Purchase[], params: Params, { suppliers, warehouses }: Model) {
  const { startTime = '', endTime = '9', keyWord = '', supplierId, supplierNo, warehouseId, branchNo } = params
  const matches = all
    .filter((document) => {
      const supplier = findById(suppliers, document.supplierId)
      return (
        document.time >= startTime &&
        document.time <= endTime &&
        `${document.sheetNo} ${supplier.name}`.includes(keyWord) &&
        matchesId(supplier.id, supplierId) &&
        matchesId(supplier.no, supplierNo) &&
        matchesId(document.warehouseId, warehouseId) &&
        matchesId(findById(warehouses, document.warehouseId).no, branchNo) &&
        includesCode(params.orderStatusStr, document.status)
      )
    })
    .reverse()
  return pageOf(matches, params).map((document) => ({
    document,
    id: document.id,
    sheetNo: document.sheetNo,
    supplierName: findById(suppliers, document.supplierId).name,
    warehouseName: findById(warehouses, document.warehouseId).name,
    payStatus: document.isPaid ? 3 : 1,
    gmtPurchase: document.time,
  }))
}

/** Connected companies have a separate flag for void orders. */
const approvalOf = ({ status }: Purchase) => ({
  approveFlag: status === 5 ? null : status === 1 ? '0' : '1',
  delFlag: status === 5 ? 1 : 0,
})

/** Approves or rejects a document. Refused if that has already happened. */
export function finishReview<Document extends { id: number; status: number }>(
  all: Document[],
  id: string,
  status: number,
) {
  const document = findById(all, id)
  if (document.status !== 1) throw new ErrorReply(400, '单据状态已变更，请刷新后重试')
  document.status = status
  return document
}

export const purchases: Answers = {
  getPurchaseOrderListInfoDock: (params, model) => ({
    list: filterDocuments(model.purchases, params, model)
      .filter(({ document }) => includesCode(params.approveFlagStr, document.status === 1 ? 0 : 1))
      .map(({ document, supplierName, warehouseName, gmtPurchase, sheetNo }) => ({
        sheetNo,
        supName: supplierName,
        branchName: warehouseName,
        operDate: gmtPurchase,
        totalAmount: amountOf(document).toFixed(2),
        ...approvalOf(document),
      })),
  }),
  getPurchaseOrderListAlone: (params, model) => ({
    list: filterDocuments(model.purchases, params, model).map(({ document, ...row }) => ({
      ...row,
      sheetStatusStr: labels[document.status],
      purchaseAmount: amountOf({ lines: document.lines }),
      goodsTypeNum: countKinds(document.lines),
    })),
  }),
  reviewPurchaseOrderAlone: ({ purchaseOrderId }, model) => finishReview(model.purchases, purchaseOrderId, 2),
  invalidPurchaseOrderAlone: ({ purchaseOrderId }, model) => finishReview(model.purchases, purchaseOrderId, 5),

  getRefundPurchaseOrderListAlone: (params, model) => ({
    list: filterDocuments(model.purchaseReturns, params, model).map(({ document, ...row }) => ({
      ...row,
      sheetStatus: document.status,
      totalAmount: amountOf(document),
      remark: document.remark || null,
      gmtCreate: document.time,
    })),
  }),
  reviewRefundPurchaseOrderAlone({ refundPurchaseOrderId: id }, model) {
    const { lines, warehouseId } = finishReview(model.purchaseReturns, id, 2)
    for (const { goodsId, packId, num } of lines) addToStock(findById(model.goods, goodsId), packId, -num, warehouseId)
  },
  invalidRefundPurchaseOrderAlone: ({ refundPurchaseOrderId: id }, model) => finishReview(model.purchaseReturns, id, 3),

  getPurchaseOrderDetailInfoAlone(params, model) {
    const order = purchaseOf(model, params)
    const { id, sheetNo, time, status, warehousingType, supplierId, warehouseId, buyerId, discount, remark } = order
    const buyer = findById(model.staff, buyerId).name
    return {
      id,
      sheetNo,
      sheetStatus: statusOf(order),
      sheetStatusStr: labels[status],
      isFinish: status > 2,
      warehousingType,
      supplierId,
      supplierName: findById(model.suppliers, supplierId).name,
      warehouseId,
      warehouseName: findById(model.warehouses, warehouseId).name,
      purchaseName: buyer,
      operName: buyer,
      gmtPurchase: time,
      gmtCreate: time,
      purchaseAmount: amountOf({ lines: order.lines }),
      businessDiscount: discount,
      remark,
      totalAmountStr: toCapitalNumerals(amountOf({ lines: order.lines })),
      purchaseTotalNum: countPieces(order.lines),
      goodsInfoList: order.lines.map((line) => lineOf(line, model)),
      editList: editListOf(order.lines, model),
    }
  },
  getPurchaseOrderDetailInfoDock(params, model) {
    const order = purchaseOf(model, params)
    return {
      sheetNo: order.sheetNo,
      ...approvalOf(order),
      supName: findById(model.suppliers, order.supplierId).name,
      branchName: findById(model.warehouses, order.warehouseId).name,
      operName: findById(model.staff, order.buyerId).name,
      totalAmount: amountOf(order).toFixed(2),
      remark: order.remark || null,
      goodsInfoList: order.lines.map((line) => {
        const { purchasePrice, purchaseNum, goodsUnit, ...rest } = lineOf(line, model)
        return { ...rest, validPrice: purchasePrice, inQty: purchaseNum, unitNo: goodsUnit }
      }),
    }
  },
  getRefundPurchaseOrderDetailInfoAlone({ sheetNo }, model) {
    const order = model.purchaseReturns.find((row) => row.sheetNo === sheetNo)
    if (!order) throw new ErrorReply(400, '退货单不存在')
    return {
      id: order.id,
      sheetNo,
      sheetStatus: order.status,
      supplierName: findById(model.suppliers, order.supplierId).name,
      warehouseName: findById(model.warehouses, order.warehouseId).name,
      refundPurchaseName: findById(model.staff, order.buyerId).name,
      remark: order.remark,
      gmtRefund: order.time,
      totalAmount: amountOf(order),
      totalAmountStr: toCapitalNumerals(amountOf(order)),
      refundTotalNum: countPieces(order.lines),
      goodsInfoList: order.lines.map((line) => {
        const { purchasePrice, purchaseNum, ...rest } = lineOf(line, model)
        return { ...rest, refundPrice: purchasePrice, refundNum: purchaseNum }
      }),
    }
  },
  updatePurchaseOrderAlone({ id, supplierId, remark, businessDiscount, purchaseGoodsInfoList }, model) {
    const order = findById(model.purchases, id)
    if (order.status !== 1) throw new ErrorReply(400, '采购单已审核')
    const lines = toPurchaseLines(purchaseGoodsInfoList ?? [], order.id)
    Object.assign(order, { supplierId: Number(supplierId), remark, discount: Number(businessDiscount), lines })
  },
}
