import { ErrorReply } from '../backoffice/reply.ts'
import { aloneBill } from '../src/pages/customer/customerInfo/valet/billAlone'
import { dockBill } from '../src/pages/customer/customerInfo/valet/billDock'
import { type App, delay, expect, lostResponse, test } from './app.ts'

const dock = '/pages/customer/customerInfo'
const alone = '/pages/customer/customerInfo_alone'
const address = { id: 7, name: '王芳', phone: '138', addr: '滨江区', detailAddr: '江南大道1号', isDefault: true }
const counts = { typeCount: 1, totalNum: 1, orderPromoTotalAmt: 0, goodsVarietyNum: 1, goodsAllNum: 1 }

test('the discount of an order is the difference to the price that the salesman sets', () => {
  const cases = [
    // total, promotions, new price in cents, discount sent for standalone and for connected companies
    [100.1, 0.2, 9990, '0.00', 0],
    [100.1, 0.2, 9989, '0.01', '0.01'],
    [19.99, undefined, 1499, '5.00', '5.00'],
  ] as const
  for (const [total, discount, price, toAlone, toDock] of cases) {
    const bills = [
      aloneBill({ ...counts, totalAmount: total }, { orderDiscount: discount }),
      dockBill(total, counts, { totalDiscountAmount: discount }),
    ]
    const orders = bills.map((bill) => bill.toOrder({ price, address, remark: '' }))
    expect(orders.map((order) => order.businessDiscountAmount)).toEqual([toAlone, toDock])
  }
  const priceIncrease = dockBill(100, counts, {}).toOrder({ price: 12000, remark: '' })
  expect(priceIncrease.businessDiscountAmount).toBe(0)
})

test('gifts and variants are ordered in the format of each kind of company', () => {
  const unit = { goodsId: 1, packId: 11, goodsUnit: '箱', unitFactor: 24, goodsName: '生抽', isSpecification: '0' }
  const colour = { ...unit, packId: 12, isSpecification: '1' }
  const { goodsInfoList } = aloneBill(
    {
      ...counts,
      totalAmount: 100,
      detaillist: [{ ...colour, goodsNumber: 2, goodsPrice: 50, goodsType: 1, subAmount: 100 }],
    },
    { goodsPromotionDonateGoodsInfoList: [{ ...unit, goodsNumber: 3 }], orderPromotionDonateGoodsInfo: [unit] },
  ).toOrder({ price: 10000, address, remark: '' })
  expect(goodsInfoList).toMatchObject([
    { packId: 12, unitFactor: 1, isSpecification: true, orderNum: 2, unitPrice: 50, goodsType: 1 },
    { packId: 11, unitFactor: 24, isSpecification: false, orderNum: 3, unitPrice: 0, goodsType: 3 },
    { packId: 11, orderNum: 1, unitPrice: 0, goodsType: 3 },
  ])

  const line = { id: 11, goodsId: 1, goodsNum: 2, goodsType: 1, goodsPrice: 50 }
  const goodsGift = {
    goodsId: 2,
    goodsName: '',
    givenNum: 4,
    packId: 0,
    goodsPackId: 9,
    goodsOrOrderPromotionType: 1,
    promotionId: 5,
  }
  const orderGift = { goodsId: 3, goodsName: '', givenNum: 1, goodsPackId: 8, promotionId: 6, promotionRuleId: 61 }
  const manualGift = { goodsId: 4, goodsName: '', donateNum: 2, packId: 7 }
  const summary = { ...counts, detailList: [line, { ...line, goodsNum: 0 }, line] }
  const discount = {
    newValetOrderPromotionGoodsInfoResDTOS: [orderGift],
    goodsPromotion: { givenThingList: [goodsGift] },
  }
  const without = dockBill(100, summary, discount).toOrder({ price: 10000, remark: '' })
  expect(without.goodsInfoList).toHaveLength(2)
  expect(without.donateGoodsList).toMatchObject([
    { goodsId: 3, orderNum: 1, packId: 8, orderPromotionId: 6, goodsPromotionId: '', promotionRuleId: 61, sort: 4 },
    { goodsId: 2, orderNum: 4, packId: 0, orderPromotionId: '', goodsPromotionId: 5, sort: 5 },
  ])
  const withManualGifts = dockBill(100, { ...summary, donateList: [manualGift, manualGift] }, discount)
  expect(withManualGifts.gifts.map((gift) => gift.tag)).toEqual(['手动新增', '手动新增', '订单促销', '商品促销'])
  expect(withManualGifts.toOrder({ price: 10000, remark: '' }).donateGoodsList).toMatchObject([
    { goodsId: 4, orderNum: 2, packId: 7, sort: 5 },
    { sort: 6 },
    { sort: 7 },
    { sort: 8 },
  ])
})

