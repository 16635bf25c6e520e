/** Goods that are added to an order while it is picked. */
import { addLine, locationsOf } from '../model/sorting.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, Refuse } from '../reply.ts'
import { sortOrderOf } from './picking.ts'
import { valetGoods } from './valetGoods.ts'
import { aloneGoods, lineOf, valetCart, valetOrder } from './valetOrder.ts'

/** Only the order says for whom the goods are, and where they lie. */
const offered: Answer = (params, model, usual) => {
  const { sheetNo: sortingSheetNo, customerId: userId, warehouseId } = sortOrderOf(params, model)
  const order = { sortingSheetNo, userId: String(userId), warehouseId: String(warehouseId) }
  const secondSelect = params.secondSelect === '2' ? '3' : params.secondSelect // what is bought often
  return valetGoods.getValetOrderGoodsInfoAlone!({ ...params, ...order, secondSelect, shelveType: '1' }, model, usual)
}

/** The cart knows no gifts. */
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
  const goods = model.goods.find(({ id }) => id === Number(params.goodsId))!
  const line = lineOf(cart, customer, goods, Number(params.packId))
  line.num = Number(params.goodsNum)
  if (!cart.lines.includes(line)) cart.lines.push(line)
  return [withoutGifts(aloneGoods(goods, params, model))]
}

export const restock: Answers = {
  getSortingAddGoodsInfoList: offered,
  getAddSortBucketTotalInfoAlone: valetOrder.getValetOrderBucketTotalInfoAlone,
  async getAddGoodsRestockBucketInfo(params, model, usual) {
    const cart = (await valetOrder.getValetOrderBucketInfoAlone!(params, model, usual)) as Params
    return { ...cart, list: cart.list.map(withoutGifts) }
  },
  updateSortRestockBucketInfoAlone: change,
  deleteAddSortBucketInfoAlone: valetOrder.deleteValetOrderBucketInfoAlone,
  /** They belong to the sales order from then on. */
  addSortOrderOtherGoodsInfoList(params, model) {
    const one = sortOrderOf(params, model)
    const order = model.orders.find(({ id }) => id === one.orderId)!
    const { goodsInfoList = [] } = params
    if (!goodsInfoList.length) throw new Refuse(400, '请选择加货商品')
    for (const { goodsId, packId, orderNum, unitPrice } of goodsInfoList) {
      const line = { goodsId: Number(goodsId), packId: Number(packId), num: Number(orderNum), price: Number(unitPrice) }
      addLine(one, line, locationsOf(model))
      order.lines.push({ ...line, id: order.id * 100 + order.lines.length, isGift: false, outNum: 0 })
    }
    for (const cart of model.carts) if (cart.sortingSheetNo === one.sheetNo) cart.lines = []
  },
}
