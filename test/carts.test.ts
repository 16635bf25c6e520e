import type { Locator } from 'playwright-core'
import type { Goods } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { endpoints } from '../src/service/endpoints.ts'
import { type App, delay, enterText, expect, test } from './app.ts'

/** Delays every response, like a bad network. */
const slowDown = ({ page }: App) =>
  page.route(
    (url) => url.pathname.startsWith('/zq/'),
    async (route) => {
      const response = await route.fetch()
      await delay(700)
      await route.fulfill({ response }).catch(() => {}) // the test may have ended
    },
  )

const kinds = {
  order: { type: 1, home: '/pages/customer/customerInfo/valetOrder_dock' },
  return: { type: 2, home: '/pages/order/saleReturnGoods_alone/returnGoodsByCustomer' },
  purchase: { type: 3, home: '/pages/order/purchaseOrder_alone/supplierBuck' },
  stockIn: { type: 3, stockInType: 1, home: '/pages/order/warehouseOrder/addWarehouseOrder' },
} as const

/** Opens a cart that contains two goods: 3 of each, at an agreed price of 15. */
async function open(app: App, kind: keyof typeof kinds) {
  const { carts, customers, goods, suppliers, users, warehouses } = app.office.model
  const { home, ...cart } = kinds[kind]
  const [customer] = customers
  const [supplier] = suppliers
  const [{ id, no: branchNo, name }] = warehouses
  const cartGoods = goods
    .filter(({ packs, lessFlag, activity, isShelve }) => !packs[1] && lessFlag === 1 && !activity && isShelve)
    .filter(({ isRefund }) => isRefund || cart.type !== 2)
    .filter(({ packs, supplierId }) => packs[0].stock[id] > 50 && (cart.type < 3 || supplierId === supplier.id))
    .slice(0, 2)
  const rest = { activityNum: 0, activityPrice: 0, donateNum: 0 }
  const lines = cartGoods.map(({ id: goodsId, packs }) => ({
    goodsId,
    packId: packs[0].id,
    num: 3,
    price: 15,
    ...rest,
  }))
  carts.push({
    ...cart,
    companyId: users.find(({ dock }) => dock === (kind === 'order'))!.companyId,
    userId: cart.type === 2 ? 0 : users[0].id,
    partnerId: cart.type === 3 ? supplier.id : customer.id,
    warehouseId: id,
    lines,
  })
  const warehouse = { id, warehouseName: name, branchNo, branchName: name }
  await app.open(
    home,
    {},
    {
      selectCustomer: customer,
      selectCustomerReturn: customer,
      selectSupplier: { id: supplier.id, supplierName: supplier.name },
      selectBranchOrder: warehouse,
      selectBranch: warehouse,
      selectBranchSupplier: warehouse,
      operType: 1,
    },
  )
  await card(app, cartGoods[1]).waitFor()
  await slowDown(app)
  return { cartGoods, lines, home }
}

const card = (app: App, { barcode }: Goods) => app.screen.locator('.card', { hasText: barcode })
const quantity = (within: Locator) => within.locator('.step-input input')

test.for(Object.keys(kinds) as (keyof typeof kinds)[])(
  'a quantity typed just before going back is ordered, at the agreed price: %s',
  async (kind, { app }) => {
    const { cartGoods, lines } = await open(app, kind)
    await app.button('添加商品').tap()
    await app.searchGoods(cartGoods[0].goodsCode)
    await quantity(card(app, cartGoods[0])).fill('12')
    await app.page.goBack()
    await app.button('下单').tap()
    await app.text(/15件/).waitFor()
    await app.text('￥225.00').waitFor()
    expect(lines).toMatchObject([
      { num: 12, price: 15 },
      { num: 3, price: 15 },
    ])
  },
)

test('every tap counts while requests are pending; a quantity is sent with the price typed next to it', async ({
  app,
}) => {
  const { cartGoods, lines } = await open(app, 'order')
  const [first, second] = cartGoods.map((goods) => card(app, goods))
  const release = app.holdReplies('updateNewValetOrderBucketNum')
  await first.getByLabel('增加').tap()
  await app.pause()
  await second.getByLabel('增加').tap()
  await app.pause()
  await first.getByLabel('增加').tap()
  await app.pause()
  await first.getByLabel('增加').tap()
  expect(await Promise.all([first, second].map((row) => quantity(row).inputValue()))).toEqual(['6', '4'])
  release()
  await app.takeCall() // reloads the screen
  await second.locator('.price-input input').fill('9')
  await quantity(second).fill('20')
  await app.pause()
  await second.getByLabel('增加').tap()
  await expect
    .poll(() => lines)
    .toMatchObject([
      { num: 6, price: 15 },
      { num: 21, price: 9 },
    ])
  await app.text('￥279.00').waitFor()
  const changes = app.sent('updateNewValetOrderBucketNum').filter(({ goodsId }) => goodsId === String(cartGoods[0].id))
  expect(changes.map(({ goodsNum }) => goodsNum)).toEqual(['4', '6']) // waiting taps are sent together
})

