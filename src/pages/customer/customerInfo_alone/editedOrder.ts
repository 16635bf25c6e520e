import { aloneValetGoods, findValetGoods } from '@/pages/customer/customerInfo/valet/goodsAlone'
import { aloneValetCart } from '@/pages/customer/customerInfo/valet/valetAlone'
import type { EditedOrder } from '@/store/orderGoods'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { mergeGoods, type OpenOrder } from '@/trade/cart/additions'
import { checkOffered } from '@/trade/cart/cartAlone'
import type { AloneLine, OfferedGoods } from '@/trade/cart/linesAlone'
import { remarksOf } from '@/trade/cart/remarks'

type Goods = EditedOrder['goodsInfo'][number]
type Line = Goods['orderGoodsInfoResDTOS'][number]

const readOrder = (): EditedOrder => read('orderGoodsOrderDetailInfo') ?? { orderInfo: {}, goodsInfo: [] }

/** The sales order that is being edited. Added goods are offered for its customer and warehouse. */
export function editedOrder(): OpenOrder<OfferedGoods, AloneLine> {
  const { userId, warehouseId } = readOrder().orderInfo
  const key = () => ({ companyId: userInfo().companyId, userId, warehouseId })
  return {
    chooserFlow: {
      ...aloneValetGoods,
      key,
      find: (search) => findValetGoods(key(), search),
      remarks: remarksOf('alone', 1, key),
      units: (goods) => aloneValetCart.units(goods).map((unit) => ({ ...unit, price: 'goodsPrice', gift: undefined })),
      price: ({ goodsPrice }) => goodsPrice,
      fit: aloneValetCart.fit,
      check: checkOffered,
    },
    getLines: () =>
      readOrder()
        .goodsInfo.flatMap((goods) => goods.orderGoodsInfoResDTOS)
        .map(({ goodsNum: num, goodsPrice: price }) => ({ num, price })),
    add(additions) {
      const order = readOrder()
      const added = additions.map(({ goods, lines }) => ({
        ...goods,
        goodsStock: goods.allGoodsStock, // orders use this field name
        orderGoodsInfoResDTOS: lines,
      }))
      // Quantities are not added to gifts and removed lines.
      const canGrow = ({ goodsType, hiddenItem }: Line) => goodsType !== 6 && !hiddenItem
      mergeGoods<Goods, Line>(order.goodsInfo, added, (goods) => goods.orderGoodsInfoResDTOS, 'goodsNum', canGrow)
      write('orderGoodsOrderDetailInfo', order)
    },
  }
}
