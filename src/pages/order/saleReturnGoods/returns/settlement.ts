/** The settlement of a return. */

import { requestReply } from '@/service/api'
import type { ServiceReply } from '@/service/http'
import { onShow } from '@/shell/screen'
import { redirect } from '@/shell/stack'
import type { SearchInfo } from '@/store/searchInfo'
import { read, remove } from '@/store/storage'
import { userInfo } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart/cart'
import { summaryOf } from '@/trade/cart/summary'
import { linesOf } from '@/trade/cart/units'
import type { Bill } from '@/trade/entry/settlement'
import { findDefaultAccount } from '@/trade/payment/payments'
import { delay } from '@/utils/timing'
import { aloneReturnCart, type ReturnGoods } from './returnAlone'
import { type DockReturnGoods, dockReturnCart } from './returnDock'

interface ReturnInput {
  remark: string
  /** Saves the order as a draft, to be reviewed later. */
  isDraft: boolean
}

export interface ReturnSettlement {
  loadBill(): Promise<Bill<ReturnInput>>
  canSaveDraft?: true
}

/** Loads the cart. `create` submits the return of its goods. */
async function loadReturnBill<Goods extends CartGoods>(
  successScreen:
    | '/pages/order/saleReturnGoods/successReturnOrder'
    | '/pages/order/saleReturnGoods_alone/successReturnOrder',
  { page, key, picture }: Pick<CartFlow<Goods, never>, 'page' | 'key' | 'picture'>,
  create: (goods: Goods[], input: ReturnInput) => Promise<ServiceReply>,
): Promise<Bill<ReturnInput>> {
  const cart = await page(key())
  return {
    ...summaryOf(cart, picture),
    async submit(input) {
      const { data } = await create(cart.list, input)
      return {
        message: '创建成功!',
        openNext: () => redirect(successScreen, { refundInfo: JSON.stringify(data ?? {}) }),
      }
    },
  }
}

const headOf = (remark: string) => {
  const { companyId, roleId } = userInfo()
  return { companyId, userId: read('selectCustomerReturn')?.id, roleId, remark, warehouseId: read('selectBranch')?.id }
}

const quiet = { errAlert: false }

function createDockReturn(goods: DockReturnGoods[], { remark }: ReturnInput) {
  const refundGoodsList = goods.flatMap(({ goodsRemark, bucketInfoList = [] }) =>
    bucketInfoList
      .filter((line) => Number(line.goodsNum) > 0)
      .map(({ goodsId, packId, goodsNum: refundNum, goodsPrice: refundPrice, isRefund, unitNo, unitFactor }) => ({
        goodsId,
        packId,
        refundNum,
        refundPrice,
        isRefund,
        goodsRemark,
        unitNo,
        unitFactor,
      })),
  )
  return requestReply('addRefundOrderDock', { ...headOf(remark), reviewId: userInfo().id, refundGoodsList }, quiet)
}

export const useDockReturnSettlement = (): ReturnSettlement => ({
  loadBill: () => loadReturnBill('/pages/order/saleReturnGoods/successReturnOrder', dockReturnCart, createDockReturn),
})

/** The refund is paid from the company's default account, unless another one was chosen. */
export function useAloneReturnSettlement(): ReturnSettlement {
  let account: Promise<SearchInfo['paymentAccountInfo']> = findDefaultAccount().catch(() => undefined) // optional
  onShow(() => {
    const { paymentAccountInfo } = read('searchInfo') ?? {}
    if (!paymentAccountInfo) return
    account = Promise.resolve(paymentAccountInfo)
    remove('searchInfo')
  })

  async function create(goods: ReturnGoods[], { remark, isDraft }: ReturnInput) {
    const refundGoodsList = goods.flatMap((item) =>
      linesOf(item)
        .filter((line) => Number(line.refundNum) > 0)
        .map(({ goodsId, packId, refundNum, goodsPrice: refundPrice, goodsUnit, unitFactor, isSpecification }) => ({
          goodsId,
          packId,
          refundNum,
          refundPrice,
          isRefund: item.isRefund,
          remark: item.goodsRemark,
          unitNo: goodsUnit,
          unitFactor,
          isSpecification,
        })),
    )
    const paymentAccountId = (await Promise.race([account, delay(5000)]))?.id
    const order = { ...headOf(remark), sysUserId: userInfo().id, type: isDraft ? 1 : 2, paymentAccountId }
    return requestReply('addRefundOrderAlone', { ...order, refundGoodsList }, quiet)
  }

  return {
    loadBill: () => loadReturnBill('/pages/order/saleReturnGoods_alone/successReturnOrder', aloneReturnCart, create),
    canSaveDraft: true,
  }
}