test('the settlement doesn’t open if the user has left the cart in the meantime, or a change is refused', async ({
  app,
}) => {
  const { cartGoods, lines, home } = await open(app, 'purchase')
  let release = app.holdReplies('changePurchaseGoodsBucketInfoAlone')
  await quantity(card(app, cartGoods[0])).fill('8')
  await app.button('下单').tap()
  await app.button('添加商品').tap()
  await app.text('选择商品').waitFor()
  release()
  await app.page.goBack()
  await app.text('￥165.00').waitFor()
  await app.page.waitForTimeout(1500)
  expect(app.page.url()).toContain(home)
  expect(lines[0].num).toBe(8)

  const refuse = app.holdReplies('changePurchaseGoodsBucketInfoAlone', () => {
    release = app.holdReplies('changePurchaseGoodsBucketInfoAlone')
    throw new ErrorReply(400, '商品已停售')
  })
  await quantity(card(app, cartGoods[0])).fill('9')
  await quantity(card(app, cartGoods[1])).fill('9')
  await quantity(card(app, cartGoods[1])).blur()
  refuse()
  await app.toast('商品已停售')
  await app.button('下单').tap()
  release()
  await app.answer(`${cartGoods[0].goodsName}：输入可能未生效，请核对`) // the message of the later change has replaced the error
  expect(lines.map(({ num }) => num)).toEqual([8, 9])
  await app.page.waitForTimeout(1500)
  expect(app.page.url()).toContain(home)

  app.office.reply('changePurchaseGoodsBucketInfoAlone', () => {
    app.office.reply('changePurchaseGoodsBucketInfoAlone')
    throw new ErrorReply(400, '商品已停售')
  })
  await enterText(quantity(card(app, cartGoods[0])), '9')
  await enterText(quantity(card(app, cartGoods[1])), '8')
  await app.text('￥240.00').waitFor()
  await app.button('下单').tap()
  await app.answer(`${cartGoods[0].goodsName}：输入可能未生效，请核对`) // the user may have missed the error while typing

  await app.loseAnswer('changePurchaseGoodsBucketInfoAlone', false)
  await quantity(card(app, cartGoods[1])).fill('9')
  await app.button('下单').tap()
  await app.answer(`${cartGoods[1].goodsName}：输入可能未生效，请核对`) // the user may just tap again
  await app.loaded()

  app.office.reply('changePurchaseGoodsBucketInfoAlone', () => {
    throw new ErrorReply(400, '商品已停售')
  })
  await quantity(card(app, cartGoods[0])).fill('6')
  await card(app, cartGoods[0]).getByLabel('增加').tap()
  await app.button('下单').tap() // shows only the reason
  await app.toast('商品已停售')
  await app.page.getByText('商品已停售').waitFor({ state: 'hidden' }) // the user has read it
  app.office.reply('changePurchaseGoodsBucketInfoAlone', () => {
    app.office.reply('changePurchaseGoodsBucketInfoAlone')
    throw new ErrorReply(500, '库存服务繁忙')
  })
  await quantity(card(app, cartGoods[0])).fill('7')
  await quantity(card(app, cartGoods[1])).fill('6')
  await app.button('下单').tap()
  await app.answer('库存服务繁忙')
  await app.text('￥210.00').waitFor()
  await app.page.waitForTimeout(1500)
  expect(app.page.url()).toContain(home)
  app.office.reply('changePurchaseGoodsBucketInfoAlone', () => {
    release = app.holdReplies('changePurchaseGoodsBucketInfoAlone')
    throw new ErrorReply(500, '库存服务繁忙')
  })
  await quantity(card(app, cartGoods[0])).fill('7')
  await quantity(card(app, cartGoods[1])).fill('7')
  await quantity(card(app, cartGoods[1])).blur()
  await app.answer('库存服务繁忙')
  await app.button('下单').tap() // the user has confirmed the error
  release()
  await app.text('￥225.00').waitFor()
  await expect.poll(() => app.page.url()).not.toContain(home)

  await app.page.goBack()
  app.office.reply('changePurchaseGoodsBucketInfoAlone')
  release = app.holdReplies('getPurchaseBucketTotalDataInfoAlone')
  const saved = app.page.waitForResponse(`**${endpoints.changePurchaseGoodsBucketInfoAlone}`)
  await quantity(card(app, cartGoods[0])).fill('9')
  await app.button('下单').tap()
  await saved
  await app.pause()
  app.office.reply('changePurchaseGoodsBucketInfoAlone', () => {
    throw new ErrorReply(400, '商品已停售')
  })
  await card(app, cartGoods[1]).getByLabel('增加').tap() // the totals are still loading
  await app.toast('商品已停售')
  await app.page.getByText('商品已停售').waitFor({ state: 'hidden' })
  release()
  await app.text('￥240.00').waitFor()
  await app.page.waitForTimeout(1500)
  expect(app.page.url()).toContain(home)
})

