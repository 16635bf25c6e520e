/** Payments by a code that the customer scans with his wallet. */
import { showToast } from 'vant'
import { onBeforeUnmount, reactive, ref } from 'vue'
import { until } from '@/shell/popups'
import { useScreen } from '@/shell/screen'
import { top } from '@/shell/stack'
import { userInfo } from '@/store/user'
import { ask, tell, useOnce } from '@/utils/ask'
import { useCountdown } from '@/utils/countdown'
import { serviceHost } from '@/utils/request'

/** 1 WeChat, 2 Alipay. */
export type Wallet = 1 | 2

/** The address at which the service draws a payment link as a QR code. */
export const qrCodeOf = (link: string) => `${serviceHost}/zq/wzfPay/creatRrCode?contents=${link.replace(/&/g, '~')}`

/** What a customer pays for. */
export interface Charge {
  amount: number | string
  userId: number
  orderId: number
  orderNo: string
  /** What else the service is told when it is asked for a code, and when it is asked whether the money has come. */
  toCode?: object
  toPoll?: object
}

/**
 * Collects a payment: shows a code for 5 minutes, and asks the service every 6 seconds whether it is paid.
 * One that renews gives way to a new code after a minute, until it is closed.
 */
export function useCollection(charge: () => Charge, paid: () => void, renews = false) {
  /** The picture of the code; empty when none is shown. */
  const code = ref('')
  const wallet = ref<Wallet>(1)
  const screen = useScreen()
  /** What the service calls the payment. Each new code continues it. */
  let payment = { sToken: '', payincId: '', custFlow: '', sHbNo: '', operDate: '', sheet_no: '' }
  /** What the code is for, whatever the form says by now. */
  let charged: Charge | undefined
  let isWanted = false
  let isOver = false // paid, or the screen is gone
  onBeforeUnmount(() => (isOver = true))

  const { left, start, stop } = useCountdown((now, before) => {
    if (Math.ceil(now / 6) < Math.ceil(before / 6)) void poll()
    if (now) return
    if (!renews) return void end()
    start(60)
    void show(wallet.value)
  })

  async function poll() {
    const { amount, userId, orderNo, toPoll } = charged!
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
      ...toPoll,
    }
    try {
      await ask('getPayResultAlone', params, { errAlert: false })
    } catch {
      return // not yet
    }
    if (isOver) return
    isOver = true
    stop()
    code.value = ''
    void until(() => screen === top.value).then(paid)
  }

  async function end() {
    const { sToken, payincId, sheet_no } = payment
    try {
      await ask('closePayOrder', { sToken, payincId, sheetNo: sheet_no })
    } catch (error) {
      tell(error)
      void poll() // the customer may have paid just now
    }
  }

  async function getCode(next: Wallet) {
    const wanted = charge()
    const { amount, userId, orderId, orderNo, toCode } = wanted
    const { sToken, payincId, custFlow } = payment
    const { codeUrl, ...answered } = await ask('getHbPayCodeUrlAlone', {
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
      ...toCode,
    })
    if (isOver) return
    payment = answered
    charged = wanted
    if (!isWanted) return end()
    wallet.value = next
    code.value = qrCodeOf(codeUrl)
    start(renews ? 60 : 300)
  }
  const renew = useOnce((next: Wallet) => getCode(next).catch(tell))

  /** Shows a code, or a new one in its place. */
  async function show(next: Wallet) {
    if (isOver) return void showToast('该订单已支付，请勿重复支付！')
    if (!isWanted) await until(() => !renew.busy.value) // one that was closed on its way is for what was chosen then
    isWanted = true
    await renew(next)
  }

  return reactive({
    code,
    wallet,
    /** The seconds that the code is good for. */
    left,
    busy: renew.busy,
    show,
    async close() {
      isWanted = false
      stop()
      const isShown = !!code.value
      code.value = ''
      if (isShown) await end()
    },
  })
}
