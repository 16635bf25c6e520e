import { cents } from '../model/random.ts'
import { numberOf, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { choose, type Entry, group, sales, totalsOf } from '../reports.ts'
import { find, wanted } from './goods.ts'
import { isAny } from './orders.ts'

/** What was sold to customers of a region. The search names a document, a customer or goods. */
function soldLines({ keyWord = '', goodsTypeId, regionId, regionNo, ...params }: Params, model: Model) {
  const isOfClass = wanted({ goodsTypeId }, model)
  return choose(sales(model), params, model).filter(({ document: { sheetNo, customerId }, goods }) => {
    const customer = find(model.customers, customerId)
    const region = find(model.regions, customer.regionId)
    return (
      goods &&
      isOfClass(goods) &&
      isAny(region.id, regionId) &&
      isAny(region.regionNo, regionNo) &&
      `${sheetNo} ${customer.businessName} ${goods.goodsName} ${goods.barcode}`.includes(keyWord)
    )
  })
}

/** What was sold of one unit of goods, under the names that both kinds of company know. */
function sumOf(lines: Entry[]) {
  const { goods, packId } = lines[0]
  const { goodsName, barcode, imageUrl, packs } = goods!
  const { unit, factor } = find(packs, packId)
  const { num, amount } = totalsOf(lines)
  const units = cents(num / factor)
  return {
    goodsName,
    barcode,
    minBarcode: barcode,
    imgUrl: imageUrl,
    goodsImgUrl: imageUrl,
    goodsUnit: unit,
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
    businessName: find(model.customers, id).businessName,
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
    businessName: find(model.customers, order.customerId).businessName,
    payAmount: totalsOf(lines).amount,
    goodsInfoList: goodsIn(lines),
  })),
})
const byGoods: Answer = (params, model) =>
  pageOf(byUnit(soldLines(params, model)), params).map((lines) => {
    const sum = sumOf(lines)
    const userGoodsInfoList = group(lines, customerOf).map(([id, bought]) => ({
      ...sumOf(bought),
      businessName: find(model.customers, id).businessName,
    }))
    return { ...sum, totalNum: sum.goodsNum, userGoodsInfoList }
  })

const exportFile: Answer = (params, model) => {
  const rows = goodsIn(soldLines(params, model)).map((row) => [row.goodsName, row.goodsNum, row.goodsUnit].join(' '))
  model.exported = rows.join('\n')
  return '/export/%E5%88%86%E6%8B%A3.txt'
}

/** One order for each supplier, with what was sold of his goods. */
const purchase: Answer = ({ warehouseId, sysUserId, ...params }, model) => {
  const sold = soldLines({ ...params, warehouseId }, model)
  if (!sold.length) throw new Refuse(400, '没有需要采购的商品')
  for (const [supplierId, lines] of group(sold, ({ goods }) => goods!.supplierId)) {
    const id = model.purchases.at(-1)!.id + 7
    const time = stamp()
    model.purchases.push({
      id,
      sheetNo: numberOf('CG', time, id),
      time,
      supplierId,
      warehouseId: lines[0].document.warehouseId,
      buyerId: Number(sysUserId),
      status: 1,
      warehousingType: 0,
      remark: '',
      discount: 0,
      lines: byUnit(lines).map((same, index) => {
        const { goods, packId } = same[0]
        const { inPrice: price } = find(goods!.packs, packId)
        const num = sumOf(same).goodsNum
        return { id: id * 100 + index, goodsId: goods!.id, packId: packId!, num, price, inNum: 0, remark: '' }
      }),
    })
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