test('an order can be placed if its totals got no response, but the cart was reloaded since', async ({ app }) => {
  const { cartGoods, home } = await open(app, 'order')
  const lose = app.holdReplies('getNewValetOrderBucketListSummary')
  await app.loseAnswer('getNewValetOrderBucketListSummary')
  await card(app, cartGoods[0]).getByLabel('增加').tap()
  await expect.poll(() => app.sent('getNewValetOrderBucketListSummary').length).toBe(1)
  await app.takeCall()
  await app.text(/7件/).waitFor()
  lose()
  await app.loaded()
  await app.button('下单').tap()
  await expect.poll(() => app.page.url()).not.toContain(home)
})

test('a slow request doesn’t open the next screen if the user has gone on with a price', async ({ app }) => {
  const { clock, keyboard } = app.page
  await clock.install()
  const { cartGoods, lines } = await open(app, 'purchase')
  const release = app.holdReplies('getWarehouseListInfo')
  await app.takeCall() // checks the warehouse again
  await app.button('添加商品').tap()
  await card(app, cartGoods[0]).locator('.price-input input').tap()
  await clock.pauseAt(Date.now() + 10_000)
  await keyboard.type('9')
  const response = app.page.waitForResponse(`**${endpoints.getWarehouseListInfo}`)
  release()
  await (await response).finished()
  await keyboard.type('.7')
  await clock.resume()
  expect(await app.text('选择商品').count()).toBe(0)
  await app.button('添加商品').tap()
  await app.text('选择商品').waitFor()
  await expect.poll(() => lines[0].price).toBe(9.7)
})

test('the cart of a submitted order can’t be changed any more; prices typed for it don’t apply to the next', async ({
  app,
}) => {
  const { cartGoods, lines } = await open(app, 'order')
  const other = app.office.model.goods.find((goods) => !goods.packs[1] && !cartGoods.includes(goods) && goods.isShelve)!
  await app.button('添加商品').tap()
  await app.searchGoods(other.goodsCode)
  const price = card(app, other).locator('.price-input input')
  const regularPrice = await price.inputValue()
  await enterText(price, '1')
  await app.button('下单').tap()
  await app.button('提交订单').tap()
  await app.button('确定').tap()
  await app.text('订单提交成功').waitFor()
  await app.page.goBack()
  await expect.poll(() => price.inputValue()).toBe(regularPrice)
  const release = app.holdReplies('getNewValetOrderBucketList')
  await app.page.goBack()
  await card(app, cartGoods[0]).getByLabel('增加').tap({ force: true })
  expect(await app.text('￥90.00').count()).toBe(0) // the total of the submitted order
  release()
  await card(app, cartGoods[0]).waitFor({ state: 'detached' })
  expect(app.sent('updateNewValetOrderBucketNum')).toEqual([])
  expect(lines).toMatchObject([{ num: 3 }, { num: 3 }])
})

test('a pending change stays in the cart of its customer when another one is chosen', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'order')
  const { carts, customers } = app.office.model
  const release = app.holdReplies('updateNewValetOrderBucketNum')
  await quantity(card(app, cartGoods[0])).fill('8')
  await app.text('选择客户').tap()
  await app.text(customers[1].businessName).tap()
  await app.button('确定').tap()
  await app.text('￥0.00').waitFor()
  const totalsLoaded = app.page.waitForResponse('**/getNewValetOrderBucketListSummary')
  release()
  await totalsLoaded
  await app.pause()
  expect(await app.text('￥0.00').isVisible()).toBe(true)
  expect(lines[0].num).toBe(8)
  expect(carts.at(-1)).toMatchObject({ partnerId: customers[1].id, lines: [] })
  expect(await card(app, cartGoods[0]).count()).toBe(0)
})

