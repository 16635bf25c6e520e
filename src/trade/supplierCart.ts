/** The carts of a standalone company for its suppliers: what it buys, sends back or takes into stock. */
import { computed, type Ref } from 'vue'
import { getCompanyConfiguration, store } from '@/store/store'
import type { EditedPurchase, SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { ask } from '@/utils/ask'
import { costOf } from '@/utils/money'
import type { ApiName } from '@/utils/serverice'
import { modeOf } from '@/utils/typed'
import { phrase } from '@/utils/util'
import { mergeGoods, type OpenOrder } from './additions'
import { amountOf, type CartFlow, type CartRow, checkDown } from './cart'
import type { ChooserFlow } from './chooser'
import { exact, moveByOne } from './quantity'
import { remarksOf } from './remarks'
import { inCart, linesOf, unitOf } from './units'

/** Whether a unit costs more than the last time. */
export const isDear = ({ goodsPrice, configOriginalInPrice }: SupplierLine) =>
  Number(goodsPrice) > Number(configOriginalInPrice ?? Number.POSITIVE_INFINITY)

const unitsOf = (goods: SupplierGoods) =>
  linesOf(goods).map(
    (line): CartRow<SupplierLine> => ({
      line,
      id: line.packId,
      unit: unitOf(line),
      count: 'number',
      price: 'goodsPrice',
    }),
  )

/** Of a cart for goods that come in: some companies want to see prices that have risen. */
export const marksPrices: Pick<CartFlow<SupplierGoods, SupplierLine>, 'units' | 'mayPrice'> = {
  units: (goods) =>
    unitsOf(goods).map((row) => ({ ...row, isDear: store.companyConfig.isPurchaseSetLastInPrice && isDear(row.line) })),
  async mayPrice() {
    getCompanyConfiguration().catch(() => {})
    return true
  },
}

interface Key {
  companyId: string
  sysUserId: number
  supplierId?: number
  warehouseId?: number
}

export const supplierCart = (
  apis: Record<'page' | 'totals' | 'write' | 'remove', ApiName>,
  remarkType: 3 | 4,
  key: () => Key & Record<string, unknown>,
): CartFlow<SupplierGoods, SupplierLine> => ({
  kind: apis.write,
  key,
  page: async (params) => (await ask(apis.page, params, { errAlert: false })) ?? { list: [] }, // nothing stands for an empty cart
  totals: (params) => ask(apis.totals, params),
  async remove(params) {
    await ask(apis.remove, params)
    return '刪除成功！'
  },
  remarks: remarksOf('alone', remarkType, () => {
    const { companyId, supplierId: userId, warehouseId } = key()
    return { companyId, userId, warehouseId }
  }),
  mayPrice: async () => true,
  countName: '订货数量',
  picture: ({ goodsImageUrl }) => goodsImageUrl,
  units: unitsOf,
  fit: moveByOne,
  check: checkDown,
  write({ line, isPrice }) {
    const { number, goodsPrice, goodsId, packId, goodsUnit, isSpecification } = line
    if (isPrice && !(Number(number) > 0)) return // the price waits for a quantity
    return [apis.write, { number, goodsPrice, goodsId, packId, goodsUnit: goodsUnit || unitOf(line), isSpecification }]
  },
})

/** What an order under edit comes to. Units count as kinds. */
export function totalsOf({ editList }: Pick<EditedPurchase, 'editList'>) {
  const held = editList.flatMap(linesOf).filter(({ number }) => Number(number) > 0)
  return {
    totalAmount: costOf(held.map(({ number: num, goodsPrice: price }) => ({ num, price }))),
    totalNum: exact(held.reduce((sum, { number }) => sum + Number(number), 0)),
    typeCount: held.length,
    commodityUnit: modeOf(...held.map(({ number }) => number)),
  }
}

/** What the settlement of an order under edit shows as its remark, and keeps with it. */
export const remarkOf = (order: Ref<EditedPurchase>) =>
  computed({
    get: () => order.value.remark ?? '',
    set: (remark) => Object.assign(order.value, { remark }),
  })

/** Goods of which an order under edit wants none any more are out of it. */
export const heldIn = ({ editList }: Pick<EditedPurchase, 'editList'>) =>
  editList.filter((goods) => linesOf(goods).some(({ number }) => Number(number) > 0))

/** The goods of an order under edit, as a cart that lives on the phone. Prices stand, and an emptied quantity is none. */
export const editedCart = (
  flow: CartFlow<SupplierGoods, SupplierLine>,
  order: Ref<Pick<EditedPurchase, 'editList'>>,
): CartFlow<SupplierGoods, SupplierLine> => ({
  ...flow,
  kind: undefined,
  key: () => ({}),
  async page({ pageNum, pageSize }: { pageNum: number; pageSize: number }) {
    return { list: heldIn(order.value).slice((pageNum - 1) * pageSize, pageNum * pageSize), ...totalsOf(order.value) }
  },
  totals: async () => totalsOf(order.value),
  async remove({ goodsId }) {
    order.value.editList = order.value.editList.filter((goods) => goods.goodsId !== goodsId)
    return undefined
  },
  remarks: undefined,
  mayPrice: async () => false,
  units: unitsOf,
  emptied: () => 0,
  write: undefined,
})

/** Goods that a supplier offers. */
export interface OfferedGoods extends SupplierGoods {
  goodsUnit: string
  goodsPrice: number | string
  goodsSize?: string
  isShelve?: boolean
  allGoodsStock?: number
  allGoodsVirStock?: number
}

interface FoundLine extends SupplierLine {
  specificationId?: number
  purchaseNum?: number
  goodsNum?: number
}

interface Found extends OfferedGoods {
  goodsImgUrl?: string
  goodsPackInfoList?: FoundLine[]
  goodsSpecificationInfoList?: FoundLine[]
}

/** Offered goods in the form that they have in a cart. `count` names how many of a unit the cart holds. */
export const offered = (count: 'purchaseNum' | 'goodsNum') => (found: Found) =>
  inCart(found, ({ specificationId, ...line }: FoundLine, packId) => ({
    ...line,
    goodsId: found.goodsId,
    packId,
    number: line[count] ?? line.number ?? 0,
  }))

export const offers = (
  cart: CartFlow<SupplierGoods, SupplierLine>,
): Omit<ChooserFlow<OfferedGoods, SupplierLine>, 'find'> => ({
  ...cart,
  none: { number: 0 },
  units: (goods) =>
    unitsOf(goods).map((row) => ({ ...row, stock: goods.isSpecification ? row.line.goodsStock : undefined })),
  stock: ({ allGoodsStock, allGoodsVirStock, goodsUnit }) =>
    phrase`库存:${allGoodsStock ?? 0}${goodsUnit}(可用：${allGoodsVirStock ?? 0}${goodsUnit})`,
  size: ({ goodsSize }) => goodsSize,
  price: (goods) => (goods.isSpecification ? goods.goodsPrice : linesOf(goods)[0].goodsPrice),
  hasSheet: (goods) => goods.isSpecification || linesOf(goods).length > 1,
  mark: ({ isShelve }) => (isShelve === false ? '下架' : undefined),
})

/** An order under edit, to which goods are added. All their units come into it, those that nobody wants with none. */
export const openOrder = (
  order: Ref<Pick<EditedPurchase, 'editList'>>,
  offer: ChooserFlow<OfferedGoods, SupplierLine>,
): OpenOrder<OfferedGoods, SupplierLine> => ({
  offer: { ...offer, remarks: undefined, commodityUnit: totalsOf(order.value).commodityUnit },
  held: () =>
    order.value.editList
      .flatMap(linesOf)
      .filter(({ number }) => Number(number) > 0)
      .map(({ number: num, goodsPrice: price }) => ({ num, price })),
  add(additions) {
    const { editList } = order.value
    const added = additions.map(({ goods }) => {
      const lines = linesOf(goods).map((line) => ({ ...line, number: Number(line.number), id: undefined }))
      return { ...goods, [goods.isSpecification ? 'goodsSpecInfoList' : 'goodsPackInfoList']: lines }
    })
    mergeGoods<SupplierGoods, SupplierLine>(editList, added, linesOf, 'number')
    for (const goods of editList) goods.subAmount = amountOf(unitsOf(goods))
  },
})
