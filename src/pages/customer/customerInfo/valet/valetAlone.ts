/** The cart of a valet order in a standalone company. */
import { showToast } from 'vant'
import { AlreadyShownError, request } from '@/service/api'
import { loadAloneRights } from '@/service/rights'
import { askToConfirm } from '@/shell/dialogs'
import { typingEnded } from '@/shell/keyboard'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { type CartFlow, type CartRow, requestCart } from '@/trade/cart/cart'
import { checkStock, takeAnswer, unitsOf } from '@/trade/cart/cartAlone'
import { RefusedChange } from '@/trade/cart/lineFlow'
import {
  type AloneChange,
  type AloneGoods,
  type AloneLine,
  exceedsLimit,
  fitLine,
  idOf,
  isOfActivity,
  isOfWhole,
  isSpecial,
  ordersSpecial,
  toChangeParams,
} from '@/trade/cart/linesAlone'
import { remarksOf } from '@/trade/cart/remarks'

const key = () => ({
  companyId: userInfo().companyId,
  userId: read('selectCustomer')?.id,
  warehouseId: read('selectBranchOrder')?.id,
})

/** Asks for confirmation if the quantity exceeds what the customer may buy at the special price. */
async function checkLimit(change: AloneChange) {
  const { key, goods, line } = change
  const { goodsId, activityId, activityLimit, userLimit, userLimitWay } = line
  const left = await request<number>('getActivityGoodsLeftLimitAlone', {
    ...key,
    sysUserId: userInfo().id,
    goodsId,
    activityId,
    packId: idOf(goods, line),
    activityLimit,
    userLimit,
    userLimitWay,
    isSpecification: goods.isSpecification,
  })
  if (!exceedsLimit(change, left)) return
  await typingEnded() // the user may have gone on with another quantity
  if (await askToConfirm({ content: '超出商品限购,是否以普通商品加入购物车?' })) return
  showToast('修改已取消，已恢复原值')
  throw new AlreadyShownError()
}

/** Validates a change. Each screen has its own stock `check`. `isLimited`: the special price may have a limit. */
export async function checkAloneLine(
  change: AloneChange,
  check: (change: AloneChange) => void = checkStock,
  isLimited = change.line.isLimit,
) {
  const { line, field, isPrice } = change
  if (isPrice) {
    // The special price of an activity that has ended can't be changed.
    if (Number(line[field]) && (field === 'goodsPrice' || isSpecial(line))) return
    throw new RefusedChange()
  }
  if (field === 'activityNum' && !line.isActivity) throw new RefusedChange()
  check(change)
  if (isLimited && ordersSpecial(change)) await checkLimit(change)
}

export const writeChange = (
  change: AloneChange,
  isActivity: boolean,
  isWhole: boolean,
): [api: 'updateValetOrderBucketInfoAlone', params: Record<string, unknown>] => [
  'updateValetOrderBucketInfoAlone',
  { sysUserId: userInfo().id, ...toChangeParams(change, isActivity, isWhole) },
]

export const aloneValetCart: CartFlow<AloneGoods, AloneLine> = {
  kind: 'order',
  key,
  page: (params) => requestCart('getValetOrderBucketInfoAlone', { ...params, sysUserId: userInfo().id }),
  totals: (params) => request('getValetOrderBucketTotalInfoAlone', params),
  async remove(params) {
    await request('deleteValetOrderBucketInfoAlone', params)
    return '删除成功！'
  },
  remarks: remarksOf('alone', 1, key),
  async canChangePrices() {
    return (await loadAloneRights(2)).freePriceAdjustment
  },

  countName: '订货数量',
  picture: ({ goodsImgUrl }) => goodsImgUrl,
  units: unitsOf,
  rows(goods) {
    const rowsOf = (
      count: keyof AloneLine,
      price?: keyof AloneLine,
      tag?: (line: AloneLine) => CartRow<AloneLine>['tag'],
    ) =>
      unitsOf(goods)
        .filter(({ line }) => Number(line[count]))
        .map((row) => ({ ...row, unit: goods.isSpecification ? '' : row.unit, count, price, tag: tag?.(row.line) }))
    return [
      ...rowsOf('normalNum', 'goodsPrice'),
      ...rowsOf('activityNum', 'activityPrice', ({ isValid }) =>
        isValid ? { text: '特', look: 'sale' } : { text: '失效' },
      ),
      ...rowsOf('donateNum'),
    ]
  },
  hidesEmpty: true,

  fit: fitLine,
  check: (change) => checkAloneLine(change),
  write: (change) => writeChange(change, isOfActivity(change), isOfWhole(change)),
  answer: takeAnswer,
}

/** The screen with the whole cart sends an empty text instead of a change of 0. */
export const aloneValetCartList: typeof aloneValetCart = {
  ...aloneValetCart,
  write(change) {
    const [api, params] = aloneValetCart.write!(change)!
    return [api, { ...params, changeNum: params.changeNum || '' }]
  },
}