test('after lost responses, the first tap reloads a quantity instead of changing it', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'order')
  const [first, second] = cartGoods.map((goods) => card(app, goods))
  const release = app.holdReplies('updateNewValetOrderBucketNum')
  await quantity(first).fill('8')
  await app.takeCall() // the cart reloads after all changes
  await expect.poll(() => app.sent('updateNewValetOrderBucketNum').length).toBe(1)
  await app.loseAnswer('updateNewValetOrderBucketNum')
  await app.loseAnswer('getNewValetOrderBucketList')
  await quantity(second).fill('54')
  await quantity(second).press('Enter')
  release()
  await app.button('重试').waitFor()
  await app.pause()
  await second.getByLabel('增加').tap({ force: true })
  await expect.poll(() => quantity(second).inputValue()).toBe('54')
  expect(lines.map(({ num }) => num)).toEqual([8, 54])

  lines.pop()
  await app.button('添加商品').tap()
  await app.searchGoods(cartGoods[1].goodsCode)
  const lose = app.holdReplies('updateNewValetOrderBucketNum')
  await app.loseAnswer('updateNewValetOrderBucketNum')
  await second.getByLabel('增加').tap()
  await enterText(second.locator('.price-input input'), '12') // would be sent with a later quantity
  lose()
  await app.toast('网络异常，请稍后重试')
  await app.loaded()
  await enterText(quantity(second), '2') // at the regular price
  await app.button('下单').tap()
  await app.answer(`${cartGoods[1].goodsName}：输入可能未生效，请核对`)

  await app.page.goBack()
  await first.getByLabel('更多').tap()
  await app.loseAnswer('addGoodsRemarkInfoDock', false)
  await app.button('备注').tap()
  await app.page.getByPlaceholder('输入备注内容').fill('要新货')
  await app.button('确认').tap()
  await app.toast('网络异常，请稍后重试')
  await app.loaded()
  await app.button('下单').tap()
  await app.answer(`${cartGoods[0].goodsName}：输入可能未生效，请核对`)
})

test('codes can be scanned faster than the service responds, even while a choice of goods is open', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'order')
  const shared = app.office.model.goods.find(({ packs, isSpecification }) => packs[1] && !isSpecification)!
  await app.button('扫码录入').tap()
  await quantity(card(app, cartGoods[0])).waitFor()
  for (const code of [cartGoods[0].barcode, shared.goodsCode, cartGoods[1].barcode, cartGoods[0].barcode]) {
    await app.page.keyboard.type(code)
    await app.page.keyboard.press('Enter')
  }
  await app.button(`${shared.goodsName} 规格：${shared.packs[1].unit}`).tap()
  await app.button('确定').tap()
  await expect
    .poll(() => lines.map(({ packId, num }) => [packId, num]))
    .toEqual([
      [cartGoods[0].packs[0].id, 5],
      [cartGoods[1].packs[0].id, 4],
      [shared.packs[1].id, 1],
    ])
  await app.loaded()

  await app.page.keyboard.insertText(shared.goodsCode)
  await app.button(`${shared.goodsName} 规格：${shared.packs[1].unit}`).tap()
  await app.takeCall() // reloads the cart behind the choice
  await app.loaded()
  const save = app.holdReplies('updateNewValetOrderBucketNum')
  await app.button('确定').tap()
  const chosen = app.screen.locator('.card', { hasText: shared.goodsName })
  const typing = enterText(chosen.locator('.price-input input'), '12') // has to wait for the new quantity
  await app.page.waitForTimeout(1500)
  save()
  await typing
  await expect.poll(() => lines[2]).toMatchObject({ num: 2, price: 12 })
  await app.loaded()

  const price = card(app, cartGoods[0]).locator('.price-input input')
  await app.handScan('99999999')
  await app.handScan(cartGoods[0].barcode) // waits until the user has read the error
  await price.tap()
  await app.page.keyboard.type('9')
  await expect.poll(() => app.sent('scanAddNewScanPageValetOrderBucket').length).toBe(7)
  await app.page.keyboard.press('Enter')
  await expect.poll(() => lines[0]).toMatchObject({ num: 6, price: 9 })
  await app.loaded()

  const release = app.holdReplies('scanAddNewScanPageValetOrderBucket')
  await app.handScan(cartGoods[0].barcode)
  await expect.poll(() => app.sent('scanAddNewScanPageValetOrderBucket').length).toBe(8)
  await app.text('添加商品').tap() // the search box loses the focus
  release()
  await expect.poll(() => lines[0].num).toBe(7)
  await app.loaded()

  await app.loseAnswer('scanAddNewScanPageValetOrderBucket', false)
  await app.page.keyboard.insertText(cartGoods[0].barcode)
  await app.toast('网络异常，请稍后重试')
  await app.loaded()
  await app.button('提交订单').tap()
  await app.answer(`${cartGoods[0].barcode}：输入可能未生效，请核对`)
})

