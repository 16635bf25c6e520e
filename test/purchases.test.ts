import { type CartLine, totalsOf } from '../backoffice/model/carts.ts'
import type { Goods } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, enterText, expect, lostResponse, test } from './app.ts'

const kinds = {
  dock: {
    folder: '/pages/order/purchaseOrder',
    buttons: ['下单', '去下单', '下单'],
    createApi: 'createNewPurchaseWarehousingOrder',
    changeApi: 'updateNewPurchaseWarehousingBucket',
  },
  alone: {
    folder: '/pages/order/purchaseOrder_alone',
    buttons: ['下单', '去下单', '下单'],
    createApi: 'createPurchaseOrderAlone',
    changeApi: 'changePurchaseGoodsBucketInfoAlone',
  },
  refund: {
    folder: '/pages/order/purchaseRefundOrder_alone',
    buttons: ['提交退货单', '提交退货单', '确认提交'],
    createApi: 'createRefundPurchaseOrderAlone',
    changeApi: 'changeRefundPurchaseGoodsBucketInfoAlone',
  },
} as const
type Kind = keyof typeof kinds

const card = (app: App, { goodsName }: Goods) => app.screen.locator('.goods-line').filter({ hasText: goodsName })

/** A supplier with a product that is sold in one unit and another in two. */
function goodsOf({ office }: App) {
  const { goods, suppliers } = office.model
  for (const supplier of suppliers) {
    const supplierGoods = goods.filter((row) => row.supplierId === supplier.id && !row.isSpecification)
    const [single, several] = [1, 2].map((count) => supplierGoods.find(({ packs }) => packs.length === count))
    if (single && several) return { supplier, single, several }
  }
  throw new Error('no such supplier')
}

/** Opens the cart, or a later screen, with 3 of each of these goods. */
async function open(app: App, kind: Kind, screen: string, goods: Goods[], more: Partial<CartLine> = {}) {
  const { carts, suppliers, warehouses } = app.office.model
  const [{ id: warehouseId, no: warehouseNo, name: warehouseName }] = warehouses
  const { id, no, name } = suppliers.find((row) => row.id === goods[0].supplierId)!
  const lines = goods.flatMap(({ id: goodsId, packs }) =>
    packs.map(({ id: packId, inPrice: price }, index): CartLine => {
      return { goodsId, packId, num: index ? 0 : 3, price, activityNum: 0, activityPrice: 0, donateNum: 0, ...more }
    }),
  )
  const isDock = kind === 'dock'
  const [companyId, userId] = [isDock ? '100001' : '200001', app.office.model.users[0].id]
  carts.push({ type: kind === 'refund' ? 4 : 3, companyId, userId, partnerId: id, warehouseId, lines })
  const supplier = isDock ? { id, branchNo: no, branchName: name } : { id, supplierName: name }
  await app.open(
    `${kinds[kind].folder}/${screen}` as Parameters<App['open']>[0],
    {},
    {
      operType: 1,
      selectSupplier: supplier,
      outSupplierInfo: supplier,
      selectBranchSupplier: isDock
        ? { branchNo: warehouseNo, branchName: warehouseName }
        : { id: warehouseId, warehouseName },
    },
  )
  return lines
}

test.for(Object.keys(kinds) as Kind[])('goods of a supplier are found and priced: %s', async (kind, { app }) => {
  const { folder, buttons, changeApi } = kinds[kind]
  const { carts } = app.office.model
  const { supplier, single, several } = goodsOf(app)
  await app.open(`${folder}/selectSupplierInfoList`)
  await app.text(supplier.name).waitFor()
  await app.button('确定').tap()
  await app.toast('请选择供应商')
  await app.text(supplier.name).tap()
  await app.button('确定').tap()

  await app.button('添加商品').tap()
  await app.searchGoods(single.goodsName)
  await card(app, single).getByLabel('增加').tap()
  await expect.poll(() => carts[0]?.lines).toMatchObject([{ packId: single.packs[0].id, num: 1 }])
  await enterText(card(app, single).locator('.price-input input'), '12.5')
  await expect.poll(() => carts[0].lines[0].price).toBe(12.5)
  await app.page.goBack()
  await card(app, single).waitFor()

  if (kind !== 'alone') {
    await app.button('扫码录入').tap()
    await app.page.getByPlaceholder('条码').waitFor()
    await app.page.keyboard.type(several.goodsName)
    await app.page.keyboard.press('Enter')
    const choice = app.page.locator('.van-action-sheet .card').filter({ hasText: several.goodsName }).first()
    await choice.getByRole('button', { name: several.packs[1].unit, exact: true }).tap()
    await choice.getByText('选购').tap()
    await expect.poll(() => carts[0].lines[1]).toMatchObject({ packId: several.packs[1].id, num: 1 })
    expect(app.sent(changeApi).at(-1)).toMatchObject({ goodsUnit: several.packs[1].unit })
    await card(app, several).waitFor()
  }
  await app.text(`￥${totalsOf(carts[0]).totalAmount}`).waitFor()
  await app.button(buttons[0]).tap()
  await app.page.waitForURL(/supplierSettlement/)
})

