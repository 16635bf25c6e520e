/** Goods that are added to a sales order while it is edited. They stay on the phone until the user confirms them. */
import { reactive } from 'vue'
import { aloneGoods, checkOffered, findGoods, type OfferedGoods } from '@/pages/customer/customerInfo/valet/goodsAlone'
import type { AloneLine } from '@/pages/customer/customerInfo/valet/linesAlone'
import { aloneCart } from '@/pages/customer/customerInfo/valet/valetAlone'
import type { EditedOrder } from '@/store/orderGoods'
import { userInfo } from '@/store/user'
import type { ChooserFlow } from '@/trade/chooser'
import { exact } from '@/trade/quantity'
import { remarksOf } from '@/trade/remarks'

const linesOf = (goods: OfferedGoods) => aloneCart.units(goods).map(({ line }) => line)

/** The goods for the order's customer, at the prices at which they go into it. */
export function orderGoods({ orderInfo }: EditedOrder) {
  const key = () => ({
    companyId: userInfo().companyId,
    userId: orderInfo.userId,
    warehouseId: orderInfo.warehouseId,
  })
  /** By their id. What is chosen stays so while the user looks for other goods. */
  const chosen = reactive(new Map<number, OfferedGoods>())

  function empty(goods: OfferedGoods) {
    for (const line of linesOf(goods)) Object.assign(line, aloneGoods.none)
    return goods
  }

  const flow: ChooserFlow<OfferedGoods, AloneLine> = {
    ...aloneGoods,
    key,
    async find(search) {
      const found = await findGoods(key(), search)
      return found.map((goods) => chosen.get(goods.goodsId) ?? empty(goods))
    },
    read: undefined,
    remarks: remarksOf('alone', 1, key),
    mayPrice: async () => false,
    units: (goods) => aloneCart.units(goods).map((unit) => ({ ...unit, price: 'goodsPrice', gift: undefined })),
    price: ({ goodsPrice }) => goodsPrice,
    fit: aloneCart.fit,
    check: checkOffered,
    write: ({ goods }) => void chosen.set(goods.goodsId, goods),
  }

  return {
    flow,
    /** The goods of which some are chosen, with their lines as an order has them. */
    chosen: () =>
      [...chosen.values()]
        .map((goods) => ({
          ...goods,
          goodsStock: goods.allGoodsStock, // as an order calls it
          orderGoodsInfoResDTOS: linesOf(goods)
            .filter((line) => Number(line.goodsNum))
            .map((line) => ({
              ...line,
              packId: line.specificationId ?? line.packId,
              goodsNum: Number(line.goodsNum),
              isSpecification: goods.isSpecification,
            })),
        }))
        .filter((goods) => goods.orderGoodsInfoResDTOS.length),
    clear() {
      for (const goods of chosen.values()) empty(goods)
      chosen.clear()
    },
  }
}

/** What the order holds already becomes more. Gifts, and lines that were taken out, stay as they are. */
export function addToOrder({ goodsInfo }: EditedOrder, chosen: EditedOrder['goodsInfo']) {
  for (const goods of chosen) {
    const held = goodsInfo.find(({ goodsId }) => goodsId === goods.goodsId)?.orderGoodsInfoResDTOS
    if (!held) goodsInfo.push(goods)
    else {
      for (const line of goods.orderGoodsInfoResDTOS) {
        const same = held.find(
          ({ packId, goodsType, hiddenItem }) => packId === line.packId && goodsType !== 6 && !hiddenItem,
        )
        if (same) same.goodsNum = exact(Number(same.goodsNum) + Number(line.goodsNum))
        else held.push(line)
      }
    }
  }
}
