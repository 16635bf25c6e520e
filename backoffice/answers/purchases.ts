import { amountOf } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { capital } from '../numerals.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny, names } from './orders.ts'
import { aloneLines, linesOf } from './purchaseCarts.ts'

const find = <Row extends { id: number }>(rows: Row[], id: number) => rows.find((row) => row.id === id)!

export function purchaseOf({ purchases }: Model, { sheetNo }: Params) {
  const found = purchases.find((purchase) => purchase.sheetNo === sheetNo)
  if (!found) throw new Refuse(400, '采购单不存在')
  return found
}

const labels = ['', '待审核', '待入库', '已终止', '已完成', '已作废', '已退货']

/** The app takes an order for partly received by another status than one whose goods are all to come. */
const statusOf = ({ status, lines }: Purchase) => (status === 2 && lines.some((line) => line.inNum) ? 4 : status)

export function lineOf({ id, goodsId, packId, num, price, inNum, remark }: PurchaseLine, { goods: all }: Model) {
  const { goodsName, barcode, imageUrl, unit: minUnit, isSpecification, packs } = find(all, goodsId)
  const { unit, factor, inPrice } = find(packs, packId)
  return {
    purchaseChildId: id,
    goodsId,
    packId,
    goodsName,
    barcode,
    goodsImgUrl: imageUrl,
    goodsUnit: unit,
    unitFactor: factor,
    minUnit,
    isSpecification,
    purchaseNum: num,
    inWarehouseNum: inNum,
    notInNum: num - inNum,
    inPrice,
    purchasePrice: price.toFixed(2),
    subAmount: cents(num * price),
    remark,
    goodsRemark: remark || null,
  }
}

