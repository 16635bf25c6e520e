/** The settlement of a valet order in a standalone company. */
import { showToast } from 'vant'
import { createLoads } from '@/composables/asyncData'
import { hasStatus, request, requestList, requestReply } from '@/service/api'
import { askToConfirm } from '@/shell/dialogs'
import { useScreen } from '@/shell/screen'
import { back, top } from '@/shell/stack'
import { read } from '@/store/storage'
import { userInfo } from '@/store/user'
import { requestCart } from '@/trade/cart/cart'
import { shareRunning } from '@/utils/timing'
import { type AloneSummary, aloneBill } from './billAlone'
import { toSubmitted, type ValetSettlement } from './settlement'
import { aloneValetCart } from './valetAlone'

const noAlert = { errAlert: false }

/** Error messages by the customer's status. */
const statusErrors: Record<number, string> = { 2: '该客户已停用，请先启用!', 3: '该客户待激活，请先激活!' }

export function useAloneValetSettlement(): ValetSettlement {
  const screen = useScreen()
  const { companyId, id: sysUserId } = userInfo()
  const customer = read('selectCustomer')
  const key = aloneValetCart.key()
  const loads = createLoads()

  /** Expired goods have to be deleted before the rest can be ordered. Returns false if the user declines. */
  const deleteExpired = shareRunning(async (bucketIdList: number[]) => {
    if (!(await askToConfirm({ content: '购物车中包含失效商品,是否删除？' }))) return false
    const { msg } = await requestReply('deleteValetBucketInfoAlone', { companyId, bucketIdList }, noAlert)
    showToast(msg)
    return true
  })

  async function loadSummary(isShown: () => boolean): Promise<AloneSummary> {
    try {
      return await requestCart('getSubmitValetOrderGoodsInfoAlone', key)
    } catch (error) {
      if (!hasStatus(error, 300)) throw error
      if (isShown()) {
        if (await deleteExpired(error.data)) return loadSummary(isShown)
        if (screen === top.value) back() // also if the bill has been requested again in the meantime
      }
      return new Promise(() => {}) // outdated, or the screen reloads when it is shown again
    }
  }

  return {
    loadAddresses: () => requestList('getCustomerAddressListInfo', { companyId, userId: key.userId }),
    async loadBill() {
      const isLatest = loads.start()
      const summary = await loadSummary(() => isLatest() && screen === top.value)
      const goodsPromotionInfoList = (summary.detaillist ?? [])
        .filter((line) => line.promotionId)
        .map(({ promotionId, packId, goodsNumber: goodsNum, subAmount }) => ({
          promotionId,
          packId,
          goodsNum,
          subAmount,
        }))
      const params = { ...key, totalAmount: summary.orderPromoTotalAmt, goodsPromotionInfoList }
      const bill = aloneBill(summary, (await request('getValetOrderDiscountInfoAlone', params, noAlert)) ?? {})
      return {
        ...bill,
        error: statusErrors[customer?.status ?? 1],
        async submit(input) {
          const order = bill.toOrder(input)
          const reply = await requestReply('valetOrderNewAlone', { ...key, sysUserId, ...order }, noAlert)
          return toSubmitted('/pages/customer/customerInfo_alone/successOrder', input.price, order, reply)
        },
      }
    },
    isBounded: true,
    needsAddress: true,
    question: { content: '是否确定提交订单？' },
  }
}
