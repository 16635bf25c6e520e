/** The goods chooser of a valet order in a connected company. */

import { requestList } from '@/service/api'
import { userInfo } from '@/store/user'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { type Packed, stockText, sumOf } from '@/trade/cart/quantity'
import { checkDockLine, type DockGoods, type DockLine, dockValetCart } from './valetDock'

interface OfferedGoods extends DockGoods, Packed {
  minSpecifi: string
}

/** The goods list uses other field names for the units than the cart. */
interface ListedGoods extends Omit<OfferedGoods, 'newBucketGoodsPackResDTOList'> {
  goodsPackResDTOList?: (Omit<DockLine, 'packId'> & { id: number })[]
}

export const dockValetGoods: ChooserFlow<OfferedGoods, DockLine> = {
  ...dockValetCart,
  async find({ pageNum, pageSize, keyWord, secondSelect, filter }) {
    const { id: searchUserId, isSuper } = userInfo()
    const { classifyInfo, goodsPromoIdLis = [], goodsBrand, shelveType = 1 } = filter
    const rows = await requestList<ListedGoods>('getNewValetOrderGoodsInfoList', {
      ...dockValetCart.key(),
      searchUserId,
      isSuper,
      carId: '',
      pageNum,
      pageSize,
      keyWord,
      secondSelect,
      goodsTypeId: classifyInfo?.id ?? '',
      goodsPromoIds: goodsPromoIdLis.map(({ id }) => id).join(),
      goodsBrandCode: goodsBrand?.typeNo ?? '',
      shelveType,
    })
    return rows.map(({ goodsPackResDTOList, ...goods }) => ({
      ...goods,
      newBucketGoodsPackResDTOList: goodsPackResDTOList?.map((line) => ({ ...line, packId: line.id })),
    }))
  },
  none: { goodsNum: 0, donateNum: 0 },
  stock(goods) {
    const lines = goods.newBucketGoodsPackResDTOList ?? []
    const ordered = lines.map(({ goodsNum, donateNum, packNum }) => sumOf(goodsNum, donateNum) * packNum)
    return stockText(sumOf(goods.goodsStock, -sumOf(...ordered)), goods)
  },
  note: ({ minSpecifi }) => (minSpecifi ? `规格：${minSpecifi}` : ''),
  price: (goods) => dockValetCart.units(goods)[0].line.goodsPrice,
  check: (change) => checkDockLine(change, '超出库存，无法添加'),
}