test.for(Object.keys(kinds) as (keyof typeof kinds)[])(
  'a price agreed for one order isn’t used for the next; one typed before the quantity is kept: %s',
  async (kind, { app }) => {
    const { cartGoods, lines } = await open(app, kind)
    await app.button('添加商品').tap()
    await app.searchGoods(cartGoods[0].goodsCode)
    const row = card(app, cartGoods[0])
    const price = row.locator('.price-input input')
    await expect.poll(() => price.inputValue()).toBe('15.00')
    lines.length = 0 // the order was placed
    await app.takeCall()
    await expect.poll(() => quantity(row).count()).toBe(0)
    expect(Number(await price.inputValue())).toBeGreaterThan(100)
    await enterText(price, '12')
    const cartLoaded = app.page.waitForResponse(/Bucket/)
    await app.takeCall()
    await cartLoaded
    await app.pause()
    await row.getByLabel('增加').tap()
    await expect.poll(() => lines[0]).toMatchObject({ num: 1, price: 12 })
  },
)

test('a typed quantity is replaced neither by a new search nor by an outdated response', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'order')
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  app.office.reply('getNewValetOrderBucketList', async (_params, _model, defaultReply) => {
    app.office.reply('getNewValetOrderBucketList')
    const oldCart = await defaultReply()
    await released
    return oldCart
  })
  await app.button('添加商品').tap()
  await app.text('选择商品').waitFor()
  await app.takeCall()
  await app.searchGoods(cartGoods[0].goodsCode)
  const box = quantity(card(app, cartGoods[0]))
  const save = app.holdReplies('updateNewValetOrderBucketNum')
  await box.fill('8')
  const showMatches = app.holdReplies('getNewValetOrderGoodsInfoList')
  await app.searchGoods(cartGoods[0].goodsCode)
  await box.waitFor({ state: 'detached' })
  showMatches()
  await expect.poll(() => box.inputValue()).toBe('8')
  save()
  await app.text(/11件/).waitFor()
  const arrived = app.page.waitForResponse('**/getNewValetOrderBucketList')
  release()
  await arrived
  await app.pause()
  expect(await box.inputValue()).toBe('8')
  expect(await app.text(/11件/).isVisible()).toBe(true)
  await card(app, cartGoods[0]).getByLabel('增加').tap()
  await expect.poll(() => lines[0].num).toBe(9)
})

test('pending quantities, remarks and scans are saved for the customer they were entered for', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'return')
  const { carts, customers, remarks } = app.office.model
  const releases = (['getWarehouseListInfo', 'changeRefundBucketInfoAlone'] as const).map((name) =>
    app.holdReplies(name),
  )
  await app.takeCall() // checks the warehouse again
  await quantity(card(app, cartGoods[0])).fill('8')
  await card(app, cartGoods[1]).getByLabel('更多').tap()
  await app.button('备注').tap()
  await app.page.getByPlaceholder('输入备注内容').fill('要新货')
  await app.button('确认').tap()
  await app.scan(cartGoods[1].barcode)
  await app.text('退货客户').tap()
  await app.text(customers[1].businessName).tap()
  await app.button('确定').tap()
  await app.text('￥0.00').waitFor()
  for (const release of releases) release()
  await expect.poll(() => lines.map(({ num }) => num)).toEqual([8, 4])
  expect(Object.keys(remarks)).toEqual([expect.stringMatching(`^${customers[0].id},`)])
  expect(carts.at(-1)).toMatchObject({ partnerId: customers[1].id, lines: [] })
})

test('codes that fill the search box at once are all added before the screen closes', async ({ app }) => {
  const { cartGoods, lines } = await open(app, 'order')
  await app.button('扫码录入').tap()
  await quantity(card(app, cartGoods[0])).waitFor()
  await app.page.reload()
  await enterText(quantity(card(app, cartGoods[0])), '5.5')
  await expect.poll(() => lines[0].num).toBe(5)
  await app.page.getByPlaceholder('输入商品名称/条码/货号').focus()
  for (const { barcode } of [...cartGoods, ...cartGoods, ...cartGoods]) {
    await app.page.keyboard.insertText(barcode)
    await app.page.waitForTimeout(100)
  }
  await app.page.goBack()
  await app.button('添加商品').waitFor()
  expect(lines.map(({ num }) => num)).toEqual([8, 6])
})