/** Opens the settlement of a cart with 12 of goods that include a gift, and 300 of others with 2 more as a gift. */
async function openSettlement(app: App, folder: typeof dock | typeof alone, hasExpiredGoods = false) {
  const { users, customers, goods, carts } = app.office.model
  const user = users.find((row) => row.dock === (folder === dock))!
  const customer = customers.find(({ status, addresses }) => status === 1 && addresses.length > 1)!
  const lineOf = (product: (typeof goods)[number] | undefined, num: number, price: number, more = {}) => {
    const { id: goodsId, packs } = product!
    return { goodsId, packId: packs[0].id, num, price, activityNum: 0, activityPrice: 0, donateNum: 0, ...more }
  }
  const lines = [
    lineOf(
      goods.find(({ gift, activity }) => gift && !activity),
      12,
      10.1,
    ),
    lineOf(
      goods.find(({ gift, activity }) => !gift && !activity),
      300,
      2,
      { donateNum: 2 },
    ),
  ]
  const expiredLine = lineOf(
    goods.find(({ activity }) => activity && !activity.isValid),
    0,
    9,
    { activityNum: 5 },
  )
  carts.push({
    type: 1,
    companyId: user.companyId,
    userId: user.id,
    partnerId: customer.id,
    warehouseId: 201,
    lines: hasExpiredGoods ? [...lines, expiredLine] : lines,
  })
  const selectBranchOrder =
    folder === dock ? { branchNo: '0001', branchName: '总仓' } : { id: 201, warehouseName: '总仓' }
  await app.open(`${folder}/settlementDetail`, {}, { selectCustomer: customer, selectBranchOrder })
  const [withGift, plain] = lines.map(({ goodsId, packId }) => ({ goodsId: String(goodsId), packId: String(packId) }))
  return { customer, withGift, plain }
}

async function setPrice(app: App, price: string) {
  await app.text('申请特价').click()
  await app.page.locator('.van-dialog input').fill(price)
  await app.button('确定').click()
}

async function submit(app: App) {
  await app.button('提交订单').dblclick()
  await app.button('确定').dblclick()
}

/** The order that the top screen was opened with. */
const openedOrder = (app: App) => JSON.parse(decodeURIComponent(app.page.url().split('orderInfo=')[1]))

/** Records the texts that are drawn on canvases. */
function recordCanvasTexts() {
  const canvasTexts: string[] = []
  const { fillText } = CanvasRenderingContext2D.prototype
  CanvasRenderingContext2D.prototype.fillText = function (text, ...position) {
    canvasTexts.push(text)
    fillText.call(this, text, ...position)
  }
  Object.assign(window, { canvasTexts })
}

