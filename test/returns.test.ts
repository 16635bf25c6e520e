import type { Goods } from '../backoffice/model/goods.ts'
import { type App, enterText, expect, lostResponse, test } from './app.ts'

const folders = { dock: '/pages/order/saleReturnGoods', alone: '/pages/order/saleReturnGoods_alone' } as const
type Mode = keyof typeof folders
const modes: Mode[] = ['dock', 'alone']
const changeApis = { dock: 'changeRefundBucketInfoDock', alone: 'changeRefundBucketInfoAlone' } as const
const createApis = { dock: 'addRefundOrderDock', alone: 'addRefundOrderAlone' } as const

const card = (app: App, { barcode }: Goods) => app.screen.locator('.card', { hasText: barcode })

/** Opens a screen with a return cart that contains 3 pieces of one product. */
async function open(app: App, mode: Mode, screen: 'returnGoodsByCustomer' | 'returnShopCart', price: number) {
  const { carts, customers, goods, users, warehouses } = app.office.model
  const [{ id: goodsId, packs }] = goods
  const line = { goodsId, packId: packs[0].id, num: 3, price, activityNum: 0, activityPrice: 0, donateNum: 0 }
  const { companyId } = users.find(({ dock }) => dock === (mode === 'dock'))!
  const [{ id, no, name }] = warehouses
  carts.push({ type: 2, companyId, userId: 0, partnerId: customers[0].id, warehouseId: id, lines: [line] })
  await app.open(
    `${folders[mode]}/${screen}`,
    {},
    {
      selectCustomerReturn: customers[0],
      selectBranch: mode === 'dock' ? { branchNo: no, branchName: name, id } : { id, warehouseName: name },
    },
  )
}

test.for(modes)('goods are added to a return by search, scan and choice of a unit: %s', async (mode, { app }) => {
  const { model } = app.office
  const [other, customer] = model.customers
  const [warehouse] = model.warehouses
  const soldInUnits = (count: number) =>
    model.goods.filter((goods) => goods.packs.length === count && !goods.isSpecification && goods.isRefund)
  const [single] = soldInUnits(1)
  const [scanned, chosen] = soldInUnits(2)

  await app.open(`${folders[mode]}/selectCustomerList`)
  await app.text(other.businessName).tap()
  await enterText(app.screen.getByPlaceholder('请输入商户名称/联系人名称/手机号'), customer.businessName)
  await app.text(other.businessName).waitFor({ state: 'detached' })
  await app.button('确定').tap()
  await app.toast('请选择客户') // a hidden customer is no longer selected
  await app.text(customer.businessName).tap()
  await app.button('确定').tap()
  await app.text('代客退货').waitFor()
  await app.pause()
  await app.button('下单').tap()
  await app.toast('请选择退货商品')

  await app.button('添加商品').tap()
  await app.searchGoods(single.goodsCode)
  await card(app, single).getByLabel('增加').tap()
  await expect.poll(() => app.office.requests.filter(({ name }) => name === changeApis[mode]).length).toBe(1)
  await app.page.goBack()
  await card(app, single).waitFor()
  await app.handScan(scanned.barcode)
  await card(app, scanned).waitFor()
  const release = app.holdReplies(mode === 'dock' ? 'scanAddRefundBucketInfoDock' : 'scanAddRefundBucketInfoAlone')
  for (const { goodsCode } of [chosen, scanned]) await app.handScan(goodsCode)
  await app.button('下单').tap() // opens the settlement after both codes
  release()
  const choice = app.page.locator('.van-action-sheet')
  await choice.getByText(chosen.packs[0].unit, { exact: true }).tap()
  await choice.getByText('选购').tap()
  await choice.getByText(scanned.goodsName).waitFor() // the second code waits for the choice
  await app.page.goBack()
  await app.button('提交退货单').waitFor()
  await app.page.goBack()
  const quantity = card(app, chosen).locator('.step-input input')
  await enterText(quantity, '2.5')
  await app.pause()
  await card(app, chosen).getByLabel('减少').tap()
  await enterText(card(app, chosen).locator('.price-input input'), '4')
  const lines = [
    [single.packs[0].id, 1],
    [scanned.packs[0].id, 1],
    [chosen.packs[0].id, 1.5],
  ]
  const [cart] = model.carts
  await expect.poll(() => cart.lines.map(({ packId, num }) => [packId, num])).toEqual(lines)
  await expect.poll(() => cart.lines[2].price).toBe(4)
  expect(cart).toMatchObject({ type: 2, partnerId: customer.id, warehouseId: warehouse.id })
})

