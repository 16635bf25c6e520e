import type { Locator } from 'playwright-core'
import type { Goods } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, enterText, expect, lostResponse, test } from './app.ts'

const card = (app: App, { goodsName }: Goods) => app.screen.locator('.card').filter({ hasText: goodsName })
const quantity = (row: Locator) => row.locator('.step-input input').first()
const price = (row: Locator) => row.locator('.price-input input').first()

async function save(app: App) {
  await app.pause()
  await app.button('提交修改').click()
  await app.button('确定').click()
}

/** Prepares an unreviewed order for three goods: 4 of the first, 1 of the others. 10 of each are in stock. */
function prepareOrder({ office }: App) {
  const { orders, goods } = office.model
  const order = orders.filter(({ status }) => status === 1).at(-1)!
  const ordered = goods.filter(({ packs, isSpecification }) => !isSpecification && packs.length === 1).slice(0, 3)
  order.lines = ordered.map(({ id: goodsId, packs: [pack] }, index) => {
    pack.stock[order.warehouseId] = 10
    const num = index ? 1 : 4
    return { id: 900 + index, goodsId, packId: pack.id, num, price: 2, isGift: false, outNum: 0 }
  })
  return { order, ordered }
}

test('edits of a connected order survive phone calls and lost responses, and are saved only once', async ({ app }) => {
  const { order, ordered } = prepareOrder(app)
  const [first, second, third] = ordered
  await app.open('/pages/order/orderList/orderInfo', { sheetNo: order.sheetNo })
  await app.button('修改订单').click()

  const box = quantity(card(app, first))
  await enterText(box, '11')
  await app.toast('暂无库存，无法添加')
  await enterText(box, '')
  await expect.poll(() => box.inputValue()).toBe('4')
  await enterText(box, '2.5')
  await enterText(price(card(app, first)), '3.3')
  await card(app, second).getByLabel('减少').click()
  await card(app, second).waitFor({ state: 'detached' })
  await card(app, third).getByLabel('删除').click()
  await app.button('确定').click()
  await app.text('￥8.25').waitFor()
  await app.takeCall()
  expect(await box.inputValue()).toBe('2.5')

  const changes = () => app.sent('changeOrderChildInfoDock')
  first.packs[0].stock[order.warehouseId] = 5 // a colleague has sold the rest
  await app.loseAnswer('changeOrderChildInfoDock', false)
  await save(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  expect(changes()).toEqual([])
  await enterText(box, '6')
  await app.toast('暂无库存，无法添加')
  expect(await box.inputValue()).toBe('2.5') // the order hasn't changed, so the edits stay

  await app.loseAnswer('changeOrderChildInfoDock')
  await save(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  const release = app.holdReplies('getOrderDetailInfoDock')
  await save(app)
  await app.button('打印').click()
  release()
  await app.page.waitForURL(/blueToothPrint.*8\.25/) // the receipt has the new amount
  const line = { childId: '900', goodsId: String(first.id), subAmt: '8.25', orderNum: '2.5', unitPrice: '3.30' }
  expect(changes()).toEqual([
    { companyId: '100001', roleId: '11', id: String(order.id), delChildIdList: ['901', '902'], editGoodsList: [line] },
    expect.not.objectContaining({ delChildIdList: expect.anything() }),
  ])
  expect(order.lines).toMatchObject([{ id: 900, num: 2.5, price: 3.3 }])
  expect(await app.stored('editOrderSheetNo')).toBe(order.sheetNo)
})

test('goods can be added to a standalone order; a refused change reloads the order', async ({ app }) => {
  const { order, ordered } = prepareOrder(app)
  const [first, second] = ordered
  const added = app.office.model.goods.find(({ packs }) => packs.length === 2)!
  order.lines.length = 1
  order.lines[0].num = 2.5
  await app.open('/pages/order/orderList_alone/modifyOrder', { sheetNo: order.sheetNo })
  await enterText(quantity(card(app, first)), '3.5')
  await app.text('￥7.00').waitFor()

  /** Adds one piece in the goods chooser. */
  async function add(goods: Goods) {
    await app.button('添加').click()
    await app.searchGoods(goods.goodsName)
    await app.screen.locator('.goods-line').filter({ hasText: goods.goodsName }).getByLabel('增加').first().click()
    await app.button('确认').click()
    await app.toast('添加成功')
    if (goods === added) await app.page.reload() // by the phone, while the app was in the background
    await app.page.goBack()
    await card(app, goods).waitFor()
  }
  for (const goods of [second, added]) {
    for (const { stock } of goods.packs) stock[order.warehouseId] = 100
    Object.assign(goods, { isShelve: true, isDisable: false, lessFlag: 1, lessLimit: 1 })
  }
  await add(second)
  app.office.reply('changeOrderChildInfoAlone', () => {
    throw new ErrorReply(400, '客户已停用')
  })
  await save(app)
  await app.toast('客户已停用')
  await card(app, second).waitFor({ state: 'detached' })
  app.office.reply('changeOrderChildInfoAlone')

  await add(added)
  await card(app, first).getByLabel('删除').click()
  await app.button('确定').click()
  await app.page.goBack()
  await app.page.getByText('信息未保存，返回将清空单据信息').waitFor()
  await app.button('取消').click()
  await save(app)
  await expect.poll(() => order.lines).toMatchObject([{ packId: added.packs[0].id, num: 1 }])
  expect(app.sent('changeOrderChildInfoAlone')[1]).toMatchObject({
    delChildIdList: ['900'],
    reviseGoodsList: [{ childId: '', packId: String(added.packs[0].id), unitFactor: '1' }],
  })
})

test('an edited return keeps at least one product; removed lines are sent with quantity 0', async ({ app }) => {
  const { order, ordered } = prepareOrder(app)
  const [first, second] = ordered
  const refund = app.office.model.refunds.filter(({ status }) => status === 1).at(-1)!
  refund.lines = order.lines.slice(0, 2).map(({ goodsId, packId, num, price }) => ({ goodsId, packId, num, price }))
  refund.lines.push({ ...refund.lines[0], price: 1.5 })
  await app.open('/pages/order/orderList_alone/modifyRefundOrder', { id: refund.id })
  await card(app, second).getByLabel('减少').click()
  await card(app, second).waitFor({ state: 'detached' })
  await enterText(quantity(card(app, first)), '0')
  await enterText(quantity(card(app, first)), '0')
  await app.toast('至少保留一个商品')
  await card(app, first).getByLabel('删除').click()
  await app.toast('至少保留一个商品')
  await app.text('￥6.00').waitFor()
  await save(app)
  await expect.poll(() => refund.lines).toMatchObject([{ num: 4, price: 1.5 }])
  const [{ refundGoodsList }] = app.sent('editRefundOrderAlone')
  expect(refundGoodsList).toMatchObject([{ refundNum: '0' }, { refundNum: '4', refundPrice: '1.50' }])
})
