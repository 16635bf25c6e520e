/** The settlement of a valet order in a standalone company. */
import { showToast } from 'vant'
import { useScreen } from '@/shell/screen'
import { back, top } from '@/shell/stack'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask, askList, askReply, Refusal } from '@/utils/ask'
import { submitPop } from '@/utils/submitPop'
import { joined } from '@/utils/util'
import { type AloneSummary, aloneBill } from './billAlone'
import type { Settlement } from './settlement'
import { aloneCart } from './valetAlone'

const quiet = { errAlert: false }

/** By the customer's status. */
const refusals: Record<number, string> = { 2: '该客户已停用，请先启用!', 3: '该客户待激活，请先激活!' }

export function aloneSettlement(): Settlement {
  const screen = useScreen()
  const { companyId, id: sysUserId } = userInfo()
  const customer = read('selectCustomer')
  const key = aloneCart.key()

  /** What can't be sold any more has to go before the rest can be ordered: false when the user keeps it. */
  const deleteExpired = joined(async (bucketIdList: number[]) => {
    if (!(await submitPop({ content: '购物车中包含失效商品,是否删除？' }))) return false
    const { msg } = await askReply('deleteValetBucketInfoAlone', { companyId, bucketIdList }, quiet)
    showToast(msg)
    return true
  })

  async function readSummary(): Promise<AloneSummary> {
    try {
      return await ask('getSubmitValetOrderGoodsInfoAlone', key, quiet)
    } catch (error) {
      if (!(error instanceof Refusal && error.status === 300)) throw error
      if (await deleteExpired(error.data)) return readSummary()
      if (screen === top.value) back()
      return new Promise(() => {}) // the settlement is left, or covered and read anew when it is shown again
    }
  }

  return {
    readAddresses: () => askList('getCustomerAddressListInfo', { companyId, userId: key.userId }),
    async read() {
      const summary = await readSummary()
      const goodsPromotionInfoList = (summary.detaillist ?? [])
        .filter((line) => line.promotionId)
        .map(({ promotionId, packId, goodsNumber: goodsNum, subAmount }) => ({
          promotionId,
          packId,
          goodsNum,
          subAmount,
        }))
      const params = { ...key, totalAmount: summary.orderPromoTotalAmt, goodsPromotionInfoList }
      const bill = aloneBill(summary, (await ask('getValetOrderDiscountInfoAlone', params, quiet)) ?? {})
      return { ...bill, refusal: refusals[customer?.status ?? 1] }
    },
    isBounded: true,
    needsAddress: true,
    order: (order) => askReply('valetOrderNewAlone', { ...key, sysUserId, ...order }, quiet),
    question: { content: '是否确定提交订单？' },
  }
}