test('a connected order is submitted, shared as a picture and printed', async ({ app }) => {
  await app.context.addInitScript(recordCanvasTexts)
  app.office.reply('getCustomerAddressListInfoDock', async (_params, _model, defaultReply) => {
    await delay(3000) // slower than the user
    return defaultReply()
  })
  const { customer, withGift, plain } = await openSettlement(app, dock)
  await app.text('共2种,314件(含赠品)').waitFor()
  await app.screen.locator('textarea').fill('送后门😀')
  await app.text('商品清单').click()
  await app.button('去下单').click() // the remark is kept
  await setPrice(app, '')
  await app.button('提交订单').click()
  await app.toast('订单价格不能为0')
  await setPrice(app, '700.5')
  await app.text('￥20.70').waitFor()
  await submit(app)
  await app.text('应收金额：￥700.50').waitFor()

  const [to] = customer.addresses
  expect(app.sent('newValetOrderDock')).toEqual([
    {
      companyId: '100001',
      userId: String(customer.id),
      businessId: '101',
      roleId: '11',
      branchNo: '0001',
      sendAddr: to.detailAddr,
      sendAddrId: String(to.id),
      orderDiscountAmount: '20.00',
      goodsDiscountAmount: '0.00',
      businessDiscountAmount: '0.70',
      totalAmount: '721.20',
      memo: '送后门',
      goodsInfoList: [
        {
          ...withGift,
          orderNum: '12',
          goodsType: '1',
          goodsPrice: '10.10',
          sort: '1',
          promotionId: expect.any(String),
        },
        { ...plain, orderNum: '300', goodsType: '1', goodsPrice: '2.00', sort: '2' },
      ],
      donateGoodsList: [
        { ...plain, orderNum: '2', goodsPromotionId: '', sort: '3' },
        {
          ...withGift,
          orderNum: '1',
          goodsPromotionId: expect.any(String),
          orderPromotionId: '',
          promotionRuleId: '1',
          sort: '4',
        },
      ],
    },
  ])
  const { sheetNo } = app.office.model.orders.at(-1)!
  expect(openedOrder(app)).toMatchObject({ sheetNo, goodsListLength: 4 })

  const shared = app.page.waitForEvent('download')
  await app.button('分享订单').click()
  expect((await shared).suggestedFilename()).toBe(`${sheetNo}.png`)
  const canvasTexts = (await app.page.evaluate('canvasTexts')) as string[]
  expect(canvasTexts).toEqual(
    expect.arrayContaining([
      '杭州鲜达食品百货订货单',
      `单据编号:${sheetNo}`,
      '单价',
      '柒佰元伍角（￥700.50)',
      '订单备注：送后门',
    ]),
  )

  await app.button('打印').click()
  await expect.poll(() => app.page.url()).toContain('blueToothPrint')
  expect(openedOrder(app)).toMatchObject({
    type: 1,
    userName: customer.realName,
    sheetNo,
    totalNum: 4,
    remark: '送后门',
    orderDetail: [{ goodsPrice: '10.10', subAmt: '121.20', goodsNum: expect.stringMatching(/^12\D+$/) }, {}, {}, {}],
  })
  await app.button('确定').click() // the browser has no Bluetooth
  await app.button('返回').click()
  await app.button('返回').click()
  await expect.poll(() => app.page.url()).toContain(`${dock}/valetOrder_dock`)
})

test('a standalone order is submitted and paid with a payment code', async ({ app }) => {
  await app.page.clock.install()
  const { customer, withGift, plain } = await openSettlement(app, alone, true)
  await app.page.getByText('购物车中包含失效商品,是否删除？').waitFor()
  await app.button('确定').click()
  await app.text('共2种,314件(含赠品)').waitFor()
  await setPrice(app, '701.21')
  await app.toast('申请特价金额不能大于商品总金额!')
  await setPrice(app, '0')
  await app.toast('申请特价金额不能为0!')
  await setPrice(app, '700')
  await submit(app)
  await app.text('应收金额：￥700.00').waitFor()

  const [to] = customer.addresses
  const line = { goodsUnit: expect.any(String), unitFactor: '1', isSpecification: 'false' }
  expect(app.sent('valetOrderNewAlone')).toEqual([
    {
      companyId: '200001',
      sysUserId: '101',
      userId: String(customer.id),
      warehouseId: '201',
      addrId: String(to.id),
      userAddr: to.detailAddr,
      userName: to.name,
      userPhone: to.phone,
      orderPromotionAmount: '20',
      goodsPromotionAmount: '0',
      businessDiscountAmount: '1.20',
      totalAmount: '721.20',
      remark: '',
      sourceType: '4',
      goodsInfoList: [
        { ...line, ...withGift, orderNum: '12', unitPrice: '10.10', goodsType: '1', promotionId: expect.any(String) },
        { ...line, ...plain, orderNum: '300', unitPrice: '2.00', goodsType: '1' },
        { ...line, ...plain, orderNum: '2', unitPrice: '0.00', goodsType: '3' },
        {
          ...line,
          ...withGift,
          orderNum: '1',
          unitPrice: '0',
          goodsType: '3',
          promotionId: expect.any(String),
          activityId: '',
          goodsRemark: '',
        },
      ],
    },
  ])

  app.office.reply('getPayResultAlone', () => {
    throw new ErrorReply(500, '等待付款')
  })
  const { id, sheetNo } = app.office.model.orders.at(-1)!
  app.office.model.paymentAccounts[0].isDefault = false
  await app.text('收款账户').click()
  await app.button('重置').click() // the account stays: there is no default one
  await app.button('确定').click()
  await app.text('移动支付').click()
  await app.button('生成付款码').waitFor()
  await app.page.goBack() // no payment code is requested
  await app.button('生成付款码').waitFor({ state: 'hidden' })
  await app.text('移动支付').click()
  await app.button('生成付款码').click()
  await app.page.getByText(/还剩(5分0|4分5\d)秒/).waitFor()
  await app.page.clock.runFor(6000)
  const payment = { companyId: '200001', userId: String(customer.id), orderNo: sheetNo, isMobile: 'true' }
  expect(app.sent('getHbPayCodeUrlAlone')).toEqual([
    {
      ...payment,
      orderId: String(id),
      sToken: '',
      payincId: '',
      custFlow: '',
      amount: '700.00',
      payWay: '1',
      jspayFlag: '2',
      paymentAccountId: '501',
    },
  ])
  await expect
    .poll(() => app.sent('getPayResultAlone'))
    .toEqual([
      {
        ...payment,
        sToken: `T${sheetNo}`,
        payincId: expect.any(String),
        sheetNo: `P${sheetNo}`,
        operDate: expect.any(String),
        sHbNo: `H${sheetNo}`,
        payAmount: '700.00',
        payWay: '1',
        consumeType: '2',
        isDock: 'false',
        isWholesale: 'true',
        isAloneCarSale: 'true',
      },
    ])

  await app.button('切换为支付宝收款码').click()
  await app.button('切换为微信收款码').waitFor()
  expect(app.sent('getHbPayCodeUrlAlone')[1]).toMatchObject({ payWay: '2', sToken: `T${sheetNo}` })
  await app.page.clock.fastForward(300_000)
  await expect.poll(() => app.sent('closePayOrder')).toMatchObject([{ sToken: `T${sheetNo}`, sheetNo: `P${sheetNo}` }])
  app.office.reply('closePayOrder', () => {
    throw new ErrorReply(400, '订单已关闭')
  })
  await app.button('关闭支付').click()
  await app.toast('订单已关闭')
  await app.button('生成付款码').click()
  await app.page.getByText(/还剩(5分0|4分5\d)秒/).waitFor()
  const release = app.holdReplies('getPayResultAlone', () => null) // the customer has paid
  await app.button('关闭支付').click()
  await app.page.locator('.wait').waitFor() // nothing else can be booked before the response
  release()
  await expect.poll(() => app.page.url()).toContain(`/pages/order/orderList_alone/orderInfo?sheetNo=${sheetNo}`)
})

