import { type App, enterText, expect, lostResponse, test } from './app.ts'

/** Prepares an order: 8 of the first goods with 2 more as a gift, and 1 of the second. 10 of each are in stock. */
function prepareOrder({ office }: App, status: number) {
  const { orders, goods } = office.model
  const order = orders.filter((row) => row.status === status).at(-1)!
  const ordered = goods.filter(({ packs, isSpecification }) => !isSpecification && packs.length === 1).slice(0, 2)
  for (const { packs } of ordered) packs[0].stock[order.warehouseId] = 10
  order.source = 1
  order.lines = [8, 2, 1].map((num, index) => {
    const { id: goodsId, packs } = ordered[index < 2 ? 0 : 1]
    const isGift = index === 1
    return { id: 900 + index, goodsId, packId: packs[0].id, num, price: isGift ? 0 : 5, isGift, outNum: 0 }
  })
  return { order, stock: () => ordered.map(({ packs }) => packs[0].stock[order.warehouseId]) }
}

test('a connected order is converted only once, with the typed values, even if responses are lost', async ({ app }) => {
  const { order } = prepareOrder(app, 1)
  const { outbounds } = app.office.model
  const before = outbounds.length
  await app.open('/pages/order/orderList/orderInfo', { sheetNo: order.sheetNo })
  await app.button('审核转单').click()
  const boxes = app.screen.locator('.step-input input')
  await app.text('￥45.00').waitFor()
  await enterText(boxes.first(), '9')
  await app.toast('数量不能大于订单数量')
  await enterText(boxes.first(), '6')
  await enterText(boxes.last(), '')
  await enterText(app.screen.locator('.price-input input').first(), '4')
  await app.text('￥24.00').waitFor()
  await app.text('赠品').click()
  await enterText(boxes.first(), '1')
  await app.takeCall()

  await app.loseAnswer('createTransWholeOrder', false)
  await app.pause()
  await app.button('审核转单').click()
  await app.page.getByText(/存在数量为0的商品/).waitFor()
  await app.button('确定').click()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.loseAnswer('createTransWholeOrder')
  await app.submit('审核转单')
  await app.text('订单详情').waitFor()
  expect(outbounds.slice(before)).toMatchObject([
    {
      orderId: order.id,
      lines: [
        { num: 1, price: 0 },
        { num: 6, price: 4 },
      ],
    },
  ])
  expect(app.sent('createTransWholeOrder')).toHaveLength(1)
  const user = { companyId: '100001', roleId: '11' }
  expect(app.sent('createTransWholeOrder')[0]).toMatchObject({ ...user, sheetNo: order.sheetNo, tranWay: '4' })
})

test('gifts count towards the stock of their goods', async ({ app }) => {
  const { order } = prepareOrder(app, 1)
  order.lines[0].num = 9
  order.lines[1].num = 3
  await app.open('/pages/order/orderList/orderTransfer', { sheetNo: order.sheetNo })
  const box = app.screen.locator('.step-input input').first()
  await enterText(box, '8')
  await app.toast('暂无库存，无法出库')
  expect(await box.inputValue()).toBe('9')
  await enterText(box, '7')
  await app.text('￥40.00').waitFor()
})

test('a standalone order is sent out in two parts and shipped by a driver, each only once', async ({ app }) => {
  const { order, stock } = prepareOrder(app, 2)
  const { outbounds, staff } = app.office.model
  const shipmentStatuses = () => outbounds.filter(({ orderId }) => orderId === order.id).map(({ status }) => status)
  await app.open('/pages/order/orderList_alone/orderInfo', { sheetNo: order.sheetNo })
  await app.button('出库').click()
  const boxes = app.screen.locator('.step-input input')
  const quantities = () => boxes.evaluateAll((list) => list.map((box) => (box as HTMLInputElement).value))
  await expect.poll(quantities).toEqual(['8', '2', '1'])
  await enterText(boxes.first(), '3')
  await app.screen.getByRole('checkbox').last().click()
  for (const outNum of [1, 0]) {
    order.lines[0].outNum = outNum // changed by a colleague
    await app.takeCall()
    await app.text(RegExp(`待出库:${8 - outNum}`)).waitFor()
    expect(await quantities()).toEqual(['3', '2', '1'])
  }
  expect(await app.screen.getByRole('checkbox').last().isChecked()).toBe(false)

  await app.loseAnswer('singleOrderOutNewAdmin')
  await app.submit('确认出库')
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await expect.poll(quantities).toEqual(['5', '1'])
  expect([order.status, ...stock()]).toEqual([2, 5, 10])
  await app.screen.getByRole('checkbox').last().click()
  await app.submit('确认出库')
  await app.text(/^出库单号：/).waitFor()
  expect([order.status, ...stock()]).toEqual([4, 0, 9])
  expect(app.sent('singleOrderOutNewAdmin')).toHaveLength(2)

  await app.button('发货').click()
  await app.text('司机配送').click()
  await app.text('选择司机').click()
  await app.text(staff[1].name).click()
  await app.button('确定').click()
  const phone = app.screen.getByPlaceholder('请输入司机电话')
  await expect.poll(() => phone.inputValue()).toBe(staff[1].mobile)
  await phone.fill('13900001111')
  await app.takeCall()
  await app.loseAnswer('deliveringNewAdmin', false)
  await app.submit('确认发货')
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  expect(await phone.inputValue()).toBe('13900001111')
  await app.loseAnswer('deliveringNewAdmin')
  await app.submit('确认发货')
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await expect.poll(shipmentStatuses).toEqual([5, 2])
  expect(app.sent('deliveringNewAdmin')).toHaveLength(1)
  expect(app.sent('deliveringNewAdmin')[0]).toMatchObject({ deliveryWays: '2', driverId: String(staff[1].id) })

  await app.loaded()
  await app.button('发货').click()
  await app.submit('确认发货')
  await app.text('暂无相关数据').waitFor()
  expect([order.status, ...shipmentStatuses()]).toEqual([5, 5, 5])
  expect(app.sent('deliveringNewAdmin')[1]).not.toHaveProperty('driverId')
})
