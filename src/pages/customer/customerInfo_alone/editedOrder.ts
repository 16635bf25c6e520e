import { aloneGoods, findGoods } from '@/pages/customer/customerInfo/valet/goodsAlone'
import { aloneCart } from '@/pages/customer/customerInfo/valet/valetAlone'
import type { EditedOrder } from '@/store/orderGoods'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { mergeGoods, type OpenOrder } from '@/trade/additions'
import { checkOffered } from '@/trade/cartAlone'
import type { AloneLine, OfferedGoods } from '@/trade/linesAlone'
import { remarksOf } from '@/trade/remarks'

type Goods = EditedOrder['goodsInfo'][number]
type Line = Goods['orderGoodsInfoResDTOS'][number]

const readOrder = (): EditedOrder => read('orderGoodsOrderDetailInfo') ?? { orderInfo: {}, goodsInfo: [] }

/** The sales order that is being edited. What is added is for its customer and from its warehouse. */
export function editedOrder(): OpenOrder<OfferedGoods, AloneLine> {
  const { userId, warehouseId } = readOrder().orderInfo
  const key = () => ({ companyId: userInfo().companyId, userId, warehouseId })
  return {
    offer: {
      ...aloneGoods,
      key,
      find: (search) => findGoods(key(), search),
      remarks: remarksOf('alone', 1, key),
      units: (goods) => aloneCart.units(goods).map((unit) => ({ ...unit, price: 'goodsPrice', gift: undefined })),
      price: ({ goodsPrice }) => goodsPrice,
      fit: aloneCart.fit,
      check: checkOffered,
    },
    held: () =>
      readOrder()
        .goodsInfo.flatMap((goods) => goods.orderGoodsInfoResDTOS)
        .map(({ goodsNum: num, goodsPrice: price }) => ({ num, price })),
    add(additions) {
      const order = readOrder()
      const added = additions.map(({ goods, lines }) => ({
        ...goods,
        goodsStock: goods.allGoodsStock, // as an order calls it
        orderGoodsInfoResDTOS: lines,
      }))
      // Gifts, and lines that were taken out, stay as they are.
      const grows = ({ goodsType, hiddenItem }: Line) => goodsType !== 6 && !hiddenItem
      mergeGoods<Goods, Line>(order.goodsInfo, added, (goods) => goods.orderGoodsInfoResDTOS, 'goodsNum', grows)
      write('orderGoodsOrderDetailInfo', order)
    },
  }
}
