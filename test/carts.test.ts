import type { Locator } from 'playwright-core'
import type { Goods } from '../backoffice/model/goods.ts'
import { type App, expect, test } from './app.ts'

/** Every answer comes late, as it does where the network is bad. */
const slowDown = ({ page }: App) =>
  page.route(
    (url) => url.pathname.startsWith('/zq/'),
    async (route) => {
      const response = await route.fetch()
      await new Promise((resolve) => setTimeout(resolve, 700))
      await route.fulfill({ response }).catch(() => {}) // the test may have ended
    },
  )

const kinds = {
  order: { type: 1, home: '/pages/customer/customerInfo/valetOrder_dock' },
  return: { type: 2, home: '/pages/order/saleReturnGoods_alone/returnGoodsByCustomer' },
  purchase: { type: 3, home: '/pages/order/purchaseOrder_alone/supplierBuck' },
  stockIn: { type: 3, stockInType: 1, home: '/pages/order/warehouseOrder/addWarehouseOrder' },
} as const

/** Opens a cart that holds 3 each of two goods, for 15 each, whatever they usually cost. */
async function open(app: App, kind: keyof typeof kinds) {
  const { carts, customers, goods, suppliers, users, warehouses } = app.office.model
  const { home, ...cart } = kinds[kind]
  const [customer] = customers
  const [supplier] = suppliers
  const [{ id, no: branchNo, name }] = warehouses
  const sold = goods
    .filter(({ packs, lessFlag, activity, isShelve }) => !packs[1] && lessFlag === 1 && !activity && isShelve)
    .filter(({ packs, supplierId }) => packs[0].stock[id] > 50 && (cart.type < 3 || supplierId === supplier.id))
    .slice(0, 2)
  const none = { activityNum: 0, activityPrice: 0, donateNum: 0 }
  const lines = sold.map(({ id: goodsId, packs }) => ({ goodsId, packId: packs[0].id, num: 3, price: 15, ...none }))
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
  await card(app, sold[1]).waitFor()
  await slowDown(app)
  return { sold, lines, home }
}

/** Changes of a valet order arrive, but their answers wait until the function is called that this gives. */
function holdBack({ office }: App) {
  let answer = () => {}
  const late = new Promise<void>((resolve) => {
    answer = resolve
  })
  office.reply('updateNewValetOrderBucketNum', async (_, __, usual) => {
    const data = usual()
    await late
    return data
  })
  return answer
}

const card = (app: App, { barcode }: Goods) => app.screen.locator('.card', { hasText: barcode })
const quantity = (within: Locator) => within.locator('.step-input input')
/** Taps in quick succession count as one. */
const pause = ({ page }: App) => page.waitForTimeout(350)

