import type { Locator } from 'playwright-core'
import { totalsOf } from '../backoffice/model/carts.ts'
import { type Goods, stockOf } from '../backoffice/model/goods.ts'
import { type App, expect, test } from './app.ts'

const folders = { dock: '/pages/customer/customerInfo', alone: '/pages/customer/customerInfo_alone' } as const
const warehouses = { dock: { branchNo: '0001', branchName: '总仓' }, alone: { id: 201, warehouseName: '总仓' } }
type Mode = keyof typeof folders
const modes: Mode[] = ['dock', 'alone']

const open = (app: App, mode: Mode, screen: 'chooseGoodsList' | 'scanGoods', query = {}, records = {}) =>
  app.open(`${folders[mode]}/${screen}`, query, {
    selectCustomer: app.office.model.customers[0],
    selectBranchOrder: warehouses[mode],
    ...records,
  })

/** Goods of the usual kind, with enough in stock. */
const findGoods = ({ office }: App, wanted: (goods: Goods) => boolean) =>
  office.model.goods.find(
    (goods) =>
      goods.isShelve &&
      !goods.activity &&
      !goods.supportNegative &&
      goods.lessFlag === 1 &&
      stockOf(goods, 201) > 200 &&
      wanted(goods),
  )!
const isSold = (units: number) => (goods: Goods) => goods.packs.length === units && !goods.isSpecification

const box = (app: App) => app.screen.getByPlaceholder('输入商品名称/条码/货号')
async function search(app: App, text: string) {
  await box(app).fill(text)
  await box(app).press('Enter')
}
const card = (app: App, { barcode }: Goods) => app.screen.locator('.card', { hasText: barcode })

/** Taps in quick succession count as one. */
const pause = ({ page }: App) => page.waitForTimeout(350)

async function type(input: Locator, text: string) {
  await input.fill(text)
  await input.press('Enter')
}

const cartOf = ({ office }: App) => office.model.carts[0]
const held = (app: App) => cartOf(app).lines.map(({ packId, num, donateNum, price }) => [packId, num, donateNum, price])

async function showsTotals(app: App) {
  const { totalAmount, typeCount, totalNum } = totalsOf(cartOf(app))
  await app.text(`￥${totalAmount}`).waitFor()
  await app.text(`共${typeCount}种${totalNum}件`).waitFor()
}

test.for(modes)('goods are found and put into the cart of a valet order: %s', async (mode, { app }) => {
  const changes = () =>
    app.sent(mode === 'dock' ? 'updateNewValetOrderBucketNum' : 'updateValetOrderBucketInfoAlone').length
  const single = findGoods(app, isSold(1))
  const [{ id: packId }] = single.packs
  await open(app, mode, 'chooseGoodsList')
  await search(app, single.goodsCode)
  const row = card(app, single)
  const quantity = row.locator('.step-input input')
  await row.getByLabel('增加').click()
  await expect.poll(() => changes()).toBe(1)
  await showsTotals(app)

  await type(quantity, '7')
  await expect.poll(() => held(app)[0].slice(0, 3)).toEqual([packId, 7, 0])
  await type(quantity, '99999')
  await app.toast('超出库存，无法添加')
  await expect.poll(() => quantity.inputValue()).toBe('7')
  await type(quantity, '')
  await expect.poll(() => quantity.inputValue()).toBe('7')
  await type(row.locator('.price-input input'), '3.5')
  await expect.poll(() => held(app)).toEqual([[packId, 7, 0, 3.5]])
  await showsTotals(app)
  expect(changes()).toBe(3)

  const several = findGoods(app, isSold(2))
  await search(app, several.packs[0].barcode)
  let units = card(app, several)
  if (mode === 'dock') {
    await app.text('选规格').click()
    units = app.page.locator('.unit-sheet')
  }
  const larger = units.locator('.unit').nth(1)
  await pause(app)
  await larger.getByLabel('增加').click()
  await type(larger.getByLabel('赠送数量'), '2')
  await expect.poll(() => held(app)[1]?.slice(0, 3)).toEqual([several.packs[1].id, 1, 2])
  if (mode === 'dock') {
    const { x, y } = (await box(app).boundingBox())!
    await app.page.touchscreen.tap(x, y) // beside the sheet, on the way to the next goods
    await units.waitFor({ state: 'hidden' })
    expect(await box(app).evaluate((input) => input === document.activeElement)).toBe(true)
    await app.text('3').waitFor()
  }
  await showsTotals(app)

  await app.text('订货清单').click()
  await card(app, several).getByLabel('删除').click()
  await app.button('确定').click()
  await app.toast('删除成功！')
  await app.page.locator('.van-dialog').waitFor({ state: 'hidden' })
  await app.page.goBack()
  await showsTotals(app)
  const { packs } = several
  const left = stockOf(several, 201)
  const [whole, rest] = [Math.floor(left / packs[1].factor), left % packs[1].factor]
  await card(app, several)
    .getByText(`库存:${whole}${packs[1].unit}${rest ? `余${rest}${packs[0].unit}` : ''}`)
    .waitFor()
})

