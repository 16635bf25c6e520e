import {
  aloneReturnGoods,
  findReturnable,
  type ReturnableGoods,
  type ReturnLine,
} from '@/pages/order/saleReturnGoods/returns/returnAlone'
import type { EditedRefund } from '@/store/orderGoods'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { mergeGoods, type OpenOrder } from '@/trade/cart/additions'

type Goods = EditedRefund['goodsInfo'][number]
type Line = Goods['zqRefundGoodsList'][number]

const readOrder = (): EditedRefund => read('refundGoodsOrderDetailInfo') ?? { orderInfo: {}, goodsInfo: [] }
const linesOf = (goods: Goods) => goods.zqRefundGoodsList

/** The return that is being edited, with goods for its customer and warehouse to choose from. */
export function editedRefund(): OpenOrder<ReturnableGoods, ReturnLine> {
  const { userId, warehouseId } = readOrder().orderInfo
  const key = () => ({ companyId: userInfo().companyId, userId, warehouseId })
  return {
    chooserFlow: { ...aloneReturnGoods, key, find: (search) => findReturnable(key(), search), remarks: undefined },
    getLines: () =>
      readOrder()
        .goodsInfo.flatMap(linesOf)
        .map(({ goodsNum: num, goodsPrice: price }) => ({ num, price })),
    add(additions) {
      const order = readOrder()
      const added = additions.map(({ goods, lines }) => ({
        ...goods,
        goodsImgUrl: goods.goodsImageUrl,
        zqRefundGoodsList: lines.map(({ refundNum, ...line }) => ({ ...line, goodsNum: refundNum, id: undefined })), // new line
      }))
      mergeGoods<Goods, Line>(order.goodsInfo, added, linesOf, 'goodsNum', ({ goodsType }) => goodsType !== 6) // no gifts
      for (const line of order.goodsInfo.flatMap(linesOf)) {
        if (Number(line.goodsNum)) line.hiddenItem = false // restores a removed line
      }
      write('refundGoodsOrderDetailInfo', order)
    },
  }
}