test.for(Object.keys(kinds) as Kind[])(
  'a purchase is submitted with an agreed amount and printed: %s',
  async (kind, { app }) => {
    const { buttons, createApi } = kinds[kind]
    const { model } = app.office
    const { supplier, single, several } = goodsOf(app)
    const lines = await open(app, kind, 'supplierSettlement', [several, single], { num: 2 })
    model.carts[0].lines = [lines[0], lines[2], lines[1]] // in the order of entry
    const total = Number(totalsOf(model.carts[0]).totalAmount)
    const actual = app.screen.locator('.price-input input')
    await enterText(actual, '1')
    await app.text('共2种，6件').tap()
    await app.button(buttons[1]).waitFor()
    await app.page.goBack()
    await expect.poll(() => actual.inputValue()).toBe(total.toFixed(2))
    await enterText(actual, String(total - 2))
    await app.screen.getByPlaceholder('请输入备注').fill('周三前到😀')
    await app.button(buttons[2]).tap()
    await app.button('确定').tap()
    await app.text(/提交成功/).waitFor()

    const { sheetNo, ...order } = (kind === 'refund' ? model.purchaseReturns : model.purchases).at(-1)!
    expect(order).toMatchObject({ supplierId: supplier.id, remark: '周三前到', discount: 2 })
    const units = [several.packs[0], single.packs[0], several.packs[1]]
    if (kind === 'alone') expect(order.lines.map(({ packId }) => packId)).toEqual(units.map(({ id }) => id))
    expect(app.sent(createApi)).toHaveLength(1)

    await app.button('打印单据').tap()
    await app.page.waitForURL(/blueToothPrint/)
    const job = JSON.parse(new URLSearchParams(app.page.url().split('?')[1]).get('orderInfo')!)
    expect(job).toMatchObject({ type: 5, userName: supplier.name, sheetNo, totalNum: 3 })
    expect(job.orderDetail[0]).toMatchObject({ goodsName: several.goodsName, goodsNum: `2${several.packs[0].unit}` })
    await app.button('确定').tap() // the browser has no Bluetooth
    await app.page.goBack()
    await app.button('再来一单').tap()
    await app.text(supplier.name).waitFor()
    await app.text('暂无相关数据').waitFor()
  },
)

test('standalone companies see increased prices marked and can’t order without a price', async ({ app }) => {
  const { single, several } = goodsOf(app)
  const lines = await open(app, 'alone', 'supplierBuck', [single, several])
  const [line, other] = lines
  const price = card(app, single).locator('.price-input input')
  await enterText(price, '')
  await app.toast('价格不能为空！')
  expect(await price.inputValue()).toBe(line.price.toFixed(2))

  await enterText(price, '0')
  await expect.poll(() => line.price).toBe(0)
  await app.pause()
  await card(app, single).getByLabel('增加').tap()
  await app.toast('价格不能为空！')
  await enterText(card(app, single).locator('.step-input input'), '9')
  await app.toast('价格不能为空！')
  await expect.poll(() => card(app, single).locator('.step-input input').inputValue()).toBe('3')
  expect(line.num).toBe(3)

  app.office.reply('getPurchaseBucketInfoAlone', async (_params, _model, defaultReply) => {
    const cart = (await defaultReply()) as { list: { goodsPackInfoList: object[] }[] }
    const raise = (unit: object) => ({ ...unit, goodsPrice: '12.5', configOriginalInPrice: '9.5', bucketId: 5 })
    return { ...cart, list: cart.list.map((row) => ({ ...row, goodsPackInfoList: row.goodsPackInfoList.map(raise) })) }
  })
  await app.page.reload()
  await card(app, several).locator('.price-input.bad').waitFor()
  await app.button('下单').tap()
  await app.text('采购金额').waitFor()
  await app.button('下单').tap()
  const question = '当前有3个商品的采购价格高于上次采购价，已为您标红处理，是否忽略它继续下单?'
  await app.page.getByText(question).waitFor()
  expect(other.num).toBe(3)
})

