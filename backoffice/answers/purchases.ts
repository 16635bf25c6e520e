import { amountOf } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, Refuse } from '../reply.ts'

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
      goodsInfoList: order.lines.map((line) => lineOf(line, model)),
    }
  },
}