test('after a payment without a response the detail of the order opens, and it is not paid again', async ({ app }) => {
  async function payCash() {
    await app.text('其他支付').click()
    await app.page.locator('.van-action-sheet').getByText('现金').click()
    await app.button('确定').click()
  }
  await openSettlement(app, alone)
  await submit(app)
  await app.text('订单提交成功').waitFor()
  const orderInfo = openedOrder(app)
  await app.loseAnswer('carOrderPay')
  await payCash()
  await app.page.getByText(lostResponse).waitFor()
  await app.page.waitForURL(/orderInfo\?/)

  await app.open(`${alone}/successOrder`, { orderInfo: JSON.stringify(orderInfo) })
  await payCash()
  await app.toast('该订单已支付，请勿重复支付！')
  await app.page.waitForURL(/orderInfo\?/)
  expect(app.sent('carOrderPay')).toHaveLength(1)
})

test('an order is created only once, even if the response is late or lost, and keeps its delivery address', async ({
  app,
}) => {
  const { orders } = app.office.model
  const before = orders.length
  const { customer } = await openSettlement(app, dock)
  const [defaultAddress, otherAddress] = customer.addresses
  await app.text(defaultAddress.detailAddr).click()
  await app.page.locator('.van-popup').getByText(otherAddress.detailAddr).click()

  // The first request gets no response until the user stops waiting. The second response is lost.
  const release = app.holdReplies('newValetOrderDock', () => {})
  await submit(app)
  const stopWaiting = app.page.locator('.wait button')
  expect(await stopWaiting.isVisible()).toBe(false)
  await stopWaiting.evaluate((button) => button.getAnimations()[0].finish())
  await stopWaiting.click()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.text('共2种,314件(含赠品)').waitFor()
  release()
  await app.loaded()
  app.office.reply('newValetOrderDock')
  await app.page.route('**/newValetOrderDock', async (route) => {
    await route.fetch()
    await app.page.goBack()
    await route.abort()
  })
  await submit(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.text('共0种,0件').waitFor()
  await app.button('提交订单').click()
  await app.toast('请选择商品')
  expect(orders.length).toBe(before + 1)
  expect(app.sent('newValetOrderDock').at(-1)).toMatchObject({ sendAddrId: String(otherAddress.id) })
})

test('an order counts as submitted even if the service returns no data', async ({ app }) => {
  const { orders } = app.office.model
  const before = orders.length
  app.office.reply('newValetOrderDock', (_params, _model, defaultReply) => void defaultReply())
  await openSettlement(app, dock)
  await submit(app)
  await app.text('应收金额：￥701.20').waitFor()
  expect(orders.length).toBe(before + 1)
})
