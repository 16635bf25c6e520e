/** The goods that a connected company offers for a valet order. */
import { userInfo } from '@/store/user'
import type { ChooserFlow } from '@/trade/chooser'
import { type Packed, stockText } from '@/trade/quantity'
import { askList } from '@/utils/ask'
import { checkLine, type DockGoods, type DockLine, dockCart } from './valetDock'

interface OfferedGoods extends DockGoods, Packed {
  minSpecifi: string
}

/** The list calls the units otherwise than the cart. */
interface Found extends Omit<OfferedGoods, 'newBucketGoodsPackResDTOList'> {
  goodsPackResDTOList: (Omit<DockLine, 'packId'> & { id: number })[]
}

export const dockGoods: ChooserFlow<OfferedGoods, DockLine> = {
  ...dockCart,
  async find({ pageNum, pageSize, keyWord, secondSelect, filter }) {
    const { id: searchUserId, isSuper } = userInfo()
    const { classifyInfo, goodsPromoIdLis = [], goodsBrand, shelveType = 1 } = filter
    const found = await askList<Found>('getNewValetOrderGoodsInfoList', {
      ...dockCart.key(),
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
    return found.map(({ goodsPackResDTOList, ...goods }) => ({
      ...goods,
      newBucketGoodsPackResDTOList: goodsPackResDTOList.map((line) => ({ ...line, packId: line.id })),
    }))
  },
  none: { goodsNum: 0, donateNum: 0 },
  stock(goods) {
    const taken = goods.newBucketGoodsPackResDTOList.reduce(
      (sum, { goodsNum, donateNum, packNum }) => sum + (Number(goodsNum) + Number(donateNum)) * packNum,
      0,
    )
    return stockText((goods.goodsStock ?? 0) - taken, goods)
  },
  note: ({ minSpecifi }) => (minSpecifi ? `规格：${minSpecifi}` : ''),
  price: (goods) => goods.newBucketGoodsPackResDTOList[0].goodsPrice,
  check: (change) => checkLine(change, '超出库存，无法添加'),
}
