/** What a connected company buys. */
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartGoods, checkDown, Stop } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { moveByOne } from '@/trade/quantity'
import { remarksOf } from '@/trade/remarks'
import { ask, askList, askReply } from '@/utils/ask'
import { toCents, toYuan } from '@/utils/money'
import { buying, entryIn, type Purchase, placed } from './purchase'

interface Line {
  goodsId: number
  packId: number
  unitNo: string
  goodsNum: number | string
  goodsPrice: number | string
}

interface Goods extends CartGoods {
  imageUrl?: string
  newPurchaseWarehousingBucketResDTOList: Line[]
}

/** The offered goods call the units otherwise than the cart. */
interface Found extends Omit<Goods, 'newPurchaseWarehousingBucketResDTOList'> {
  goodsPackResDTOList: (Omit<Line, 'goodsId' | 'packId'> & { id: number })[]
}

/** Supplier and warehouse have a number each. That of the supplier is called like the warehouse's elsewhere. */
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
    return ask('getNewPurchaseWarehousingBucketList', { ...params, supplierId }, { errAlert: false })
  },
  totals: (params) => ask('getNewPurchaseWarehousingBucketListSumm', params),
  async remove(params) {
    await ask('deleteNewPurchaseWarehousingBucket', params)
    return '刪除成功！'
  },
  remarks: remarksOf('dock', 3, partner),
  mayPrice: async () => true,
  countName: '订货数量',
  picture: ({ imageUrl }) => imageUrl,
  units: (goods) =>
    goods.newPurchaseWarehousingBucketResDTOList.map((line) => ({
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
    if (isPrice && !(Number(goodsNum) > 0)) return // the price waits for a quantity
    return ['updateNewPurchaseWarehousingBucket', { goodsNum, goodsPrice, goodsId, packId, goodsUnit: unitNo }]
  },
}

/** Offered goods in the form that they have in the cart. */
const inCart = ({ goodsPackResDTOList, ...goods }: Found): Goods => ({
  ...goods,
  newPurchaseWarehousingBucketResDTOList: goodsPackResDTOList.map((line) => ({
    ...line,
    goodsId: goods.goodsId,
    packId: line.id,
  })),
})

/** Where the order is put together, nobody makes a quantity or a price 0 by typing. */
const home: typeof cart = {
  ...cart,
  check(change) {
    if (change.move === 'typed' && !Number(change.line[change.field])) throw new Stop()
    checkDown(change)
  },
  scan: (params) => askReply('scanAddNewPurchaseWarehousingBucket', { ...params, sysUserId: userInfo().id }),
  goodsOf: inCart,
}

const goods: ChooserFlow<Goods, Line> = {
  ...cart,
  async find({ pageNum, pageSize, keyWord, goodsClass }) {
    const { branchNo: supcustNo, ...params } = key()
    const search = { keyWord, goodsTypeId: goodsClass.id, pageNum, pageSize }
    const found = await askList<Found>('getNewPurchaseWarehousingGoodsInfoList', { ...params, supcustNo, ...search })
    return found.map(inCart)
  },
  none: { goodsNum: 0 },
  price: (goods) => goods.newPurchaseWarehousingBucketResDTOList[0].goodsPrice,
}

interface Summary {
  list: { imageUrl?: string }[]
  purchaseAmount: number | string
  goodsVarietyNum: number
  goodsAllNum: number
}

const folder = '/pages/order/purchaseOrder'

export const dock: Purchase = {
  kind: 'dock',
  ...entryIn(folder),
  orders: '/pages/order/orderList/purchaseOrder',
  words: buying,
  cart: home,
  list: cart,
  goods,
  settlesGoods: true,
  names: () => [read('selectSupplier')?.branchName, read('selectBranchSupplier')?.branchName],

  async read() {
    const summary = await ask<Summary>('getSubmitGoodsInfoDetail', key(), { errAlert: false })
    return {
      kinds: summary.goodsVarietyNum ?? 0,
      pieces: summary.goodsAllNum ?? 0,
      pictures: summary.list.map(({ imageUrl }) => imageUrl),
      total: toCents(summary.purchaseAmount),
      /** The service makes the lines of the cart itself. */
      async order({ actual, remark }) {
        const { branchNo: supcustNo, warehouseNo: branchNo, ...user } = key()
        const actualPurchaseAmount = toYuan(actual)
        const supplierId = read('selectSupplier')?.id
        const params = { ...user, branchNo, supcustNo, supplierId, sheetId: 'PI', actualPurchaseAmount, remark }
        const sheetNo = await ask<string>('createNewPurchaseWarehousingOrder', params, { errAlert: false })
        const [selectSupplierInfoName, branchName] = dock.names()
        return placed(folder, { sheetNo, actualPurchaseAmount, selectSupplierInfoName, branchName })
      },
    }
  },
}