test('a purchase is created only once, even if the response is lost', async ({ app }) => {
  const { single } = goodsOf(app)
  await open(app, 'alone', 'supplierSettlement', [single])
  const { purchases } = app.office.model
  const count = purchases.length
  app.office.reply('createPurchaseOrderAlone', () => {
    throw new ErrorReply(500, '仓库正在盘点')
  })
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.toast('仓库正在盘点')
  app.office.reply('createPurchaseOrderAlone')

  await app.loseAnswer('createPurchaseOrderAlone')
  await app.pause()
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.page.getByText(lostResponse).waitFor()
  await app.page.goBack()
  await app.text('共0种，0件').waitFor()
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.toast('请选择商品')
  expect(purchases).toHaveLength(count + 1)
})

test('a connected purchase is not submitted if its cart has changed on another phone', async ({ app }) => {
  const { single } = goodsOf(app)
  const [line] = await open(app, 'dock', 'supplierSettlement', [single])
  await app.text('共1种，3件').waitFor()
  line.num = 30
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.toast('商品已有变化，请核对后再提交')
  await app.text('共1种，30件').waitFor()
  expect(app.sent('createNewPurchaseWarehousingOrder')).toEqual([])
})

test('goods of other suppliers are added to the cart of the selected supplier, too', async ({ app }) => {
  const { single, supplier } = goodsOf(app)
  const { suppliers, goods, carts } = app.office.model
  const other = goods.find((row) => row.supplierId !== supplier.id && row.packs.length === 1)!
  await open(app, 'alone', 'supplierShopCart', [single])
  await app.page.evaluate(() => localStorage.removeItem('outSupplierInfo'))
  await app.button('继续添加').tap()
  await app.button('筛选').tap()
  await app.text(suppliers.find(({ id }) => id === other.supplierId)!.name).tap()
  await app.button('确定').tap()
  await card(app, other).getByLabel('增加').tap()
  await expect.poll(() => carts[0].lines.at(-1)).toMatchObject({ packId: other.packs[0].id, num: 1 })
  await app.page.goBack()
  await card(app, other).waitFor()

  // Changes in the list of the cart appear on the screen below.
  await app.button('继续添加').tap()
  const count = card(app, single).locator('.step-input input')
  await app.searchGoods(single.goodsName)
  await expect.poll(() => count.inputValue()).toBe('3')
  await app.button('进货清单').tap()
  await enterText(count, '8')
  await expect.poll(() => carts[0].lines[0].num).toBe(8)
  await app.page.goBack()
  await expect.poll(() => count.inputValue()).toBe('8')
})

test('in a connected purchase, quantity 0 is refused on the entry screen and removes the goods in the cart list', async ({
  app,
}) => {
  const { single } = goodsOf(app)
  const [line] = await open(app, 'dock', 'supplierBuck', [single])
  const box = card(app, single).locator('.step-input input')
  await enterText(box, '0')
  await expect.poll(() => box.inputValue()).toBe('3')
  await box.pressSequentially('2.5') // the cart counts whole units
  await app.takeCall()
  await expect.poll(() => line.num).toBe(2)
  await app.button('添加商品').tap()
  await app.button('进货清单').tap()
  await enterText(box, '0')
  await card(app, single).waitFor({ state: 'detached' })
  expect(line.num).toBe(0)
})

