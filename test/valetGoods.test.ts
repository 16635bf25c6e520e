import { totalsOf } from '../backoffice/model/carts.ts'
import { type Goods, stockOf } from '../backoffice/model/goods.ts'
import { type App, delay, enterText, expect, test } from './app.ts'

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

/** Finds goods without special rules and with enough stock. */
const findGoods = ({ office }: App, matches: (goods: Goods) => boolean) =>
  office.model.goods.find(
    (goods) =>
      goods.isShelve &&
      !goods.activity &&
      !goods.supportNegative &&
      goods.lessFlag === 1 &&
      stockOf(goods, 201) > 200 &&
      matches(goods),
  )!
const hasUnits = (units: number) => (goods: Goods) => goods.packs.length === units && !goods.isSpecification

const searchInput = (app: App) => app.screen.getByPlaceholder('输入商品名称/条码/货号')
const card = (app: App, { barcode }: Goods) => app.screen.locator('.card', { hasText: barcode })

const cartOf = ({ office }: App) => office.model.carts[0]
const cartLines = (app: App) =>
  cartOf(app).lines.map(({ packId, num, donateNum, price }) => [packId, num, donateNum, price])

async function expectTotals(app: App) {
  const { totalAmount, typeCount, totalNum } = totalsOf(cartOf(app))
  await app.text(`￥${totalAmount}`).waitFor()
  await app.text(`共${typeCount}种${totalNum}件`).waitFor()
}

test.for(modes)('salesmen can find goods and add them to the cart of a customer: %s', async (mode, { app }) => {
  const changes = () =>
    app.sent(mode === 'dock' ? 'updateNewValetOrderBucketNum' : 'updateValetOrderBucketInfoAlone').length
  const single = findGoods(app, hasUnits(1))
  const [{ id: packId }] = single.packs
  await open(app, mode, 'chooseGoodsList')
  await app.searchGoods(single.goodsCode)
  const row = card(app, single)
  const quantity = row.locator('.step-input input')
  await row.getByLabel('增加').click()
  await expect.poll(() => changes()).toBe(1)
  await expectTotals(app)

  await enterText(quantity, '7')
  await expect.poll(() => cartLines(app)[0].slice(0, 3)).toEqual([packId, 7, 0])
  await enterText(quantity, '99999')
  await app.toast('超出库存，无法添加')
  await expect.poll(() => quantity.inputValue()).toBe('7')
  await enterText(quantity, '')
  await expect.poll(() => quantity.inputValue()).toBe('7')
  await enterText(row.locator('.price-input input'), '3.5')
  await expect.poll(() => cartLines(app)).toEqual([[packId, 7, 0, 3.5]])
  await expectTotals(app)
  expect(changes()).toBe(3)

  const several = findGoods(app, hasUnits(2))
  await app.searchGoods(several.packs[0].barcode)
  let units = card(app, several)
  if (mode === 'dock') {
    await app.text('选规格').click()
    units = app.page.locator('.unit-sheet')
  }
  const larger = units.locator('.unit').nth(1)
  await enterText(larger.locator('.price-input input'), '9')
  await enterText(larger.getByLabel('赠送数量'), '2')
  await expect.poll(() => cartLines(app)[1]?.slice(0, 3)).toEqual([several.packs[1].id, 0, 2])
  await app.pause()
  await larger.getByLabel('增加').click()
  await expect.poll(() => cartLines(app)[1]).toEqual([several.packs[1].id, 1, 2, 9])
  if (mode === 'dock') {
    const { x, y } = (await searchInput(app).boundingBox())!
    await app.page.touchscreen.tap(x, y) // next to the sheet: closes it and focuses the search input
    await units.waitFor({ state: 'hidden' })
    expect(await searchInput(app).evaluate((input) => input === document.activeElement)).toBe(true)
    await app.text('3').waitFor()
  }
  await expectTotals(app)

  await app.text('订货清单').click()
  await card(app, several).getByLabel('删除').click()
  await app.button('确定').click()
  await app.toast('删除成功！')
  await app.page.locator('.van-dialog').waitFor({ state: 'hidden' })
  await app.page.goBack()
  await expectTotals(app)
  const { packs } = several
  const left = stockOf(several, 201)
  const [whole, rest] = [Math.floor(left / packs[1].factor), left % packs[1].factor]
  await card(app, several)
    .getByText(`库存:${whole}${packs[1].unit}${rest ? `余${rest}${packs[0].unit}` : ''}`)
    .waitFor()
})