test.for(modes)('a submitted return can be printed: %s', async (mode, { app }) => {
  const { customers, warehouses, refunds, goods } = app.office.model
  await open(app, mode, 'returnShopCart', 2)
  await app.button('去下单').tap()
  await app.text('￥6.00').waitFor()
  await app.screen.getByPlaceholder('请输入退货备注').fill('包装破损')
  await app.button('提交退货单').tap()
  await app.button('确定').tap()
  await app.text('退货单提交成功').waitFor()
  const [{ packs }] = goods
  expect(refunds.at(-1)).toMatchObject({
    customerId: customers[0].id,
    warehouseId: warehouses[0].id,
    status: 1,
    remark: '包装破损',
    lines: [{ packId: packs[0].id, num: 3, price: 2 }],
  })
  const [{ refundGoodsList }] = app.sent(createApis[mode])
  expect(refundGoodsList).toMatchObject([{ unitNo: packs[0].unit, unitFactor: '1' }])

  await app.button('打印单据').tap()
  await app.page.waitForURL(/blueToothPrint/)
  await app.button('确定').tap() // the browser has no Bluetooth
  await app.page.goBack()
  await app.button('返回').tap()
  await app.text('暂无相关数据').waitFor()
  await app.text(customers[0].businessName).waitFor()
})

test('a price that is typed while a scanned code waits doesn’t undo the scan', async ({ app }) => {
  await open(app, 'alone', 'returnGoodsByCustomer', 2)
  const { carts, goods } = app.office.model
  goods[0].isRefund = true
  const row = card(app, goods[0])
  await row.waitFor()
  await app.loaded()
  const release = app.holdReplies('getWarehouseListInfo')
  await app.takeCall() // the code waits until the warehouse is checked again
  await app.handScan(goods[0].barcode)
  await row.locator('.price-input input').tap()
  await app.page.keyboard.type('9')
  release()
  await expect.poll(() => app.sent('scanAddRefundBucketInfoAlone').length).toBe(1)
  await app.page.keyboard.press('Enter')
  await expect.poll(() => row.locator('.step-input input').inputValue()).toBe('4')
  expect(carts[0].lines).toMatchObject([{ num: 4, price: 9 }])
})

test('an unchanged remark isn’t saved again, even if it couldn’t be typed', async ({ app }) => {
  const { customers, goods, remarks, warehouses } = app.office.model
  const remark = '①开箱检查后再收'.repeat(4)
  remarks[[customers[0].id, goods[0].id, 2, warehouses[0].no].join()] = remark
  await open(app, 'dock', 'returnGoodsByCustomer', 2)
  const box = app.screen.locator('textarea')
  await box.tap()
  await app.text('代客退货').tap()
  await app.pause()
  expect([await box.inputValue(), app.sent('addGoodsRemarkInfoDock')]).toEqual([remark, []])
})

test('a return with a total of 0 can be suspended, but not submitted', async ({ app }) => {
  await open(app, 'alone', 'returnGoodsByCustomer', 0)
  await app.text('￥0.00').waitFor()
  await app.button('下单').tap()
  await app.toast('总价格不能为0')
  await app.button('添加商品').tap()
  await app.button('退货清单').tap()
  await app.button('去下单').tap()
  await app.button('提交退货单').tap()
  await app.toast('退货金额不能为0')
  await app.pause()
  await app.button('暂存').tap()
  await app.button('确定').tap()
  await app.text('退货单提交成功').waitFor()
  expect(app.office.model.refunds.at(-1)).toMatchObject({ status: 5 })
  expect(app.sent('addRefundOrderAlone')).toMatchObject([{ type: '1', paymentAccountId: '501' }])
})

