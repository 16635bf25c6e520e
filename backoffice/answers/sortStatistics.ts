import { documentNames } from '../model/goods.ts'
import { cents } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, matchesId, type Params, pageOf } from '../reply.ts'
import { type Entry, group, sales, selectEntries, totalsOf } from '../reports.ts'
import { goodsFilter } from './goods.ts'
import { addPurchase } from './purchaseCarts.ts'

/** Filters sales by class, region and search text (order number, customer, goods or barcode). */
function soldLines({ keyWord = '', goodsTypeId, regionId, regionNo, ...params }: Params, model: Model) {
  const isOfClass = goodsFilter({ goodsTypeId }, model)
  return selectEntries(sales(model), params, model).filter(({ document: { sheetNo, customerId }, goods }) => {
    const customer = findById(model.customers, customerId)
    const region = findById(model.regions, customer.regionId)
    return (
      goods &&
      isOfClass(goods) &&
      matchesId(region?.id, regionId) &&
      matchesId(region?.regionNo, regionNo) &&
      `${sheetNo} ${customer.businessName} ${goods.goodsName} ${goods.barcode}`.includes(keyWord)
    )
  })
}

/** Total sales of one unit of goods, under the field names of both kinds of company. */
function sumOf(lines: Entry[]) {
  const { goods, packId } = lines[0]
  const { imageUrl, packs } = goods!
  const names = documentNames(goods!, packId!)
  const { factor } = findById(packs, packId)
  const { num, amount } = totalsOf(lines)
  const units = cents(num / factor)
  return {
    ...names,
    minBarcode: names.barcode,
    imgUrl: imageUrl,
    goodsImgUrl: imageUrl,
    goodsNum: units,
    realNum: units,
    goodsAmt: amount,
    realAmt: amount,
    auxiliaryQuantity: factor > 1 ? `${num}${packs[0].unit}` : '',
  }
}
const byUnit = (lines: Entry[]) => group(lines, ({ packId }) => packId).map(([, sold]) => sold)
const goodsIn = (lines: Entry[]) => byUnit(lines).map(sumOf)
const customerOf = ({ document }: Entry) => document.customerId

const goods: Answer = (params, model) => pageOf(goodsIn(soldLines(params, model)), params)
const byCustomer: Answer = (params, model) =>
  pageOf(group(soldLines(params, model), customerOf), params).map(([id, lines]) => ({
    businessName: findById(model.customers, id).businessName,
    totalAmount: totalsOf(lines).amount,
    goodsInfoList: goodsIn(lines),
  }))
const byOrder: Answer = (params, model) => ({
  list: pageOf(
    group(soldLines(params, model), ({ document }) => document),
    params,
  ).map(([order, lines]) => ({
    sheetNo: order.sheetNo,
    gmtCreate: order.time,
    businessName: findById(model.customers, order.customerId).businessName,
    payAmount: totalsOf(lines).amount,
    goodsInfoList: goodsIn(lines),
  })),
})
const byGoods: Answer = (params, model) =>
  pageOf(byUnit(soldLines(params, model)), params).map((lines) => {
    const sum = sumOf(lines)
    const userGoodsInfoList = group(lines, customerOf).map(([id, customerLines]) => ({
      ...sumOf(customerLines),
      businessName: findById(model.customers, id).businessName,
    }))
    return { ...sum, totalNum: sum.goodsNum, userGoodsInfoList }
  })

const exportFile: Answer = (params, model) => {
  const rows = goodsIn(soldLines(params, model)).map((row) => [row.goodsName, row.goodsNum, row.goodsUnit].join(' '))
  model.exported = rows.join('\n')
  return '/export/%E5%88%86%E6%8B%A3.txt'
}

/** Creates one purchase per supplier, for the quantities sold. */
const purchase: Answer = ({ warehouseId, sysUserId, ...params }, model) => {
  const sold = soldLines({ ...params, warehouseId }, model)
  if (!sold.length) throw new ErrorReply(400, '没有需要采购的商品')
  for (const [supplierId, lines] of group(sold, ({ goods }) => goods!.supplierId)) {
    const rows = byUnit(lines).map((unitLines) => {
      const { goods, packId } = unitLines[0]
      const { inPrice: purchasePrice } = findById(goods!.packs, packId)
      return { goodsId: goods!.id, packId, purchaseNum: sumOf(unitLines).goodsNum, purchasePrice }
    })
    const { warehouseId } = lines[0].document
    addPurchase(3, { supplierId, warehouseId, buyerId: Number(sysUserId), remark: '', discount: 0 }, rows, model)
  }
}

export const sortStatistics: Answers = {
  getSortingGoodsInfoDock: goods,
  getSortingGoodsInfoAlone: goods,
  getSortingGoodsInfoByUserDock: byCustomer,
  getSortingGoodsInfoByUserAlone: byCustomer,
  getSortingGoodsInfoByOrderDock: byOrder,
  getSortingGoodsInfoByOrderAlone: byOrder,
  getSortingGoodsInfoByIntelligence: byGoods,
  getSortingGoodsInfoByIntelligentAlone: byGoods,
  exportSortingGoodsInfoDock: exportFile,
  exportSortingGoodsInfoAlone: exportFile,
  addSortingGoodsToPurchaseOrderDock: purchase,
  addSortingGoodsToOrderPurchaseAlone: purchase,
}
