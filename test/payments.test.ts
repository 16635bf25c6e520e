import { ErrorReply } from '../backoffice/reply.ts'
import {
  applyRebate,
  applyReceived,
  deductionOf,
  type Entry,
  premiumOf,
} from '../src/pages/order/orderList_alone/payment.ts'
import { type App, delay, expect, lostResponse, placeOn, tapTwice, test, touchEvents } from './app.ts'

test('received amount, rebate, deduction and excess always match the amount due', () => {
  const due = 10000
  const cases: [start: Partial<Entry>, typed: number, takesMore: boolean, result: number[]][] = [
    // received, rebate, deduction, excess
    [{}, 0, false, [1, 9999, 0, 0]],
    [{}, 12000, false, [10000, 0, 0, 0]],
    [{}, 12046, true, [12046, 0, 0, 2046]],
    [{ isDeduction: true }, 12046, true, [10000, 0, 0, 0]],
    [{ isDeduction: true }, 0, false, [0, 10000, 0, 0]],
    [{ isDeduction: true, rebate: 500 }, 9000, false, [9000, 1000, 0, 0]],
  ]
  for (const [start, typed, takesMore, result] of cases) {
    const entry: Entry = { received: due, isDeduction: false, rebate: 0, ...start }
    applyReceived(entry, typed, due, takesMore)
    const amounts = [entry.received, entry.rebate, deductionOf(entry, due), premiumOf(entry, due, takesMore)]
    expect(amounts, JSON.stringify([start, typed, takesMore])).toEqual(result)
  }
  const entry: Entry = { received: 8000, isDeduction: true, rebate: 2000 }
  applyRebate(entry, 500, due)
  expect([entry.rebate, deductionOf(entry, due)]).toEqual([500, 1500])
  applyRebate(entry, 3000, due)
  expect([entry.rebate, deductionOf(entry, due)]).toEqual([2000, 0])
})

/** Opens the debts of a customer with one unpaid order for each amount. */
async function openDebts(app: App, ...amounts: number[]) {
  const { orders } = app.office.model
  const { customerId } = orders.find(({ status }) => status === 7)!
  const customerOrders = orders.filter((order) => order.customerId === customerId)
  for (const order of customerOrders) order.status = 8
  const unpaid = orders.slice(-amounts.length)
  for (const [index, order] of unpaid.entries()) {
    Object.assign(order, { customerId, status: 7, payments: [], discount: 0, refunded: 0 })
    order.lines = [{ ...order.lines[0], num: 1, price: amounts[index] }]
  }
  const query = { businessName: '小店 & 面馆', userId: customerId }
  await app.open('/pages/home/contactAccount_alone/contactAccountInfo', query)
  return unpaid
}

test('debts above a million can be collected in one payment', async ({ app }) => {
  await openDebts(app, 700_000, 500_000)
  await app.text(/700000/).waitFor()
  await app.button(/全选/).click()
  await app.button('收款').click()
  await app.button('现金').click()
  await expect
    .poll(() => app.sent('batchCreateReceiptOrderNew'))
    .toMatchObject([{ receiptAmount: '1200000.00', deductionTotalAmount: 0 }])
})

test('several debts are paid at once, and the last one with a payment code', async ({ app }) => {
  app.office.model.config.onlinePayType = 3
  const debts = await openDebts(app, 10, 20, 30)
  await app.text(RegExp(debts[0].sheetNo)).click()
  await app.text(RegExp(debts[2].sheetNo)).click()
  await app.button('收款').click()
  const amount = app.page.locator('.van-action-sheet input')
  await amount.fill('50')
  await app.button('现金').click()
  expect(await amount.inputValue()).toBe('40.00') // limited to the amount due, and not booked before the user sees it
  await app.pause()
  await amount.fill('35.5')
  await app.button('现金').dblclick()
  await app.text(RegExp(debts[0].sheetNo)).waitFor({ state: 'detached' })
  const document = (order: (typeof debts)[0], receiptAmount: string) => ({ sheetNo: order.sheetNo, receiptAmount })
  expect(app.sent('batchCreateReceiptOrderNew')).toEqual([
    {
      companyId: '200001',
      userId: String(debts[0].customerId),
      receiptAmount: '35.5',
      operId: 101,
      sourceType: 4,
      isDeduction: 2,
      deductionTotalAmount: '4.50',
      premiumAmount: 0,
      rebateAmount: 0,
      payWay: 5,
      receiptAmountList: [document(debts[2], '30.00'), document(debts[0], '10.00')],
    },
  ])

  await app.button('全选(0/1)').click()
  await app.button('收款').click()
  const release = app.holdReplies('getUserArrearsDocumentsInfoAlone')
  await app.button('收款码').click()
  await app.page.getByText('加载中...').waitFor()
  await app.page.goBack() // closes the sheet: no code is created
  await app.button('收款码').waitFor({ state: 'hidden' })
  release()
  await app.button('收款').click()
  await app.button('收款码').click()
  await app.text('小店 & 面馆').waitFor()
  await app.text(/距离二维码失效还有 23时59分/).waitFor()
  expect(app.sent('activePlusScan')).toMatchObject([
    { sheetNoList: debts[1].sheetNo, payAmount: '20', isDeduction: '1' },
  ])
  await app.page.goBack()
  await expect.poll(() => app.sent('getUserArrearsDocumentsInfoAlone')).toHaveLength(6)

  await app.button('全选(0/1)').click()
  await app.button('收款').click()
  debts[1].status = 8 // a colleague has booked the payment
  await app.button('收款码').click()
  await app.toast('待收金额已有变化，请核对后再收款')
  await app.button('现金').waitFor({ state: 'hidden' }) // nothing is left to pay
})

