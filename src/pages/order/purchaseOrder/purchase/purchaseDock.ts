/** Purchases of connected companies. */

import { showToast } from 'vant'
import { loadBeforeSubmit } from '@/composables/actions'
import { CancelledError, request, requestList, requestReply } from '@/service/api'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, requestCart } from '@/trade/cart/cart'
import type { ChooserFlow } from '@/trade/cart/chooser'
import { checkDown, RefusedChange } from '@/trade/cart/lineFlow'
import { moveByOne } from '@/trade/cart/quantity'
import { remarksOf } from '@/trade/cart/remarks'
import { toCents, toYuan } from '@/utils/money'
import { createEntry, type Purchase, type PurchaseBill, placed, purchaseTexts } from './purchase'

interface Line {
  goodsId: number
  packId: number
  unitNo: string
  goodsNum?: number | string
  goodsPrice: number | string
}

interface Goods extends CartGoods {
  imageUrl?: string
  newPurchaseWarehousingBucketResDTOList?: Line[]
}

/** The goods list and the scan use other field names for units than the cart. */
interface FoundGoods extends Omit<Goods, 'newPurchaseWarehousingBucketResDTOList'> {
  goodsPackResDTOList?: (Omit<Line, 'goodsId' | 'packId'> & { id: number })[]
}

/** `branchNo` is the supplier here. In other requests it is the warehouse. */
const key = () => ({
  companyId: userInfo().companyId,
  searchUserId: userInfo().id,
  branchNo: read('selectSupplier')?.branchNo,
  warehouseNo: read('selectBranchSupplier')?.branchNo,
})

const partner = () => ({
  companyId: userInfo().companyId,
  userId: read('selectSupplier')?.id,
  warehouseNo: read('selectBranchSupplier')?.branchNo,
})

const cart: CartFlow<Goods, Line> = {
  kind: 'purchase',
  key,
  page(params) {
    const supplierId = read('selectSupplier')?.id
    return requestCart('getNewPurchaseWarehousingBucketList', { ...params, supplierId })
  },
  totals: (params) => request('getNewPurchaseWarehousingBucketListSumm', params),
  async remove(params) {
    await request('deleteNewPurchaseWarehousingBucket', params)
    return '刪除成功！'
  },
  remarks: remarksOf('dock', 3, partner),
  canChangePrices: async () => true,
  countName: '订货数量',
  picture: ({ imageUrl }) => imageUrl,
  units: ({ newPurchaseWarehousingBucketResDTOList: lines = [] }) =>
    lines.map((line) => ({
      line,
      id: line.packId,
      unit: line.unitNo,
      count: 'goodsNum',
      price: 'goodsPrice',
    })),
  fit: moveByOne,
  check: checkDown,
  write({ line, isPrice }) {
    const { goodsNum, goodsPrice, goodsId, packId, unitNo } = line
    if (isPrice && !(Number(goodsNum) > 0)) return // the price is sent later, with the quantity
    return ['updateNewPurchaseWarehousingBucket', { goodsNum, goodsPrice, goodsId, packId, goodsUnit: unitNo }]
  },
}

/** Converts goods of the goods list or a scan to goods of the cart. */
const toCartGoods = ({ goodsPackResDTOList, ...goods }: FoundGoods): Goods => ({
  ...goods,
  newPurchaseWarehousingBucketResDTOList: goodsPackResDTOList?.map((line) => ({
    ...line,
    goodsId: goods.goodsId,
    packId: line.id,
  })),
})

/** On the entry screen, a typed 0 is rejected for quantities and prices. */
const entryCart: typeof cart = {
  ...cart,
  check(change) {
    if (change.move === 'typed' && !Number(change.line[change.field])) throw new RefusedChange()
    checkDown(change)
  },
  scan: (params) => requestReply('scanAddNewPurchaseWarehousingBucket', { ...params, sysUserId: userInfo().id }),
  goodsOf: toCartGoods,
}

const goods: ChooserFlow<Goods, Line> = {
  ...cart,
  async find({ pageNum, pageSize, keyWord, goodsClass }) {
    const { branchNo: supcustNo, ...params } = key()
    const search = { keyWord, goodsTypeId: goodsClass.id, pageNum, pageSize }
    const rows = await requestList<FoundGoods>('getNewPurchaseWarehousingGoodsInfoList', {
      ...params,
      supcustNo,
      ...search,
    })
    return rows.map(toCartGoods)
  },
  none: { goodsNum: 0 },
  price: (goods) => cart.units(goods)[0].line.goodsPrice,
}

interface Summary {
  list: { imageUrl?: string }[]
  purchaseAmount: number | string
  goodsVarietyNum: number
  goodsAllNum: number
}

const folder = '/pages/order/purchaseOrder'

const parties = () => [read('selectSupplier')?.branchName, read('selectBranchSupplier')?.branchName]

async function loadBill(): Promise<PurchaseBill> {
  const summary: Summary = await requestCart('getSubmitGoodsInfoDetail', key())
  const totals = {
    kinds: summary.goodsVarietyNum ?? 0,
    pieces: summary.goodsAllNum ?? 0,
    total: toCents(summary.purchaseAmount),
  }
  return {
    ...totals,
    pictures: summary.list.map(({ imageUrl }) => imageUrl),
    /** The service takes the lines from the cart, which may have changed on another phone or by a lost request. */
    async submit({ actual, remark }) {
      const { kinds, pieces, total } = await loadBeforeSubmit(loadBill())
      if (JSON.stringify({ kinds, pieces, total }) !== JSON.stringify(totals)) {
        showToast('商品已有变化，请核对后再提交')
        throw new CancelledError() // the screen reloads the bill
      }
      const { branchNo: supcustNo, warehouseNo: branchNo, ...user } = key()
      const actualPurchaseAmount = toYuan(actual)
      const supplierId = read('selectSupplier')?.id
      const params = { ...user, branchNo, supcustNo, supplierId, sheetId: 'PI', actualPurchaseAmount, remark }
      const sheetNo = await request<string>('createNewPurchaseWarehousingOrder', params, { errAlert: false })
      const [selectSupplierInfoName, branchName] = parties()
      return placed(folder, purchaseTexts.done, { sheetNo, actualPurchaseAmount, selectSupplierInfoName, branchName })
    },
  }
}

export const dock: Purchase = {
  kind: 'dock',
  ...createEntry(folder),
  orders: '/pages/order/orderList/purchaseOrder',
  texts: purchaseTexts,
  cart: entryCart,
  cartList: cart,
  goods,
  settlesFromChooser: true,
  useSettlement: () => ({ loadBill, parties: parties() }),
}