test('the list follows its filter, and the class that was chosen stays', async ({ app }) => {
  const { classes, brands, goodsTags } = app.office.model
  const [drinks] = classes
  const lastSearch = () => app.sent('getNewValetOrderGoodsInfoList').at(-1)
  await open(app, 'dock', 'chooseGoodsList')
  await app.text('促销').click()
  await expect
    .poll(lastSearch)
    .toMatchObject({ secondSelect: '2', shelveType: '1', goodsTypeId: '', goodsPromoIds: '' })

  await app.button('筛选').click()
  await app.text('选择分类').click()
  await app.page.getByRole('radio', { name: drinks.name }).click()
  await app.button('确定').click()
  await app.text(drinks.name).click()
  await app.page.locator('.van-overlay:visible').click({ position: { x: 10, y: 300 } })
  await app.text('选择品牌').click()
  await app.button(brands[0].label).click()
  await app.button('确定').click()
  await app.text(goodsTags[1].goodsPromoName).click()
  await app.text(goodsTags[0].goodsPromoName).click()
  await app.text('全部').click()
  await app.button('确定').click()
  await expect.poll(lastSearch).toMatchObject({
    secondSelect: '2',
    shelveType: '0',
    goodsTypeId: String(drinks.id),
    goodsPromoIds: '321,322',
    goodsBrandCode: brands[0].typeNo,
  })

  await app.button('筛选').click()
  await app.button('重置').click()
  await expect
    .poll(lastSearch)
    .toMatchObject({ shelveType: '1', goodsTypeId: '', goodsPromoIds: '', goodsBrandCode: '' })
})

test('standalone goods by class, the dearest first; the stock of specifications is known after a return', async ({
  app,
}) => {
  const { classes, customers } = app.office.model
  const household = classes.find(({ name }) => name === '日用百货')!
  const lastSearch = () => app.sent('getValetOrderGoodsInfoAlone').at(-1)
  await open(app, 'alone', 'chooseGoodsList', { orderGoodsOperType: 1 })
  await app.text('商品分类').click()
  await app.page.getByRole('radio', { name: household.name }).click()
  await app.button('确定').click()
  await app.button('筛选').click()
  await app.text('从高到低↓').click()
  await app.text('从低到高↑').click()
  await app.screen.getByText('从高到低↓').last().click()
  await app.button('确定').click()
  await expect.poll(lastSearch).toMatchObject({
    userId: String(customers[0].id),
    goodsTypeId: String(household.id),
    sortByPrice: 'DESC',
    sortBySaleNum: 'ASC',
  })

  const towel = findGoods(app, ({ isSpecification }) => isSpecification)
  await search(app, towel.goodsCode)
  const stock = stockOf(towel, 201)
  await card(app, towel).getByText(`库存:${stock} `).waitFor()
  await app.text('订货清单').click()
  await app.text('暂无相关数据').waitFor()
  await app.page.goBack()
  await app.text('选规格').click()
  await app.page.locator('.unit-sheet').getByLabel('增加').first().click()
  await card(app, towel)
    .getByText(`库存:${stock - 1} `)
    .waitFor()
})