/** The goods of an order as a cart has them, with all their units, so that the app can change it. */
export function editListOf(lines: PurchaseLine[], model: Model) {
  return [...new Set(lines.map(({ goodsId }) => goodsId))].map((goodsId) => {
    const goods = find(model.goods, goodsId)
    const { goodsName, goodsCode, barcode, imageUrl, isSpecification } = goods
    const units = aloneLines(goods, model).flatMap((unit) => {
      const held = lines.find(({ packId }) => packId === unit.packId)
      return held ? [{ ...unit, id: held.id, number: held.num, goodsPrice: held.price.toFixed(2) }] : []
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

/** Purchases, or what went back, of a time and from a supplier, the newest first. */
function listed(all: Purchase[], params: Params, { suppliers, warehouses }: Model) {
  const { startTime = '', endTime = '9', keyWord = '', supplierId, supplierNo, warehouseId, branchNo } = params
  const found = all
    .filter((one) => {
      const supplier = find(suppliers, one.supplierId)
      return (
        one.time >= startTime &&
        one.time <= endTime &&
        `${one.sheetNo} ${supplier.name}`.includes(keyWord) &&
        isAny(supplier.id, supplierId) &&
        isAny(supplier.no, supplierNo) &&
        isAny(one.warehouseId, warehouseId) &&
        isAny(find(warehouses, one.warehouseId).no, branchNo) &&
        names(params.orderStatusStr, one.status)
      )
    })
    .reverse()
  return pageOf(found, params).map((one) => ({
    one,
    id: one.id,
    sheetNo: one.sheetNo,
    supplierName: find(suppliers, one.supplierId).name,
    warehouseName: find(warehouses, one.warehouseId).name,
    payStatus: one.status === 4 ? 3 : 1,
    gmtPurchase: one.time,
  }))
}

/** Connected companies tell a void order by a flag of its own. */
const approvalOf = ({ status }: Purchase) => ({
  approveFlag: status === 5 ? null : status === 1 ? '0' : '1',
  delFlag: status === 5 ? 1 : 0,
})

/** A document is decided on once. */
export function decide<Document extends { id: number; status: number }>(all: Document[], id: string, status: number) {
  const found = find(all, Number(id))
  if (found.status !== 1) throw new Refuse(400, '单据状态已变更，请刷新后重试')
  found.status = status
  return found
}

const total = (lines: PurchaseLine[]) => lines.reduce((sum, { num }) => sum + num, 0)

export const purchases: Answers = {
  getPurchaseOrderListInfoDock: (params, model) => ({
    list: listed(model.purchases, params, model)
      .filter(({ one }) => names(params.approveFlagStr, one.status === 1 ? 0 : 1))
      .map(({ one, supplierName, warehouseName, gmtPurchase, sheetNo }) => ({
        sheetNo,
        supName: supplierName,
        branchName: warehouseName,
        operDate: gmtPurchase,
        totalAmount: amountOf(one).toFixed(2),
        ...approvalOf(one),
      })),
  }),
  getPurchaseOrderListAlone: (params, model) => ({
    list: listed(model.purchases, params, model).map(({ one, ...row }) => ({
      ...row,
      sheetStatusStr: labels[one.status],
      purchaseAmount: amountOf({ lines: one.lines }),
      goodsTypeNum: one.lines.length,
    })),
  }),
  reviewPurchaseOrderAlone: ({ purchaseOrderId }, model) => decide(model.purchases, purchaseOrderId, 2),
  invalidPurchaseOrderAlone: ({ purchaseOrderId }, model) => decide(model.purchases, purchaseOrderId, 5),

  getRefundPurchaseOrderListAlone: (params, model) => ({
    list: listed(model.purchaseReturns, params, model).map(({ one, ...row }) => ({
      ...row,
      sheetStatus: one.status,
      totalAmount: amountOf(one),
      remark: one.remark || null,
      gmtCreate: one.time,
    })),
  }),
  reviewRefundPurchaseOrderAlone: ({ refundPurchaseOrderId: id }, model) => decide(model.purchaseReturns, id, 2),
  invalidRefundPurchaseOrderAlone: ({ refundPurchaseOrderId: id }, model) => decide(model.purchaseReturns, id, 3),

  getPurchaseOrderDetailInfoAlone(params, model) {
    const order = purchaseOf(model, params)
    const { id, sheetNo, time, status, warehousingType, supplierId, warehouseId, buyerId, discount, remark } = order
    const buyer = find(model.staff, buyerId).name
    return {
      id,
      sheetNo,
      sheetStatus: statusOf(order),
      sheetStatusStr: labels[status],
      isFinish: status > 2,
      warehousingType,
      supplierId,
      supplierName: find(model.suppliers, supplierId).name,
      warehouseId,
      warehouseName: find(model.warehouses, warehouseId).name,
      purchaseName: buyer,
      operName: buyer,
      gmtPurchase: time,
      gmtCreate: time,
      purchaseAmount: amountOf({ lines: order.lines }),
      businessDiscount: discount,
      remark,
      totalAmountStr: capital(amountOf({ lines: order.lines })),
      purchaseTotalNum: total(order.lines),
      goodsInfoList: order.lines.map((line) => lineOf(line, model)),
      editList: editListOf(order.lines, model),
    }
  },
  getPurchaseOrderDetailInfoDock(params, model) {
    const order = purchaseOf(model, params)
    return {
      sheetNo: order.sheetNo,
      ...approvalOf(order),
      supName: find(model.suppliers, order.supplierId).name,
      branchName: find(model.warehouses, order.warehouseId).name,
      operName: find(model.staff, order.buyerId).name,
      totalAmount: amountOf(order).toFixed(2),
      remark: order.remark || null,
      goodsInfoList: order.lines.map((line) => {
        const { purchasePrice, purchaseNum, goodsUnit, ...rest } = lineOf(line, model)
        return { ...rest, validPrice: purchasePrice, inQty: purchaseNum, unitNo: goodsUnit }
      }),
    }
  },
  getRefundPurchaseOrderDetailInfoAlone({ sheetNo }, model) {
    const order = model.purchaseReturns.find((one) => one.sheetNo === sheetNo)
    if (!order) throw new Refuse(400, '退货单不存在')
    return {
      id: order.id,
      sheetNo,
      sheetStatus: order.status,
      supplierName: find(model.suppliers, order.supplierId).name,
      warehouseName: find(model.warehouses, order.warehouseId).name,
      refundPurchaseName: find(model.staff, order.buyerId).name,
      remark: order.remark,
      gmtRefund: order.time,
      totalAmount: amountOf(order),
      totalAmountStr: capital(amountOf(order)),
      refundTotalNum: total(order.lines),
      goodsInfoList: order.lines.map((line) => {
        const { purchasePrice, purchaseNum, ...rest } = lineOf(line, model)
        return { ...rest, refundPrice: purchasePrice, refundNum: purchaseNum }
      }),
    }
  },
  updatePurchaseOrderAlone({ id, supplierId, remark, businessDiscount, purchaseGoodsInfoList }, model) {
    const order = find(model.purchases, Number(id))
    if (order.status !== 1) throw new Refuse(400, '采购单已审核')
    const lines = linesOf(purchaseGoodsInfoList ?? [], order.id)
    Object.assign(order, { supplierId: Number(supplierId), remark, discount: Number(businessDiscount), lines })
  },
}
