import { cents } from '../model/random.ts'
import { numberOf, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { find, wanted } from './goods.ts'
import { isAny } from './orders.ts'

/** Every line that was sold in a time, by a salesman, from a warehouse, to customers of a region. The search names any of them. */
function soldLines({ startTime, endTime, keyWord = '', goodsTypeId, ...params }: Params, model: Model) {
  const isOfClass = wanted({ goodsTypeId }, model)
  return model.orders
    .filter(({ time, status }) => status !== 8 && time >= startTime && time <= endTime)
    .flatMap((order) => {
      const customer = find(model.customers, order.customerId)
      const warehouse = find(model.warehouses, order.warehouseId)
      const salesman = find(model.staff, order.salesmanId)
      const region = find(model.regions, customer.regionId)
      const isWanted =
        isAny(warehouse.id, params.warehouseId) &&
        isAny(warehouse.no, params.branchNo) &&
        isAny(salesman.id, params.searchSysUserId) &&
        isAny(salesman.businessCode, params.businessCode) &&
        isAny(region.id, params.regionId) &&
        isAny(region.regionNo, params.regionNo)
      return isWanted ? order.lines.map((line) => ({ ...line, order, customer })) : []
    })
    .map((line) => ({ ...line, goods: find(model.goods, line.goodsId) }))
    .filter(
      ({ order, customer, goods }) =>
        isOfClass(goods) &&
        [order.sheetNo, customer.businessName, goods.goodsName, goods.barcode].some((text) => text.includes(keyWord)),
    )
}
type Sold = ReturnType<typeof soldLines>[number]

function groups(lines: Sold[], keyOf: (line: Sold) => number) {
  const found = new Map<number, Sold[]>()
  for (const line of lines) found.set(keyOf(line), [...(found.get(keyOf(line)) ?? []), line])
  return [...found.values()]
}

const total = (lines: Sold[], count = ({ num }: Sold) => num) => cents(lines.reduce((sum, one) => sum + count(one), 0))
const amount = (lines: Sold[]) => total(lines, ({ num, price }) => num * price)

/** What was sold of one unit of goods, under the names that both kinds of company know. */
function sumOf(lines: Sold[]) {
  const [{ goods, packId }] = lines
  const { unit, factor } = find(goods.packs, packId)
  const [num, sum] = [total(lines), amount(lines)]
  return {
    goodsName: goods.goodsName,
    barcode: goods.barcode,
    minBarcode: goods.barcode,
    imgUrl: goods.imageUrl,
    goodsImgUrl: goods.imageUrl,
    goodsUnit: unit,
    goodsNum: num,
    realNum: num,
    goodsAmt: sum,
    realAmt: sum,
    auxiliaryQuantity: factor > 1 ? `${num * factor}${goods.packs[0].unit}` : '',
  }
}
const goodsIn = (lines: Sold[]) => groups(lines, ({ packId }) => packId).map(sumOf)

const byGoods: Answer = (params, model) => pageOf(goodsIn(soldLines(params, model)), params)
const byCustomer: Answer = (params, model) =>
  pageOf(
    groups(soldLines(params, model), ({ customer }) => customer.id).map((lines) => ({
      businessName: lines[0].customer.businessName,
      totalAmount: amount(lines),
      goodsInfoList: goodsIn(lines),
    })),
    params,
  )
const byOrder: Answer = (params, model) => ({
  list: pageOf(
    groups(soldLines(params, model), ({ order }) => order.id).map((lines) => ({
      sheetNo: lines[0].order.sheetNo,
      gmtCreate: lines[0].order.time,
      businessName: lines[0].customer.businessName,
      payAmount: amount(lines),
      goodsInfoList: goodsIn(lines),
    })),
    params,
  ),
})
const customersOfGoods: Answer = (params, model) =>
  pageOf(
    groups(soldLines(params, model), ({ packId }) => packId).map((lines) => ({
      ...sumOf(lines),
      totalNum: total(lines),
      userGoodsInfoList: groups(lines, ({ customer }) => customer.id).map((bought) => ({
        ...sumOf(bought),
        businessName: bought[0].customer.businessName,
      })),
    })),
    params,
  )

const exportFile: Answer = (params, model) => {
  const rows = goodsIn(soldLines(params, model)).map((row) => [row.goodsName, row.goodsNum, row.goodsUnit].join(' '))
  model.exported = rows.join('\n')
  return '/export/%E5%88%86%E6%8B%A3.txt'
}

/** One order for each supplier, with what was sold of his goods. */
const purchase: Answer = (params, model) => {
  const sold = soldLines(params, model)
  if (!sold.length) throw new Refuse(400, '没有需要采购的商品')
  for (const lines of groups(sold, ({ goods }) => goods.supplierId)) {
    const id = model.purchases.at(-1)!.id + 7
    const time = stamp()
    model.purchases.push({
      id,
      sheetNo: numberOf('CG', time, id),
      time,
      supplierId: lines[0].goods.supplierId,
      warehouseId: Number(params.warehouseId) || lines[0].order.warehouseId,
      buyerId: Number(params.sysUserId),
      status: 1,
      warehousingType: 0,
      remark: '',
      discount: 0,
      lines: groups(lines, ({ packId }) => packId).map((same, index) => ({
        id: id * 100 + index,
        goodsId: same[0].goodsId,
        packId: same[0].packId,
        num: total(same),
        price: find(same[0].goods.packs, same[0].packId).inPrice,
        inNum: 0,
        remark: '',
      })),
    })
  }
}

export const sortStatistics: Answers = {
  getSortingGoodsInfoDock: byGoods,
  getSortingGoodsInfoAlone: byGoods,
  getSortingGoodsInfoByUserDock: byCustomer,
  getSortingGoodsInfoByUserAlone: byCustomer,
  getSortingGoodsInfoByOrderDock: byOrder,
  getSortingGoodsInfoByOrderAlone: byOrder,
  getSortingGoodsInfoByIntelligence: customersOfGoods,
  getSortingGoodsInfoByIntelligentAlone: customersOfGoods,
  exportSortingGoodsInfoDock: exportFile,
  exportSortingGoodsInfoAlone: exportFile,
  addSortingGoodsToPurchaseOrderDock: purchase,
  addSortingGoodsToOrderPurchaseAlone: purchase,
}
