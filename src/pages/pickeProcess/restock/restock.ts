/** Adds goods to the order being picked. They are collected in a cart that all its pickers share. */

import { showToast } from 'vant'
import { loadBeforeSubmit } from '@/composables/actions'
import { request, requestList, requestReply } from '@/service/api'
import { relaunch } from '@/shell/stack'
import { write } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo, userParams } from '@/store/user'
import { type CartFlow, invalidateCart, loadCart, requestCart } from '@/trade/cart/cart'
import { checkOffered, checkStock, takeAnswer, unitsOf } from '@/trade/cart/cartAlone'
import type { ChooserFlow } from '@/trade/cart/chooser'
import {
  type AloneGoods,
  type AloneLine,
  fitLine,
  idOf,
  type OfferedGoods,
  orderLinesOf,
  quantityDifference,
  stockLeft,
} from '@/trade/cart/linesAlone'

const key = () => {
  const { userId, warehouseId, sheetNo: sortingSheetNo } = store.pickInfo!
  return { companyId: userInfo().companyId, userId, warehouseId, sortingSheetNo }
}

/** The units of the goods, always at `goodsPrice` and without gifts. */
const restockUnits = (goods: AloneGoods) =>
  unitsOf(goods).map(({ gift, ...row }) => ({ ...row, price: 'goodsPrice' as const }))

/** The cards show only the quantity at the normal price: only that is added to the order. */
export const restockCart: CartFlow<AloneGoods, AloneLine> = {
  kind: 'restock',
  key,
  page: (params) => requestCart('getAddGoodsRestockBucketInfo', params),
  totals: (params) => request('getAddSortBucketTotalInfoAlone', params),
  async remove(params) {
    await request('deleteAddSortBucketInfoAlone', params)
    return '删除成功！'
  },
  canChangePrices: async () => false,

  countName: '订货数量',
  picture: ({ goodsImgUrl }) => goodsImgUrl,
  units: restockUnits,
  rows: (goods) =>
    restockUnits(goods)
      .filter(({ line }) => Number(line.normalNum))
      .map((row) => ({ ...row, unit: goods.isSpecification ? '' : row.unit, count: 'normalNum' })),
  hidesEmpty: true,

  fit: fitLine,
  check: (change) => checkStock(change),
  write(change) {
    const { goods, line } = change
    const { goodsNum, goodsPrice, goodsUnit, isHave } = line
    const { goodsId, isSpecification } = goods
    const growth = quantityDifference(change)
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
  answer: takeAnswer,
}

export const restockGoods: ChooserFlow<OfferedGoods, AloneLine> = {
  ...restockCart,
  find({ keyWord, secondSelect, pageNum, pageSize }) {
    const { id: sortId, sheetNo: sortingSheetNo } = store.pickInfo!
    const search = { keyWord, secondSelect, pageNum, pageSize }
    return requestList('getSortingAddGoodsInfoList', { ...userParams(), sortId, sortingSheetNo, ...search })
  },
  none: { goodsNum: 0, normalNum: 0 },
  commodityUnit: 2,
  units: (goods) =>
    restockUnits(goods).map((row) => ({ ...row, unit: row.line.smallNameList?.join('、') || row.unit })),
  stock: stockLeft,
  price: (goods) => (goods.isSpecification ? goods.goodsPrice : orderLinesOf(goods)[0].goodsPrice),
  hasSheet: (goods) => goods.isSpecification || orderLinesOf(goods).length > 1,
  check: checkOffered,
}

/** Loads the cart, with its goods converted for `addToOrder`. The service may leave out the total. */
export async function loadRestock() {
  const cart = await loadBeforeSubmit(loadCart(restockCart, restockCart.page))
  const goodsInfoList = cart.list.flatMap((goods) =>
    unitsOf(goods)
      .filter(({ line }) => Number(line.normalNum) > 0)
      .map(({ line: { goodsUnit, unitFactor, goodsPrice: unitPrice, normalNum: orderNum }, id: packId }) => {
        const { goodsId, isSpecification } = goods
        return { goodsId, packId, goodsUnit, unitFactor, unitPrice, orderNum, isSpecification }
      }),
  )
  return { goodsInfoList, isFree: cart.totalAmount != null && !Number(cart.totalAmount) }
}

/** Adds the goods to the order and returns to the picking screen. */
export async function addToOrder(goodsInfoList: object[], extraParams = {}) {
  const { companyId } = userInfo()
  const { sheetNo } = store.pickInfo!
  const { msg } = await requestReply('addSortOrderOtherGoodsInfoList', {
    companyId,
    sheetNo,
    ...extraParams,
    goodsInfoList,
  })
  invalidateCart(restockCart)
  showToast(msg)
  write('refreshList', true)
  relaunch('/pages/pickeProcess/taskSorteList')
}
