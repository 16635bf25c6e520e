/** Goods that are added to an order while it is being picked. */
import { addLine } from '../model/pickingOrders.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params } from '../reply.ts'
import { pickingOrderOf } from './picking.ts'
import { valetGoods } from './valetGoods.ts'
import { aloneGoods, lineOf, valetCart, valetOrder } from './valetOrder.ts'

/** The app sends only the number of the picking order, which determines customer and warehouse. */
const searchGoods: Answer = (params, model, defaultReply) => {
  const { sheetNo: sortingSheetNo, customerId: userId, warehouseId } = pickingOrderOf(params, model)
  const order = { sortingSheetNo, userId: String(userId), warehouseId: String(warehouseId) }
  const secondSelect = params.secondSelect === '2' ? '3' : params.secondSelect // goods that the customer buys often
  return valetGoods.getValetOrderGoodsInfoAlone!(
    { ...params, ...order, secondSelect, shelveType: '1' },
    model,
    defaultReply,
  )
}

/** This cart has no free goods. */
const withoutGifts = (goods: Params) => {
  const strip = (lines: Params[]) => lines.map(({ donateNum, ...line }) => line)
  const { goodsPackInfoList, goodsSpecificationInfoList } = goods
  return {
    ...goods,
    goodsPackInfoList: strip(goodsPackInfoList),
    goodsSpecificationInfoList: strip(goodsSpecificationInfoList),
  }
}

function change(params: Params, model: Model) {
  const { customer, cart } = valetCart(params, model)
  const goods = findById(model.goods, params.goodsId)
  const line = lineOf(cart, customer, goods, Number(params.packId))
  line.num = Number(params.goodsNum)
  if (!cart.lines.includes(line)) cart.lines.push(line)
  return [withoutGifts(aloneGoods(goods, params, model))]
}

export const restock: Answers = {
  getSortingAddGoodsInfoList: searchGoods,
  getAddSortBucketTotalInfoAlone: valetOrder.getValetOrderBucketTotalInfoAlone,
  async getAddGoodsRestockBucketInfo(params, model, defaultReply) {
    const cart = (await valetOrder.getValetOrderBucketInfoAlone!(params, model, defaultReply)) as Params
    return { ...cart, list: cart.list.map(withoutGifts) }
  },
  updateSortRestockBucketInfoAlone: change,
  deleteAddSortBucketInfoAlone: valetOrder.deleteValetOrderBucketInfoAlone,
  /** Also adds the goods to the sales order. */
  addSortOrderOtherGoodsInfoList(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    const order = findById(model.orders, pickingOrder.orderId)
    const { goodsInfoList = [] } = params
    if (!goodsInfoList.length) throw new ErrorReply(400, '请选择加货商品')
    for (const { goodsId, packId, orderNum, unitPrice } of goodsInfoList) {
      const unit = { goodsId: Number(goodsId), packId: Number(packId) }
      const id = order.id * 100 + order.lines.length
      const line = { id, ...unit, num: Number(orderNum), price: Number(unitPrice), isGift: false, outNum: 0 }
      order.lines.push(line)
      addLine(pickingOrder, line)
    }
    for (const cart of model.carts) if (cart.sortingSheetNo === pickingOrder.sheetNo) cart.lines = []
  },
}
