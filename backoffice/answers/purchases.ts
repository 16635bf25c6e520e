import { amountOf } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { capital } from '../numerals.ts'
import { type Answers, type Params, Refuse } from '../reply.ts'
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

function lineOf({ id, goodsId, packId, num, price, inNum, remark }: PurchaseLine, { goods: all }: Model) {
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
function editListOf({ lines }: Purchase, model: Model) {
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

const total = (lines: PurchaseLine[]) => lines.reduce((sum, { num }) => sum + num, 0)

export const purchases: Answers = {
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
      editList: editListOf(order, model),
    }
  },
  getPurchaseOrderDetailInfoDock(params, model) {
    const order = purchaseOf(model, params)
    return {
      sheetNo: order.sheetNo,
      supName: find(model.suppliers, order.supplierId).name,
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
