/** The refund order that the whole return cart becomes. */
import { onShow } from '@/shell/screen'
import type { SearchInfo } from '@/store/searchInfo'
import { read, remove } from '@/store/storage'
import { userInfo } from '@/store/user'
import type { CartGoods } from '@/trade/cart'
import { usualAccount } from '@/trade/payments'
import { linesOf } from '@/trade/units'
import { askReply } from '@/utils/ask'
import type { ServiceReply } from '@/utils/request'
import { soon } from '@/utils/util'
import type { AloneGoods } from './returnAlone'
import type { DockGoods } from './returnDock'

interface Settlement {
  create(goods: CartGoods[], remark: string, isHeld?: boolean): Promise<ServiceReply>
  /** It can be put on hold, to be reviewed later. */
  mayHold?: true
}

const headOf = (remark: string) => {
  const { companyId, roleId } = userInfo()
  return { companyId, userId: read('selectCustomerReturn')?.id, roleId, remark, warehouseId: read('selectBranch')?.id }
}

const quiet = { errAlert: false }

export const dockSettlement = (): Settlement => ({
  create(goods: DockGoods[], remark) {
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
    return askReply('addRefundOrderDock', { ...headOf(remark), reviewId: userInfo().id, refundGoodsList }, quiet)
  },
})

/** The money goes back from the company's usual account, unless another has been chosen. */
export function aloneSettlement(): Settlement {
  let account: Promise<SearchInfo['paymentAccountInfo']> = usualAccount().catch(() => undefined) // the order goes without one
  onShow(() => {
    const { paymentAccountInfo } = read('searchInfo') ?? {}
    if (!paymentAccountInfo) return
    account = Promise.resolve(paymentAccountInfo)
    remove('searchInfo')
  })

  return {
    async create(goods: AloneGoods[], remark, isHeld) {
      const refundGoodsList = goods.flatMap((one) =>
        linesOf(one)
          .filter((line) => Number(line.refundNum) > 0)
          .map(({ goodsId, packId, refundNum, goodsPrice: refundPrice, goodsUnit, unitFactor, isSpecification }) => ({
            goodsId,
            packId,
            refundNum,
            refundPrice,
            isRefund: one.isRefund,
            remark: one.goodsRemark,
            unitNo: goodsUnit,
            unitFactor,
            isSpecification,
          })),
      )
      const paymentAccountId = (await soon(account))?.id
      const order = { ...headOf(remark), sysUserId: userInfo().id, type: isHeld ? 1 : 2, paymentAccountId }
      return askReply('addRefundOrderAlone', { ...order, refundGoodsList }, quiet)
    },
    mayHold: true,
  }
}
