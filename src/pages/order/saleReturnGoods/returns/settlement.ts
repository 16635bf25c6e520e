/** Creates a refund order from the return cart. */

import { requestReply } from '@/service/api'
import type { ServiceReply } from '@/service/http'
import { onShow } from '@/shell/screen'
import type { SearchInfo } from '@/store/searchInfo'
import { read, remove } from '@/store/storage'
import { userInfo } from '@/store/user'
import type { CartGoods } from '@/trade/cart'
import { findDefaultAccount } from '@/trade/payments'
import { linesOf } from '@/trade/units'
import { undefinedAfterTimeout } from '@/utils/util'
import type { ReturnGoods } from './returnAlone'
import type { DockReturnGoods } from './returnDock'

interface Settlement {
  create(goods: CartGoods[], remark: string, isDraft?: boolean): Promise<ServiceReply>
  /** The order can be saved as a draft, to be reviewed later. */
  canSaveDraft?: true
}

const headOf = (remark: string) => {
  const { companyId, roleId } = userInfo()
  return { companyId, userId: read('selectCustomerReturn')?.id, roleId, remark, warehouseId: read('selectBranch')?.id }
}

const quiet = { errAlert: false }

export const dockReturnSettlement = (): Settlement => ({
  create(goods: DockReturnGoods[], remark) {
    const refundGoodsList = goods.flatMap(({ goodsRemark, bucketInfoList }) =>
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
  },
})

/** The refund is paid from the company's default account, unless another one was chosen. */
export function aloneReturnSettlement(): Settlement {
  let account: Promise<SearchInfo['paymentAccountInfo']> = findDefaultAccount().catch(() => undefined) // optional
  onShow(() => {
    const { paymentAccountInfo } = read('searchInfo') ?? {}
    if (!paymentAccountInfo) return
    account = Promise.resolve(paymentAccountInfo)
    remove('searchInfo')
  })

  return {
    async create(goods: ReturnGoods[], remark, isDraft) {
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
      const paymentAccountId = (await undefinedAfterTimeout(account))?.id
      const order = { ...headOf(remark), sysUserId: userInfo().id, type: isDraft ? 1 : 2, paymentAccountId }
      return requestReply('addRefundOrderAlone', { ...order, refundGoodsList }, quiet)
    },
    canSaveDraft: true,
  }
}
