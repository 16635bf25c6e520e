/** Carts of standalone companies for purchases, returns to suppliers and stock-in orders. */
import { computed, type Ref } from 'vue'
import { request } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import type { ApiName } from '@/service/endpoints'
import { store } from '@/store/store'
import type { EditedPurchase, SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { costOf } from '@/utils/money'
import { decimalsMode } from '@/utils/numberInput'
import { phrase } from '@/utils/text'
import { mergeGoods, type OpenOrder } from './additions'
import { amountOf, type CartFlow, type CartRow, requestCart } from './cart'
import type { ChooserFlow } from './chooser'
import { checkDown } from './lineFlow'
import { moveByOne, sumOf } from './quantity'
import { remarksOf } from './remarks'
import { summaryOf } from './summary'
import { linesOf, toCartGoods, unitOf } from './units'

/** Whether the price is higher than that of the last purchase. */
export const isPriceIncreased = ({ goodsPrice, configOriginalInPrice }: SupplierLine) =>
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

/** For carts of incoming goods: highlights increased prices if the company has configured this. */
export const marksPrices: Pick<CartFlow<SupplierGoods, SupplierLine>, 'units' | 'canChangePrices'> = {
  units: (goods) =>
    unitsOf(goods).map((row) => ({
      ...row,
      isPriceIncreased: store.companyConfig.isPurchaseSetLastInPrice && isPriceIncreased(row.line),
    })),
  async canChangePrices() {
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
  page: (params) => requestCart(apis.page, params),
  totals: (params) => request(apis.totals, params),
  async remove(params) {
    await request(apis.remove, params)
    return '刪除成功！'
  },
  remarks: remarksOf('alone', remarkType, () => {
    const { companyId, supplierId: userId, warehouseId } = key()
    return { companyId, userId, warehouseId }
  }),
  canChangePrices: async () => true,
  countName: '订货数量',
  picture: ({ goodsImageUrl }) => goodsImageUrl,
  units: unitsOf,
  fit: moveByOne,
  check: checkDown,
  write({ line, isPrice }) {
    const { number, goodsPrice, goodsId, packId, goodsUnit, isSpecification } = line
    if (isPrice && !(Number(number) > 0)) return // sent later, together with the quantity
    return [apis.write, { number, goodsPrice, goodsId, packId, goodsUnit: goodsUnit || unitOf(line), isSpecification }]
  },
})

/** Totals of an order that is being edited. `typeCount` counts the units, not the goods. */
function totalsOf({ editList }: Pick<EditedPurchase, 'editList'>) {
  const lines = editList.flatMap(linesOf).filter(({ number }) => Number(number) > 0)
  return {
    totalAmount: costOf(lines.map(({ number: num, goodsPrice: price }) => ({ num, price }))),
    totalNum: sumOf(...lines.map(({ number }) => number)),
    typeCount: lines.length,
  }
}

/** The decimals of an edited order. They are counted once and stored with it, because the user changes quantities. */
function decimalsOf({ value: order }: Ref<Pick<EditedPurchase, 'editList' | 'commodityUnit'>>) {
  order.commodityUnit ??= decimalsMode(...order.editList.flatMap(linesOf).map(({ number }) => number))
  return order.commodityUnit
}

/** The remark of an order that is being edited, for a `v-model`. */
export const remarkOf = (order: Ref<EditedPurchase>) =>
  computed({
    get: () => order.value.remark ?? '',
    set: (remark) => Object.assign(order.value, { remark }),
  })

/** The goods of an order that is being edited, without those whose quantities are all 0. */
const withoutEmptyGoods = ({ editList }: Pick<EditedPurchase, 'editList'>) =>
  editList.filter((goods) => linesOf(goods).some(({ number }) => Number(number) > 0))

/** Summary of an order that is being edited, for its settlement. */
export const summaryOfEdited = (order: Pick<EditedPurchase, 'editList'>) =>
  summaryOf({ list: withoutEmptyGoods(order), ...totalsOf(order) }, ({ goodsImageUrl }) => goodsImageUrl)

/** An order that is being edited, as a cart on the phone. Prices can't be changed; an emptied quantity counts as 0. */
export const editedCart = (
  flow: CartFlow<SupplierGoods, SupplierLine>,
  order: Ref<Pick<EditedPurchase, 'editList'>>,
): CartFlow<SupplierGoods, SupplierLine> => ({
  ...flow,
  kind: undefined,
  commodityUnit: decimalsOf(order),
  key: () => ({}),
  async page({ pageNum, pageSize }: { pageNum: number; pageSize: number }) {
    const list = withoutEmptyGoods(order.value).slice((pageNum - 1) * pageSize, pageNum * pageSize)
    return {
      list: list.map((goods) => ({ ...goods, subAmount: amountOf(unitsOf(goods)) })),
      ...totalsOf(order.value),
    }
  },
  totals: async () => totalsOf(order.value),
  async remove({ goodsId }) {
    order.value.editList = order.value.editList.filter((goods) => goods.goodsId !== goodsId)
    return undefined
  },
  remarks: undefined,
  canChangePrices: async () => false,
  units: unitsOf,
  emptied: () => 0,
  write: undefined,
})

/** Goods in the goods chooser. */
export interface OfferedSupplierGoods extends SupplierGoods {
  goodsUnit: string
  goodsPrice: number | string
  goodsSize?: string
  isShelve?: boolean
  allGoodsStock?: number
  allGoodsVirStock?: number
}

interface ServiceLine extends SupplierLine {
  specificationId?: number
  purchaseNum?: number
  goodsNum?: number
}

interface ServiceGoods extends OfferedSupplierGoods {
  goodsImgUrl?: string
  goodsPackInfoList?: ServiceLine[]
  goodsSpecificationInfoList?: ServiceLine[]
}

/** Converts goods from the service to cart goods. `count` is the field with the quantity in the cart. */
export const toSupplierGoods = (count: 'purchaseNum' | 'goodsNum') => (goods: ServiceGoods) =>
  toCartGoods(goods, ({ specificationId, ...line }: ServiceLine, packId) => ({
    ...line,
    goodsId: goods.goodsId,
    packId,
    number: line[count] ?? line.number ?? 0,
  }))

/** The goods chooser for a cart. */
export const toChooserFlow = (
  cart: CartFlow<SupplierGoods, SupplierLine>,
): Omit<ChooserFlow<OfferedSupplierGoods, SupplierLine>, 'find'> => ({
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

/** For adding goods to an order that is being edited. All units of the goods are added, even those with quantity 0. */
export const openOrder = (
  order: Ref<Pick<EditedPurchase, 'editList'>>,
  offer: ChooserFlow<OfferedSupplierGoods, SupplierLine>,
): OpenOrder<OfferedSupplierGoods, SupplierLine> => ({
  chooserFlow: { ...offer, remarks: undefined, commodityUnit: decimalsOf(order) },
  getLines: () =>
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
  },
})