test('goods can be filtered by class, brand and tags; closing the class drawer keeps the class', async ({ app }) => {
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

test('standalone goods can be filtered by class and sorted by price; their stock stays correct after going back', async ({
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
  await app.searchGoods(towel.goodsCode)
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

test('goods can be added to an edited order, also in new units', async ({ app }) => {
  const several = findGoods(app, hasUnits(2))
  const single = findGoods(app, hasUnits(1))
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

  await app.searchGoods(several.goodsCode)
  const units = card(app, several).locator('.unit')
  await enterText(units.nth(0).locator('input').last(), '2')
  await enterText(units.nth(1).locator('input').last(), '1')
  await app.searchGoods(single.goodsCode)
  await card(app, single).getByLabel('增加').click()
  await card(app, single).locator('.step-input input').fill('99999')
  await app.button('确认').click() // adds nothing: the quantity is refused
  await app.toast('超出库存，无法添加')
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

test('a hand scanner starts a new search, wherever the focus is, and leaves typed quantities alone', async ({
  app,
}) => {
  const scan = (code: string) => app.handScan(code, { 0: 400, 1: 200, 5: 200 }) // with pauses, as on a busy phone
  const single = findGoods(app, hasUnits(1))
  const several = findGoods(app, hasUnits(2))
  const [{ id: packId }] = single.packs
  await open(app, 'dock', 'chooseGoodsList')
  await app.text('选规格').waitFor()
  await scan(single.barcode)
  const row = card(app, single)
  await row.getByLabel('增加').click()

  const quantity = row.locator('.step-input input')
  await quantity.focus()
  await app.page.keyboard.type('5')
  await scan(several.barcode)
  await expect.poll(() => cartLines(app)[0].slice(0, 2)).toEqual([packId, 5])
  expect(await searchInput(app).inputValue()).toBe(several.barcode)

  await card(app, several).getByText('选规格').click()
  const larger = app.page.locator('.unit-sheet .unit').nth(1).locator('.step-input input')
  await larger.focus()
  await app.page.keyboard.type('3')
  await larger.evaluate((input: HTMLInputElement) => input.setSelectionRange(0, 0)) // after another tap
  await scan(single.barcode)
  await expect.poll(() => cartLines(app)[1]?.slice(0, 2)).toEqual([several.packs[1].id, 3])
  expect(await searchInput(app).inputValue()).toBe(several.barcode) // the code waits until the sheet has closed
  await app.page.goBack()
  await quantity.focus()
  await app.page.keyboard.type('0123\n', { delay: 80 }) // fast, but typed by hand
  await expect.poll(() => cartLines(app)[0].slice(0, 2)).toEqual([packId, 123])
})

test.for(modes)('scanned codes are added to the cart: %s', async (mode, { app }) => {
  const single = findGoods(app, hasUnits(1))
  const several = findGoods(app, hasUnits(2))
  await open(app, mode, 'scanGoods')
  await app.text(/请扫码或输入条码添加/).waitFor()
  await expect.poll(() => searchInput(app).evaluate((input) => input === document.activeElement)).toBe(true)

  await app.page.keyboard.type('6900000000000')
  await app.page.keyboard.press('Enter')
  await app.toast('没有找到该商品')
  await expect.poll(() => searchInput(app).inputValue()).toBe('')

  await app.page.keyboard.insertText(single.barcode)
  const row = card(app, single)
  await row.waitFor()
  await row.getByLabel('增加').click()
  await expect.poll(() => cartLines(app)[0].slice(0, 2)).toEqual([single.packs[0].id, 2])

  await expect.poll(() => searchInput(app).evaluate((input) => input === document.activeElement)).toBe(true)
  await app.page.keyboard.insertText(several.goodsCode)
  await app.button('确定').click()
  await app.toast('请先选择商品')
  await app.button(`${several.goodsName} 规格：${several.packs[1].unit}`).click()
  await app.pause()
  await app.button('确定').click()
  await expect.poll(() => cartLines(app)[1]?.slice(0, 2)).toEqual([several.packs[1].id, 1])
  await card(app, { ...several, barcode: several.packs[1].barcode }).waitFor()

  await enterText(row.locator('.step-input input'), '0')
  await row.waitFor({ state: 'detached' })
  expect(cartLines(app)[0][1]).toBe(0)

  const release = app.holdReplies(
    mode === 'dock' ? 'scanAddNewScanPageValetOrderBucket' : 'scanAddValetOrderBucketAlone',
  )
  await searchInput(app).focus()
  await app.page.keyboard.type('6900000000000\n')
  await app.button('提交订单').click() // while the code is being searched
  release()
  await app.toast('没有找到该商品')
  await delay(2300)
  expect(app.page.url()).toContain('scanGoods')
  expect(await searchInput(app).evaluate((input) => input === document.activeElement)).toBe(true) // for the next code
})