test('a refused payment keeps its documents; nothing is booked if a colleague has received some of the money', async ({
  app,
}) => {
  const debts = await openDebts(app, ...Array(40).fill(10))
  while ((await app.screen.locator('article').count()) < 40)
    await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await app.screen.evaluate((screen) => screen.scrollTo(0, 0))
  const release = app.holdReplies('getUserArrearsDocumentsInfoAlone')
  const touch = await touchEvents(app.page)
  await touch('touchStart', { x: 200, y: 300 })
  for (const y of [400, 500, 600]) await touch('touchMove', { x: 200, y })
  await touch('touchEnd')
  const refreshing = app.screen.locator('.van-pull-refresh__loading')
  await refreshing.waitFor()
  await app.button('全选(0/40)').click()
  await app.button('收款').click()
  const sheet = app.page.locator('.van-action-sheet')
  app.office.model.orders.push({ ...structuredClone(debts[0]), id: 999999, sheetNo: 'XS999999' }) // a new order
  release()
  await refreshing.waitFor({ state: 'detached' })
  app.office.reply('batchCreateReceiptOrderNew', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.button('现金').click()
  await app.toast('系统繁忙')
  await app.pause()
  debts[0].payments.push({ time: debts[0].time, amount: 4, payWay: 5, accountId: 501, operatorId: 101 })
  const cash = await placeOn(app.button('现金'))
  await tapTwice(app.page, cash, 350, () => app.toast('待收金额已有变化，请核对后再收款'))
  expect(app.sent('batchCreateReceiptOrderNew')).toHaveLength(1)
  await sheet.getByText('单据数量：40').waitFor()
  expect(await sheet.locator('input').inputValue()).toBe('396.00')
  await app.pause()
  await app.button('现金').click()
  await expect
    .poll(() => app.sent('batchCreateReceiptOrderNew').map(({ receiptAmount }) => receiptAmount))
    .toEqual(['400.00', '396.00'])
})

test('payment codes renew themselves; a cash payment is booked only once, even after a failed request', async ({
  app,
}) => {
  const { orders } = app.office.model
  const order = orders.filter(({ status }) => status === 7).at(-1)!
  Object.assign(order, { payments: [], discount: 0 })
  order.lines = [{ ...order.lines[0], num: 1, price: 100 }]
  await app.page.clock.install()
  await app.open('/pages/order/orderList_alone/paymentRecord', { orderId: order.id, orderSheetNo: order.sheetNo })
  await app.button('收款').click()
  const box = app.screen.locator('.price-input input').first()
  async function enterAmount(amount: string) {
    await box.fill(amount)
    await box.blur()
  }
  await enterAmount('40')
  await enterAmount('') // clearing the amount restores the old one
  app.office.reply('getPayResultAlone', () => {
    if (!order.payments.length) throw new ErrorReply(300, '等待付款')
  })
  await app.text('收款方式').click()
  await app.page.getByText('微信支付').click()
  await app.page.getByText('扫码支付').waitFor()
  await app.page.clock.runFor(60_000)
  const code = { amount: '40.00', payWay: '1', rebateAmount: '0' }
  await expect
    .poll(() => app.sent('getHbPayCodeUrlAlone'))
    .toMatchObject([
      { ...code, sToken: '' },
      { ...code, sToken: `T${order.sheetNo}` },
    ])
  order.payments.push({ time: order.time, amount: 40, payWay: 1, accountId: 501, operatorId: order.salesmanId })
  await app.loseAnswer('getOrderPaymentInfoAlone')
  await app.page.clock.runFor(6000)
  await app.button('重试').click() // no other payment until the records show this one
  await app.text('￥60.00').waitFor()

  app.office.reply('getReceivePaymentTypeList', async (_params, _model, defaultReply) => {
    await delay(2000) // no payment can be booked before they have loaded
    return defaultReply()
  })
  await app.button('收款').click()
  await expect.poll(() => box.inputValue()).toBe('60.00')
  await box.fill('90')
  await app.button('确定').click() // only shows that the amount was too high: it isn't submitted before the user sees it
  await app.toast('此订单仅需支付￥60.00。输入值应小于订单金额')
  const confirm = (question: string) =>
    app.page.locator('.van-dialog', { hasText: question }).locator('.van-dialog__confirm').dblclick()
  await app.button('确定').click()
  await app.page.getByText('确定添加收款记录?').waitFor()
  order.payments.push({ ...order.payments[0], amount: 10 }) // received by a colleague
  await confirm('确定添加收款记录?')
  await app.toast('待收金额已有变化，请核对后再收款')
  await enterAmount('40')
  await app.screen.getByRole('switch').click()
  await app.page.route('**/createReceiptOrderNew', (route) => route.abort(), { times: 1 })
  await app.button('确定').click()
  await confirm('确定添加收款记录?')
  await confirm(lostResponse)
  await app.loaded()
  await app.button('确定').click()
  await confirm('确定添加收款记录?')
  await app.text('返回详情').waitFor()
  const rebate = { isDeduction: '2', rebateAmount: '10.00', deductionTotalAmount: '0.00', premiumAmount: '0' }
  expect(app.sent('createReceiptOrderNew')).toMatchObject([{ receiptAmount: '40.00', payWay: '5', ...rebate }])
})

test('a payment that may have been booked never leads to a second one for the rest', async ({ app }) => {
  const { id: orderId, sheetNo: orderSheetNo } = app.office.model.orders.filter(({ status }) => status === 7).at(-1)!
  app.office.reply('getPaymentAccountListAlone', () => {
    throw new ErrorReply(400, '没有权限') // the payment is booked without an account
  })
  await app.open('/pages/order/orderList_alone/paymentRecord', { orderId, orderSheetNo })
  await app.button('收款').click()
  await app.screen.locator('.price-input input').first().fill('1')
  await app.button('确定').click()
  await app.loseAnswer('createReceiptOrderNew')
  app.office.reply('createReceiptOrderNew', async (_params, _model, defaultReply) => {
    await app.loseAnswer('getOrderPaymentDetailInfoAlone') // the form can't check yet whether the payment was booked
    return defaultReply()
  })
  await app.answer('确定添加收款记录?')
  await app.toast('网络异常，请稍后重试')
  await app.answer(lostResponse)
  await app.pause()
  await app.button('确定').click()
  await app.answer('确定添加收款记录?')
  await app.text('返回详情').waitFor()
  expect(app.sent('createReceiptOrderNew')).toHaveLength(1)
})

test('a double tap on a way of payment doesn’t choose another one', async ({ app }) => {
  const { id: orderId, sheetNo: orderSheetNo } = app.office.model.orders.filter(({ status }) => status === 7).at(-1)!
  await app.open('/pages/order/orderList_alone/addPaymentRecord', { orderId, orderSheetNo })
  await app.text('收款方式').click()
  const transfer = await placeOn(app.page.locator('.van-action-sheet').getByText('银行转账'))
  await tapTwice(app.page, transfer, 120, () => delay(120)) // the rows slide down meanwhile
  await app.text('银行转账').waitFor()
})

test('a payment code that was closed while loading never appears for another wallet', async ({ app }) => {
  const order = app.office.model.orders.filter(({ status }) => status === 7).at(-1)!
  app.office.model.config.onlinePayType = 3
  app.office.reply('getPayResultAlone', () => {
    throw new ErrorReply(300, '等待付款')
  })
  await app.page.clock.install()
  await app.open('/pages/order/orderList_alone/paymentRecord', { orderId: order.id, orderSheetNo: order.sheetNo })
  await app.button('收款').click()
  async function choose(wallet: string) {
    await app.text('收款方式').click()
    await app.page.getByText(wallet).click()
  }
  await choose('支付宝支付')
  await app.page.getByText('扫码支付').waitFor()
  const release = app.holdReplies('getHbPayCodeUrlAlone')
  await app.page.clock.runFor(60_000)
  await app.button('关闭').click()
  await app.page.clock.runFor(1000)
  await choose('微信支付')
  release()
  await expect.poll(() => app.sent('getHbPayCodeUrlAlone').map(({ payWay }) => payWay)).toEqual(['2', '2', '1'])
  expect(app.sent('closePayOrder')).toHaveLength(2)
  await app.page.getByText('扫码支付').waitFor()

  order.payments.push({ time: order.time, amount: 1.23, payWay: 1, accountId: 501, operatorId: 101 })
  await app.loseAnswer('closePayOrder', false)
  await app.button('关闭').click()
  await app.text('￥1.23').waitFor() // the records, not the form with the rest
  await app.text('返回详情').waitFor()
})