test('an edited purchase is saved as shown; a lost response creates no line twice', async ({ app }) => {
  const { model } = app.office
  const { single, several, supplier } = goodsOf(app)
  const order = model.purchases.find(({ status, lines }) => status === 1 && lines.length > 2)!
  const [first, second, third] = order.lines.map((line) => ({ ...line }))
  await app.open('/pages/order/orderList_alone/purseOrderInfo', { sheetNo: order.sheetNo })
  await app.button('编辑').tap()
  const cardOf = (goodsId: number) => card(app, model.goods.find(({ id }) => id === goodsId)!)
  const box = (goodsId: number) => cardOf(goodsId).locator('.step-input input')

  await enterText(box(first.goodsId), '6')
  await enterText(box(second.goodsId), '') // removes the goods
  await cardOf(second.goodsId).waitFor({ state: 'detached' })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.text('供应商名称').tap()
  await app.text(supplier.name).tap()
  await app.button('确定').tap()
  await app.text(supplier.name).waitFor()
  expect(await box(first.goodsId).inputValue()).toBe('6')
  await enterText(box(first.goodsId), '7')
  await app.takeCall()
  await cardOf(first.goodsId)
    .getByText(`￥${(7 * first.price).toFixed(2)}`)
    .waitFor()

  await app.button('添加商品').tap()
  for (const goods of [several, single]) {
    await app.searchGoods(goods.goodsName)
    if (goods === single) await card(app, goods).getByLabel('增加').tap()
    else {
      await card(app, goods).getByText('选规格').tap()
      await app.page.locator('.unit-sheet').getByLabel('增加').last().tap()
      await app.page.locator('.unit-sheet .van-popup__close-icon').tap()
    }
    await app.pause()
  }
  await card(app, single).locator('.step-input input').fill('7')
  // Adds the chosen goods first. The input keeps the focus, as on some phones.
  await app.button('进货清单').dispatchEvent('click')
  await app.toast('添加成功')
  await cardOf(third.goodsId).getByLabel('删除').tap()
  await app.button('确定').tap()
  await app.page.goBack()
  await app.page.goBack()
  await cardOf(third.goodsId).waitFor({ state: 'detached' })

  await app.button('确认').tap()
  await app.screen.getByPlaceholder('请输入备注').fill('改过')
  await app.text(/共\d+种，\d+件/).tap()
  await app.page.goBack()
  await app.loseAnswer('updatePurchaseOrderAlone')
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').tap()
  await app.page.reload()
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.page.waitForURL(/purseOrderInfo\?sheetNo=/)
  const resentLines = app.sent('updatePurchaseOrderAlone')[1].purchaseGoodsInfoList
  expect(resentLines.map((line: { id?: string }) => Number(line.id))).toEqual(order.lines.map(({ id }) => id))
  expect(order).toMatchObject({ supplierId: supplier.id, remark: '改过' })
  const saved = order.lines.map(({ id, packId, num }) => [id === first.id || id > order.id * 100 + 49, packId, num])
  expect(saved).toContainEqual([true, first.packId, 7])
  expect(saved).toContainEqual([true, single.packs[0].id, 7])
  expect(saved).toContainEqual([true, several.packs[1].id, 1])
  expect(order.lines.map(({ packId }) => packId)).not.toContain(second.packId)
  expect(order.lines.map(({ packId }) => packId)).not.toContain(third.packId)
  expect(model.carts.flatMap(({ lines }) => lines)).toEqual([])
  await app.text('采购详情').waitFor()
  await app.page.goBack() // skips the edit screens
  await app.text('采购订货').waitFor()
})

test('an edited purchase keeps its decimals; without goods it can’t be saved', async ({ app }) => {
  const { id: goodsId, goodsName } = goodsOf(app).single
  const line = { goodsId, packId: 1, goodsUnit: '箱', number: 2.5, goodsPrice: 2 }
  await app.open(
    '/pages/order/purchaseOrder_alone/supplierSettlement',
    {},
    { operType: 2, purchaseOrderDetailInfo: { editList: [{ goodsId, goodsName, goodsPackInfoList: [line] }] } },
  )
  for (const [count, typed] of [
    ['2.5', '2'],
    ['2', '1.5'],
    ['1.5', ''],
  ]) {
    await app.text(`共1种，${count}件`).tap()
    await enterText(app.screen.locator('.step-input input'), typed)
    if (typed) await app.page.goBack()
  }
  await app.text('暂无相关数据').waitFor()
  await app.page.goBack()
  await app.text('共0种，0件').waitFor()
  await app.button('下单').tap()
  await app.button('确定').tap()
  await app.toast('请选择商品')
  expect(app.sent('updatePurchaseOrderAlone')).toEqual([])
})