test.for(Object.keys(kinds) as (keyof typeof kinds)[])(
  'what is typed just before a way back is ordered, at the price that was agreed on: %s',
  async (kind, { app }) => {
    const { sold, lines } = await open(app, kind)
    await app.button('添加商品').tap()
    const search = app.screen.getByPlaceholder('输入商品名称/条码/货号')
    await search.fill(sold[0].goodsCode)
    await search.press('Enter')
    await quantity(card(app, sold[0])).fill('12')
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

test('every tap counts while others are on their way, and a quantity goes out with the price typed beside it', async ({
  app,
}) => {
  const { sold, lines } = await open(app, 'order')
  const [first, second] = sold.map((goods) => card(app, goods))
  const answer = holdBack(app)
  await first.getByLabel('增加').tap()
  await pause(app)
  await second.getByLabel('增加').tap()
  await pause(app)
  await first.getByLabel('增加').tap()
  await pause(app)
  await first.getByLabel('增加').tap()
  expect(await Promise.all([first, second].map((one) => quantity(one).inputValue()))).toEqual(['6', '4'])
  answer()
  await app.takeCall() // the screen is read again
  await second.locator('.price-input input').fill('9')
  await quantity(second).fill('20')
  await pause(app)
  await second.getByLabel('增加').tap()
  await expect
    .poll(() => lines)
    .toMatchObject([
      { num: 6, price: 15 },
      { num: 21, price: 9 },
    ])
  await app.text('￥279.00').waitFor()
  const changes = app.sent('updateNewValetOrderBucketNum').filter(({ goodsId }) => goodsId === String(sold[0].id))
  expect(changes.map(({ goodsNum }) => goodsNum)).toEqual(['4', '6']) // taps that wait go out together
})

test('who has been elsewhere meanwhile is not led to the settlement any more', async ({ app }) => {
  const { sold, lines, home } = await open(app, 'purchase')
  await quantity(card(app, sold[0])).fill('8')
  await app.button('下单').tap()
  await app.button('添加商品').tap()
  await app.text('选择商品').waitFor()
  await app.page.goBack()
  await app.text('￥165.00').waitFor()
  await app.page.waitForTimeout(1500)
  expect(app.page.url()).toContain(home)
  expect(lines[0].num).toBe(8)
})

test('what has been sold goes into no other cart', async ({ app }) => {
  const { sold, lines } = await open(app, 'order')
  await app.button('下单').tap()
  await app.button('提交订单').tap()
  await app.button('确定').tap()
  await app.text('订单提交成功').waitFor()
  await app.page.goBack()
  await pause(app)
  await card(app, sold[0]).getByLabel('增加').tap({ force: true })
  await card(app, sold[0]).waitFor({ state: 'detached' })
  expect(app.sent('updateNewValetOrderBucketNum')).toEqual([])
  expect(lines).toMatchObject([{ num: 3 }, { num: 3 }])
})

test('a late change stays with its customer, and so do his totals', async ({ app }) => {
  const { sold, lines } = await open(app, 'order')
  const { carts, customers } = app.office.model
  const answer = holdBack(app)
  await quantity(card(app, sold[0])).fill('8')
  await app.text('选择客户').tap()
  await app.text(customers[1].businessName).tap()
  await app.button('确定').tap()
  await app.text('￥0.00').waitFor()
  const counted = app.page.waitForResponse('**/getNewValetOrderBucketListSummary')
  answer()
  await counted
  await pause(app)
  expect(await app.text('￥0.00').isVisible()).toBe(true)
  expect(lines[0].num).toBe(8)
  expect(carts.at(-1)).toMatchObject({ partnerId: customers[1].id, lines: [] })
  expect(await card(app, sold[0]).count()).toBe(0)
})

test('a quantity whose answers got lost takes no tap until it has been read again, which a tap does', async ({
  app,
}) => {
  const { sold, lines } = await open(app, 'order')
  const [first, second] = sold.map((goods) => card(app, goods))
  await quantity(first).fill('8')
  await app.takeCall() // the cart is to be read after the change
  await expect.poll(() => lines[0].num).toBe(8)
  await app.loseAnswer('updateNewValetOrderBucketNum')
  await app.loseAnswer('getNewValetOrderBucketList')
  await quantity(second).fill('54')
  await quantity(second).press('Enter')
  await app.button('重试').waitFor()
  await pause(app)
  await second.getByLabel('增加').tap({ force: true })
  await expect.poll(() => quantity(second).inputValue()).toBe('54')
  expect(lines[1].num).toBe(54)
})

test('codes may come faster than answers, also while the user chooses among goods with the same one', async ({
  app,
}) => {
  const { sold, lines } = await open(app, 'order')
  const shared = app.office.model.goods.find(({ packs, isSpecification }) => packs[1] && !isSpecification)!
  await app.button('扫码录入').tap()
  await quantity(card(app, sold[0])).waitFor()
  for (const code of [sold[0].barcode, shared.goodsCode, sold[1].barcode, sold[0].barcode]) {
    await app.page.keyboard.type(code)
    await app.page.keyboard.press('Enter')
  }
  await app.button(`${shared.goodsName} 规格：${shared.packs[1].unit}`).tap()
  await app.button('确定').tap()
  await expect
    .poll(() => lines.map(({ packId, num }) => [packId, num]))
    .toEqual([
      [sold[0].packs[0].id, 5],
      [sold[1].packs[0].id, 4],
      [shared.packs[1].id, 1],
    ])
})