test('a return is created only once, even if the response is lost', async ({ app }) => {
  const { refunds } = app.office.model
  const before = refunds.length
  await open(app, 'alone', 'returnShopCart', 2)
  await app.button('去下单').tap()
  await app.loseAnswer('addRefundOrderAlone')
  await app.button('提交退货单').tap()
  await app.button('确定').tap()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').tap()
  await app.text('共0种，0件').waitFor()
  await app.button('暂存').tap()
  await app.toast('请选择商品')
  expect(refunds.length).toBe(before + 1)
})

test('some companies start every return with their return warehouse; the user can choose another one', async ({
  app,
}) => {
  const { users, warehouses, goods } = app.office.model
  const [, current, returnWarehouse, chosen] = warehouses
  for (const user of users) user.companyId = '100853'
  let release = () => {}
  app.office.reply('getWarehouseListInfo', ({ isFirstRefundWarehouse }) => {
    const list = [returnWarehouse, current, chosen].map(({ id, name }) => ({ id, warehouseName: name }))
    return isFirstRefundWarehouse ? new Promise((resolve) => (release = () => resolve(list))) : list
  })
  await app.open(
    '/pages/order/saleReturnGoods_alone/returnGoodsByCustomer',
    {},
    {
      selectCustomerReturn: app.office.model.customers[0],
      selectBranch: { id: current.id, warehouseName: current.name },
    },
  )
  await app.scan(goods[0].barcode)
  await app.pause()
  release()
  // The scanned goods wait until the return warehouse is known.
  await expect
    .poll(() => app.sent('scanAddRefundBucketInfoAlone'))
    .toMatchObject([{ warehouseId: String(returnWarehouse.id) }])
  await app.text(returnWarehouse.name).tap()
  await app.text(chosen.name).tap()
  await app.button('确定').tap()
  await app.text(chosen.name).waitFor()
  await expect.poll(() => app.sent('getWarehouseListInfo').length).toBe(3)
  await app.button('添加商品').tap()
  await app.pause()
  release()
  await app.text('选择商品').waitFor()
  await expect.poll(() => app.sent('getValetReturnGoodsInfoAlone')).toMatchObject([{ warehouseId: String(chosen.id) }])
})

test('goods can be added to a return that is being edited', async ({ app }) => {
  const { goods, customers, warehouses } = app.office.model
  const several = goods.find(
    ({ packs, isSpecification, isRefund }) => packs.length === 2 && !isSpecification && isRefund,
  )!
  const [bottle, crate] = several.packs
  const gift = { id: 1, packId: bottle.id, goodsNum: 1, goodsPrice: 0, goodsType: 6 }
  const removed = { id: 2, packId: bottle.id, goodsNum: 0, goodsPrice: 2, goodsType: 0, hiddenItem: true }
  await app.open(
    '/pages/order/saleReturnGoods_alone/chooseReturnGoodsList',
    {},
    {
      refundGoodsOperType: 2,
      refundGoodsOrderDetailInfo: {
        orderInfo: { userId: customers[1].id, warehouseId: warehouses[1].id },
        goodsInfo: [{ goodsId: several.id, zqRefundGoodsList: [gift, removed] }],
      },
    },
  )
  await card(app, several).getByText('选规格').tap()
  const quantities = app.page.locator('.unit-sheet .step-input input')
  await enterText(quantities.nth(0), '2')
  await enterText(quantities.nth(1), '1.5')
  await app.page.locator('.unit-sheet .van-popup__close-icon').tap()
  await app.button('确认').tap()
  await app.toast('添加成功')
  const { goodsInfo } = await app.stored('refundGoodsOrderDetailInfo')
  expect(goodsInfo[0].zqRefundGoodsList).toMatchObject([
    gift,
    { id: 2, goodsNum: 2, hiddenItem: false },
    { packId: crate.id, goodsNum: 1.5, unitFactor: crate.factor },
  ])
  expect(goodsInfo[0].zqRefundGoodsList[2].id).toBeUndefined()
  expect(app.sent('getValetReturnGoodsInfoAlone')[0]).toMatchObject({ userId: String(customers[1].id) })
  expect(app.sent('changeRefundBucketInfoAlone')).toEqual([])
})