test('goods are added to an order that is being edited, also in units that it lacks', async ({ app }) => {
  const several = findGoods(app, isSold(2))
  const single = findGoods(app, isSold(1))
  const [bottle, crate] = several.packs
  const { customers } = app.office.model
  const line = { packId: bottle.id, goodsNum: 3, goodsPrice: 2 }
  const orderGoodsOrderDetailInfo = {
    orderInfo: { userId: customers[1].id, warehouseId: 202 },
    goodsInfo: [{ goodsId: several.id, orderGoodsInfoResDTOS: [{ ...line, goodsType: 6 }, line] }],
  }
  await open(app, 'alone', 'chooseGoodsList', { orderGoodsOperType: 2 }, { orderGoodsOrderDetailInfo })
  await app.text('￥12.00').waitFor()
  await app.button('确认').click()
  await app.toast('请先选择商品')

  await search(app, several.goodsCode)
  const units = card(app, several).locator('.unit')
  await type(units.nth(0).locator('input').last(), '2')
  await type(units.nth(1).locator('input').last(), '1')
  await search(app, single.goodsCode)
  await card(app, single).getByLabel('增加').click()
  await app.page.goBack()
  await app.button('取消').click()
  await app.button('确认').click()
  await app.toast('添加成功')

  const { goodsInfo } = await app.stored('orderGoodsOrderDetailInfo')
  const lines = goodsInfo.map((goods: (typeof goodsInfo)[number]) =>
    goods.orderGoodsInfoResDTOS.map(({ packId, goodsNum }: typeof line) => [packId, goodsNum]),
  )
  expect(lines).toEqual([
    [
      [bottle.id, 3],
      [bottle.id, 5],
      [crate.id, 1],
    ],
    [[single.packs[0].id, 1]],
  ])
  expect(app.sent('getValetOrderGoodsInfoAlone')[0]).toMatchObject({
    userId: String(customers[1].id),
    warehouseId: '202',
  })
  expect(app.office.model.carts.flatMap((cart) => cart.lines)).toEqual([])
  await card(app, single).getByLabel('减少').waitFor({ state: 'detached' })
})

test.for(modes)('codes are scanned into the cart: %s', async (mode, { app }) => {
  const known = findGoods(app, isSold(1))
  const several = findGoods(app, isSold(2))
  await open(app, mode, 'scanGoods')
  await app.text(/请扫码或输入条码添加/).waitFor()
  await expect.poll(() => box(app).evaluate((input) => input === document.activeElement)).toBe(true)

  await app.page.keyboard.type('6900000000000')
  await app.page.keyboard.press('Enter')
  await app.toast('没有找到该商品')
  await expect.poll(() => box(app).inputValue()).toBe('')

  await app.page.keyboard.insertText(known.barcode)
  const row = card(app, known)
  await row.waitFor()
  await row.getByLabel('增加').click()
  await expect.poll(() => held(app)[0].slice(0, 2)).toEqual([known.packs[0].id, 2])

  await expect.poll(() => box(app).evaluate((input) => input === document.activeElement)).toBe(true)
  await app.page.keyboard.insertText(several.goodsCode)
  await app.button('确定').click()
  await app.toast('请先选择商品')
  await app.button(`${several.goodsName} 规格：${several.packs[1].unit}`).click()
  await pause(app)
  await app.button('确定').click()
  await expect.poll(() => held(app)[1]?.slice(0, 2)).toEqual([several.packs[1].id, 1])
  await card(app, { ...several, barcode: several.packs[1].barcode }).waitFor()

  await type(row.locator('.step-input input'), '0')
  await row.waitFor({ state: 'detached' })
  expect(held(app)[0][1]).toBe(0)
})
