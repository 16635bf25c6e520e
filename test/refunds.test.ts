import { expect, lostResponse, test } from './app.ts'

test('returns can be approved and filtered by refund status; lines without a quantity are hidden', async ({ app }) => {
  const { refunds, goods } = app.office.model
  const refund = refunds.at(-1)!
  const [line] = refund.lines
  const { packs } = goods.find(({ id }) => id === line.goodsId)!
  refund.lines = [...packs, ...packs]
    .slice(0, 4)
    .map(({ id: packId }, index) => ({ ...line, packId, num: index, price: 2.5 }))
  await app.open('/pages/order/orderList_alone/refundGoodsList', { refundNo: refund.refundOrderNo })
  await app.text(RegExp(`单号：${refund.refundOrderNo}`)).click()
  await expect.poll(() => app.screen.getByText('小计：').count()).toBe(3) // the one without a quantity is left out
  await app.button('退单审核').click()
  await app.button('确定').dblclick()
  await app.text('已审核').waitFor()
  expect(app.sent('reviewRefundOrderAlone')).toMatchObject([
    {
      refundOrderId: String(refund.id),
      refundGoodsList: refund.lines.map(({ num, packId }) => ({
        realNum: String(num),
        packId: String(packId),
        goodsPrice: '2.50',
      })),
    },
  ])

  await app.page.goBack()
  await app.text('已审核').waitFor()
  await app.button('筛选').click()
  await app.button('未退款').click()
  await app.button('已退款').click()
  await app.button('确定').click()
  await expect
    .poll(() => app.sent('getRefundOrderInfoListAlone').at(-1))
    .toMatchObject({ refundStatusList: ['false', 'true'], keyWord: refund.refundOrderNo })
})

test('after a lost response, a return can’t be approved again before it has reloaded', async ({ app }) => {
  const refund = app.office.model.refunds.at(-1)!
  await app.open('/pages/order/orderList/refundOrderInfo', { sheetNo: refund.refundOrderNo })
  await app.loseAnswer('reviewRefundOrderDock')
  await app.text('待审核').waitFor()
  await app.page.route(/getRefundOrderDetailInfoDock$/, (route) => route.abort())
  await app.button('退单审核').click()
  await app.button('确定').click()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.button('重试').waitFor()
  await app.button('退单审核').waitFor({ state: 'detached' })
  await app.page.unroute(/getRefundOrderDetailInfoDock$/)
  await app.button('重试').click()
  await app.text('已审核').waitFor()
})

test('connected companies check the rights when a return is approved or rejected', async ({ app }) => {
  const { refunds, roles } = app.office.model
  roles[0].rights = roles[0].rights.filter((right) => right !== 'refundOrderInvalid')
  const refund = refunds.at(-1)!
  await app.open('/pages/order/orderList/refundOrderInfo', { sheetNo: refund.refundOrderNo })
  await app.button('驳回申请').click()
  await app.toast('您没有驳回退货单的权限!')
  await app.button('退单审核').click()
  await app.button('确定').click()
  await app.text('已审核').waitFor()
  expect(app.sent('invaildRefundOrderDock')).toEqual([])
  expect(app.sent('reviewRefundOrderDock')).toMatchObject([
    { refundId: String(refund.id), totalAmount: expect.any(String) },
  ])
})

test('a shortage is refunded only once, from the list or the detail, and leaves the list', async ({ app }) => {
  const { orders } = app.office.model
  const [first, second, third] = orders.filter(({ status }) => status === 7).slice(-3)
  for (const order of [first, second, third]) {
    order.refunded = 0
    Object.assign(order.lines[0], { num: 3, outNum: 1, price: 4.5 })
  }
  const filter = { shortageRefunSearch: { selectTimeImdex: 3, timeRange: ['2020-01-01', '2020-01-31'] } }
  await app.open('/pages/order/shortageRefund_alone/shortageRefundList', {}, filter)
  const row = (order: typeof first) => app.screen.locator('article', { hasText: order.sheetNo })
  await row(first).getByRole('button', { name: '退款' }).click()
  await app.button('确定').dblclick()
  await row(first).waitFor({ state: 'detached' })
  const refund = { companyId: '200001', sysUserId: '101' }
  expect(app.sent('confirmRefund')).toEqual([{ ...refund, sheetNo: first.sheetNo }])

  await row(second).click()
  await app.button('确认提交').click()
  await app.button('确定').dblclick()
  await app.text('缺货退款').waitFor()
  await row(second).waitFor({ state: 'detached' })
  expect(app.sent('confirmRefund').slice(1)).toEqual([{ ...refund, sheetNo: second.sheetNo }])

  await row(third).click()
  await app.loseAnswer('confirmRefund')
  await app.loseAnswer('shortageRefundList')
  await app.button('确认提交').click()
  await app.button('确定').click()
  await app.toast('网络异常，请稍后重试') // the list couldn't reload
  await app.answer(lostResponse)
  const release = app.holdReplies('shortageRefundList')
  await app.button('重试').click()
  await row(third).getByRole('button', { name: '退款' }).click() // the outdated row is still visible
  release()
  await row(third).getByText('已退款').waitFor()
})

test('after a lost response, a long list shows the refund, even if many other orders have left the list', async ({
  app,
}) => {
  const orders = app.office.model.orders.slice(-50).reverse() // as in the list
  for (const order of orders) {
    Object.assign(order, { status: 7, refunded: 0, time: orders[0].time })
    Object.assign(order.lines[0], { num: 3, outNum: 1, price: 4.5 })
  }
  await app.open('/pages/order/shortageRefund_alone/shortageRefundList')
  while ((await app.screen.locator('article').count()) < 50)
    await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  const row = app.screen.locator('article', { hasText: orders[35].sheetNo })
  await row.getByRole('button', { name: '退款' }).click()
  for (const order of orders.slice(0, 20)) order.status = 8
  await app.loseAnswer('confirmRefund')
  await app.button('确定').click()
  await app.answer(lostResponse)
  await row.getByText('已退款').waitFor()
})
