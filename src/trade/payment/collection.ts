/** Payments by QR code, which the customer scans with a payment app. */
import { showToast } from 'vant'
import { onBeforeUnmount, reactive, ref } from 'vue'
import { useThrottled } from '@/composables/actions'
import { useCountdown } from '@/composables/countdown'
import { request, showError } from '@/service/api'
import { serviceHost } from '@/service/http'
import { withOverlay } from '@/shell/overlays'
import { until } from '@/shell/popups'
import { useScreen } from '@/shell/screen'
import { top } from '@/shell/stack'
import { userInfo } from '@/store/user'
import { payTypes } from './payments'

export type Wallet = typeof payTypes.weChat | typeof payTypes.alipay

/** URL of the image with a payment link as QR code. The service generates it. */
export const qrCodeOf = (link: string) => `${serviceHost}/zq/wzfPay/creatRrCode?contents=${link.replace(/&/g, '~')}`

/** An amount to collect, and the order it is for. */
interface Charge {
  amount: number | string
  /** After a new order the customer, on the payment screen of an order the signed-in user: the service expects both. */
  userId: number
  orderId: number
  orderNo: string
  /** Additional parameters of the requests for a code and for the payment status. */
  codeParams?: object
  statusParams?: object
}

/**
 * Collects a payment: shows a QR code for 5 minutes and checks every 6 seconds whether it is paid. With `renews`, the
 * code is replaced every minute until the user closes it.
 */
export function useCollection(getCharge: () => Charge, onPaid: () => void, renews = false) {
  /** URL of the code's image. Empty if no code is shown. */
  const code = ref('')
  const wallet = ref<Wallet>(payTypes.weChat)
  const screen = useScreen()
  /** The service's ids of the payment. The request for the next code contains them. */
  let payment = { sToken: '', payincId: '', custFlow: '', sHbNo: '', operDate: '', sheet_no: '' }
  /** The charge of the current code. The user may have changed the form since. */
  let charge: Charge | undefined
  let isOpen = false
  let isOver = false // paid, or the screen is closed
  onBeforeUnmount(() => (isOver = true))

  const { left, start, stop } = useCountdown((seconds, before) => {
    if (Math.ceil(seconds / 6) < Math.ceil(before / 6)) poll()
    if (seconds) return
    if (!renews) return void cancelPayment()
    start(60)
    show(wallet.value)
  })

  async function poll() {
    const { amount, userId, orderNo, statusParams } = charge!
    const { sToken, payincId, sHbNo, operDate, sheet_no } = payment
    const params = {
      companyId: userInfo().companyId,
      sToken,
      payAmount: amount,
      payWay: wallet.value,
      payincId,
      sheetNo: sheet_no,
      isDock: false,
      userId,
      consumeType: 2,
      orderNo,
      operDate,
      sHbNo,
      isWholesale: true,
      isAloneCarSale: true,
      isMobile: true,
      ...statusParams,
    }
    try {
      await request('getPayResultAlone', params, { errAlert: false })
    } catch {
      return // not paid yet
    }
    finish()
  }

  function finish() {
    if (isOver) return
    isOver = true
    stop()
    code.value = ''
    until(() => screen === top.value).then(onPaid)
  }

  async function cancelPayment() {
    const { sToken, payincId, sheet_no } = payment
    try {
      await request('closePayOrder', { sToken, payincId, sheetNo: sheet_no })
    } catch (error) {
      showError(error)
      await poll() // the customer may have paid just now
    }
  }

  async function getCode(next: Wallet) {
    const nextCharge = getCharge()
    const { amount, userId, orderId, orderNo, codeParams } = nextCharge
    const { sToken, payincId, custFlow } = payment
    const { codeUrl, ...ids } = await request('getHbPayCodeUrlAlone', {
      companyId: userInfo().companyId,
      sToken,
      amount,
      payWay: next,
      payincId,
      custFlow,
      jspayFlag: 2,
      userId,
      orderId,
      orderNo,
      isMobile: true,
      ...codeParams,
    })
    if (isOver) return
    payment = ids
    charge = nextCharge
    if (!isOpen) return cancelPayment()
    wallet.value = next
    code.value = qrCodeOf(codeUrl)
    start(renews ? 60 : 300)
  }
  const renew = useThrottled((next: Wallet) => getCode(next).catch(showError))

  /** Shows a code, or replaces the current one. */
  async function show(next: Wallet) {
    if (isOver) return void showToast('该订单已支付，请勿重复支付！')
    if (!isOpen) await until(() => !renew.busy.value) // a code closed while loading may be for another charge
    isOpen = true
    await renew(next)
  }

  return reactive({
    code,
    wallet,
    /** Seconds until the code expires. */
    left,
    busy: renew.busy,
    show,
    async close() {
      isOpen = false
      stop()
      const isShown = !!code.value
      code.value = ''
      if (isShown) await withOverlay(cancelPayment, { canLeave: true }) // or the user might also book cash for a paid code
    },
  })
}
