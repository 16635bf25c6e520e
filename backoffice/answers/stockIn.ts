import { addToStock, stockOf } from '../model/goods.ts'
import { amountOf } from '../model/orders.ts'
import type { Purchase, PurchaseLine } from '../model/purchases.ts'
import { cents, roundQuantity } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params } from '../reply.ts'
import { purchaseOf } from './purchases.ts'
import { addStockIn } from './stockInOrders.ts'

/** Check on arrival: 1 to be counted, 2 complete, 3 quantity differs. */
const statusOf = ({ num, checkedNum }: PurchaseLine) => (checkedNum === undefined ? 1 : checkedNum === num ? 2 : 3)

function checkedLine(line: PurchaseLine, { warehouseId }: Purchase, { goods: all }: Model) {
  const goods = findById(all, line.goodsId)
  const { unit, barcode } = findById(goods.packs, line.packId)
  const { goodsName, goodsCode, imageUrl, size, isSpecification, isShelve } = goods
  return {
    id: line.id,
    goodsId: goods.id,
    goodsName,
    goodsCode,
    imgUrl: imageUrl || null,
    barcode,
    goodsUnitOrSize: isSpecification ? unit : size,
    goodsUnit: isSpecification ? goods.unit : unit,
    stockNum: stockOf(goods, warehouseId),
    minGoodsUnit: goods.unit,
    purchasePrice: line.price.toFixed(2),
    subAmount: cents(line.num * line.price),
    isShelve,
    purchaseNum: line.num,
    purchaseStatus: statusOf(line),
    checkPurchaseNum: line.checkedNum ?? null,
  }
}

/** Statuses on each tab: all, to be counted, counted, with differences. */
const groups = [[1, 2, 3], [1], [2, 3], [3]]

export const stockIn: Answers = {
  updatePurchaseOrderAloneStatus(params, model) {
    purchaseOf(model, params).warehousingType = Number(params.warehousingType)
  },

  getCheckedPurchaseOrderListAlone(params, model) {
    const { checkType = 1, keyWord = '' } = params
    const purchase = purchaseOf(model, params)
    const matches = purchase.lines
      .map((line) => checkedLine(line, purchase, model))
      .filter((line) => [line.goodsName, line.goodsCode, line.barcode].some((text) => text.includes(keyWord)))
    const inGroup = groups.map((statuses) => matches.filter((line) => statuses.includes(line.purchaseStatus)))
    const [allGoodsNum, toBeEnteredGoodsNum, entered, differenceGoodsNum] = inGroup.map((lines) => lines.length)
    return {
      allGoodsNum,
      toBeEnteredGoodsNum,
      entered,
      differenceGoodsNum,
      goodsTypeNum: allGoodsNum,
      purchaseAmount: amountOf({ lines: purchase.lines }),
      purchaseChildAloneList: inGroup[checkType - 1],
    }
  },
  confirmCheckedPurchaseOrderChildAlone(params, model) {
    const line = purchaseOf(model, params).lines.find(({ id }) => id === Number(params.id))!
    line.checkedNum = roundQuantity(line.num + Number(params.differenceNum))
  },
  oneClickCheckedPurchaseOrderChildAloneList(params, model) {
    for (const line of purchaseOf(model, params).lines) line.checkedNum ??= line.num
  },
  cancelCheckedPurchaseOrderAlone(params, model) {
    const purchase = purchaseOf(model, params)
    purchase.warehousingType = 0
    for (const line of purchase.lines) line.checkedNum = undefined
  },

  /** `checkSubmitType`: the purchase is completed even if goods are missing. Otherwise the rest can follow. */
  addInWarehouseOrderFromPurchaseAlone({ associatedNo: sheetNo, checkSubmitType, goodsInfoList = [] }, model) {
    const purchase = purchaseOf(model, { sheetNo })
    const { lines, status, warehouseId, supplierId, remark } = purchase
    const receivedLines: PurchaseLine[] = []
    if (status !== 2) throw new ErrorReply(400, '该采购单不能入库')
    for (const line of lines) {
      const entry = goodsInfoList.find((row: Params) => Number(row.purchaseChildId) === line.id)
      const arrived = checkSubmitType ? line.checkedNum! : Number(entry?.entryNum ?? 0)
      addToStock(findById(model.goods, line.goodsId), line.packId, arrived, warehouseId)
      line.inNum = roundQuantity(line.inNum + arrived)
      if (arrived) receivedLines.push({ ...line, num: arrived })
    }
    addStockIn(model, {
      type: 1,
      status: 2,
      supplierId,
      warehouseId,
      associatedNo: sheetNo,
      remark,
      lines: receivedLines,
    })
    if (checkSubmitType || lines.every((line) => line.inNum >= line.num)) purchase.status = 4
    return {
      sheetNo,
      warehouseName: findById(model.warehouses, warehouseId).name,
      purchaseAmount: amountOf({ lines }).toFixed(2),
      differenceTotalAmount: amountOf({ lines: lines.map((line) => ({ ...line, num: line.inNum - line.num })) }),
    }
  },
}
