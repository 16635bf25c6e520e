/** More goods for the order that is being picked. They are put together in a cart that all its pickers share. */
import { showToast } from 'vant'
import { relaunch } from '@/shell/stack'
import { write } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { type CartFlow, readCart, sellCart } from '@/trade/cart'
import { checkOffered, checkStock, unitsOf } from '@/trade/cartAlone'
import type { ChooserFlow } from '@/trade/chooser'
import {
  type AloneGoods,
  type AloneLine,
  fitLine,
  growthOf,
  idOf,
  linesOf,
  type OfferedGoods,
  stockLeft,
} from '@/trade/linesAlone'
import { ask, askList, askReply, rowsOf } from '@/utils/ask'

const key = () => {
  const { userId, warehouseId, sheetNo: sortingSheetNo } = store.pickInfo!
  return { companyId: userInfo().companyId, userId, warehouseId, sortingSheetNo }
}

/** At the price that the cart has; nothing of it is given. */
const restocked = (goods: AloneGoods) =>
  unitsOf(goods).map(({ gift, ...row }) => ({ ...row, price: 'goodsPrice' as const }))

/** What is added to the order is the normal part of a line, as far as its rows tell. */
export const restockCart: CartFlow<AloneGoods, AloneLine> = {
  kind: 'restock',
  key,
  page: (params) => ask('getAddGoodsRestockBucketInfo', params, { errAlert: false }),
  totals: (params) => ask('getAddSortBucketTotalInfoAlone', params),
  async remove(params) {
    await ask('deleteAddSortBucketInfoAlone', params)
    return '删除成功！'
  },
  mayPrice: async () => false,

  countName: '订货数量',
  picture: ({ goodsImgUrl }) => goodsImgUrl,
  units: restocked,
  rows: (goods) =>
    restocked(goods)
      .filter(({ line }) => line.normalNum)
      .map((row) => ({ ...row, unit: goods.isSpecification ? '' : row.unit, count: 'normalNum' })),

  fit: fitLine,
  check: (change) => checkStock(change),
  write(change) {
    const { goods, line } = change
    const { goodsNum, goodsPrice, goodsUnit, isHave } = line
    const { goodsId, isSpecification } = goods
    const growth = growthOf(change)
    const { id: sysUserId } = userInfo()
    return [
      'updateSortRestockBucketInfoAlone',
      {
        goodsId,
        packId: idOf(goods, line),
        isSpecification,
        goodsNum,
        goodsPrice,
        goodsUnit,
        isHave,
        sysId: sysUserId,
        sysUserId,
        changeNumType: growth > 0 ? 1 : 2,
        changeNum: Math.abs(growth) || '',
        aidPicked: !store.pickInfo!.isPicker,
      },
    ]
  },
  answer: ({ goods }, changed: AloneGoods[]) => void Object.assign(goods, changed?.[0]),
}

export const restockGoods: ChooserFlow<OfferedGoods, AloneLine> = {
  ...restockCart,
  find({ keyWord, secondSelect, pageNum, pageSize }) {
    const { id: sortId, sheetNo: sortingSheetNo } = store.pickInfo!
    const { companyId, id: sysUserId } = userInfo()
    const search = { keyWord, secondSelect, pageNum, pageSize }
    return askList('getSortingAddGoodsInfoList', { companyId, sysUserId, sortId, sortingSheetNo, ...search })
  },
  none: { goodsNum: 0, normalNum: 0 },
  commodityUnit: 2,
  units: (goods) => restocked(goods).map((row) => ({ ...row, unit: row.line.smallNameList?.join('、') || row.unit })),
  stock: stockLeft,
  price: (goods) => (goods.isSpecification ? goods.goodsPrice : linesOf(goods)[0].goodsPrice),
  hasSheet: (goods) => goods.isSpecification || linesOf(goods).length > 1,
  check: checkOffered,
}

/** What is in the cart, as the order takes it. */
export async function readRestock() {
  const cart = await readCart(restockCart, restockCart.page)
  const goodsInfoList = rowsOf(cart).flatMap((goods) =>
    unitsOf(goods)
      .filter(({ line }) => Number(line.normalNum) > 0)
      .map(({ line: { goodsUnit, unitFactor, goodsPrice: unitPrice, normalNum: orderNum }, id: packId }) => {
        const { goodsId, isSpecification } = goods
        return { goodsId, packId, goodsUnit, unitFactor, unitPrice, orderNum, isSpecification }
      }),
  )
  return { goodsInfoList, totalAmount: Number(cart.totalAmount) }
}

/** Adds it to the order, and leads back there. */
export async function addToOrder(goodsInfoList: object[], who = {}) {
  const { companyId } = userInfo()
  const { sheetNo } = store.pickInfo!
  const { msg } = await askReply('addSortOrderOtherGoodsInfoList', { companyId, sheetNo, ...who, goodsInfoList })
  sellCart(restockCart)
  showToast(msg)
  write('refreshList', true)
  relaunch('/pages/pickeProcess/taskSorteList')
}
