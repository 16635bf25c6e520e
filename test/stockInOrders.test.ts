import { stockOf } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, enterText, expect, lostResponse, test } from './app.ts'

const folder = '/pages/order/warehouseOrder'
const records = '/pages/order/orderList_alone'

const card = (app: App, { goodsName }: { goodsName: string }) =>
  app.screen.locator('.goods-line').filter({ hasText: goodsName })

async function submit(app: App) {
  await app.pause()
  await app.button('提交').tap()
  await app.button('确定').tap()
}

test('a stock-in order can contain goods of several suppliers and is created only once', async ({ app }) => {
  const { suppliers, warehouses, goods, carts, stockIns } = app.office.model
  const [supplier, other] = suppliers
  const [supplierGoods, otherGoods] = goods.filter(({ packs }) => packs.length === 1)
  supplierGoods.supplierId = supplier.id
  otherGoods.supplierId = other.id
  await app.open(`${folder}/addWarehouseOrder`, {}, { selectSupplier: { id: 1, supplierName: '已停用' } })
  await app.text(supplier.name).waitFor()
  await app.text(warehouses[0].name).waitFor()

  await app.text('入库类型').tap()
  await app.page.getByText('其他入库').tap()
  await app.button('确认').tap()
  await app.text('供应商名称').waitFor({ state: 'detached' })
  await app.button('添加商品').tap()
  await app.searchGoods(supplierGoods.goodsName)
  await card(app, supplierGoods).getByLabel('增加').tap()
  await card(app, supplierGoods).locator('.step-input input').waitFor()
  await app.button('筛选').tap()
  await app.text(other.name).tap()
  await app.button('确定').tap()
  await app.searchGoods(otherGoods.goodsName)
  await card(app, otherGoods).getByLabel('增加').tap()
  await enterText(card(app, otherGoods).locator('.step-input input'), '2.5')
  await expect.poll(() => carts.flatMap(({ lines }) => lines).at(-1)?.num).toBe(2)
  await app.searchGoods(supplierGoods.goodsName)
  await app.text(/暂无相关数据/).waitFor()
  await app.searchGoods(otherGoods.goodsName)
  await expect.poll(() => card(app, otherGoods).locator('.step-input input').inputValue()).toBe('2')
  expect(carts.filter(({ lines }) => lines.length)).toMatchObject([{ stockInType: 5, partnerId: supplier.id }])

  await app.page.reload()
  await app.page.goBack()
  await enterText(card(app, supplierGoods).locator('.price-input input'), '0')
  await app.pause()
  await card(app, supplierGoods).getByLabel('增加').tap()
  await expect.poll(() => carts.flatMap(({ lines }) => lines)[0]).toMatchObject({ num: 2, price: 0 })
  await enterText(card(app, supplierGoods).locator('.step-input input'), '')
  await expect.poll(() => card(app, supplierGoods).locator('.step-input input').inputValue()).toBe('2')

  await app.button('下单').tap()
  await app.screen.getByPlaceholder('请输入备注').fill('样品')
  app.office.reply('createInWarehouseOrderAlone', () => {
    throw new ErrorReply(500, '仓库正在盘点')
  })
  await submit(app)
  await app.toast('仓库正在盘点')
  app.office.reply('createInWarehouseOrderAlone')
  const count = stockIns.length
  await submit(app)
  await app.text('入库单提交成功').waitFor()
  await app.text('入库类型：其他入库').waitFor()
  expect(await app.text(/供应商名称/).count()).toBe(0)
  expect(stockIns).toHaveLength(count + 1)
  expect(stockIns.at(-1)).toMatchObject({ type: 5, supplierId: supplier.id, remark: '样品' })
  expect(stockIns.at(-1)!.lines.map(({ packId, num }) => [packId, num])).toEqual([
    [supplierGoods.packs[0].id, 2],
    [otherGoods.packs[0].id, 2],
  ])
  await app.button('查看入库单').tap()
  await app.text(RegExp(stockIns.at(-1)!.sheetNo)).waitFor()
})

test('a stock-in order needs a supplier', async ({ app }) => {
  app.office.model.suppliers.length = 0
  await app.open(`${folder}/addWarehouseOrder`)
  for (const button of ['添加商品', '下单']) {
    await app.button(button).tap()
    await app.toast('请选择供应商')
    await app.pause()
  }
  expect(app.sent('getInWarehouseBucketInfoAlone')).toEqual([])
})

test('a stock-in order is created only once, even if the response is lost', async ({ app }) => {
  const { suppliers, warehouses, goods, carts, stockIns, users } = app.office.model
  const [{ id: partnerId, name: supplierName }, { id: warehouseId, name: warehouseName }] = [
    suppliers[0],
    warehouses[0],
  ]
  const [{ id: goodsId, packs }] = goods
  const line = { goodsId, packId: packs[0].id, num: 3, price: 2, activityNum: 0, activityPrice: 0, donateNum: 0 }
  const key = { type: 3, stockInType: 1, companyId: '200001', userId: users[0].id, partnerId, warehouseId } as const
  carts.push({ ...key, lines: [line] })
  const selectSupplier = { id: partnerId, supplierName }
  const selectBranchSupplier = { id: warehouseId, warehouseName }
  await app.open(`${folder}/warehouseOrderInfo`, {}, { selectSupplier, selectBranchSupplier })
  const count = stockIns.length
  await app.loseAnswer('createInWarehouseOrderAlone')
  await submit(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').tap()
  await app.text('共0种，0件').waitFor()
  await submit(app)
  await app.toast('请选择商品')
  expect(stockIns).toHaveLength(count + 1)
})

test('an edited stock-in order keeps its type and warehouse; new lines are created only once', async ({ app }) => {
  const { stockIns, goods } = app.office.model
  const order = stockIns.find(({ lines }) => lines.length > 1)!
  order.lines.length = 2
  Object.assign(order, { type: 3, status: 1, supplierId: undefined, warehouseId: 202 })
  const [first, second] = order.lines.map((line) => ({ ...goods.find(({ id }) => id === line.goodsId)!, ...line }))
  const single = goods.find(
    ({ id, packs }) => packs.length === 1 && order.lines.every(({ goodsId }) => goodsId !== id),
  )!
  const selectSupplier = { id: single.supplierId, supplierName: '上次的' }
  await app.open(`${records}/stockInfo`, { sheetNo: order.sheetNo }, { selectSupplier })
  await app.button('编辑').tap()
  await app.text('盘点入库').waitFor()
  await enterText(card(app, first).locator('.step-input input').first(), '7')
  await enterText(card(app, second).locator('.step-input input').first(), '')
  await card(app, second).waitFor({ state: 'detached' })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

  await app.button('添加商品').tap()
  await app.searchGoods(single.goodsName)
  await card(app, single).getByLabel('增加').tap()
  await app.button('确认').tap()
  await app.toast('添加成功')
  await app.button('返回订单').tap()
  await card(app, single).waitFor()
  await app.button('确认').tap()
  await app.screen.getByPlaceholder('请输入备注').fill('盘盈')

  await app.loseAnswer('editInWarehouseOrderAlone')
  await submit(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').tap()
  const [added] = order.lines.slice(-1)
  expect(added).toMatchObject({ packId: single.packs[0].id, num: 1 })
  await app.page.reload()
  await submit(app)
  await app.page.waitForURL(/stockInList\?keyWord=/)
  const [before, sent] = app.sent('editInWarehouseOrderAlone')
  expect([before, sent].map(({ goodsInfoList }) => goodsInfoList.at(-1).id)).toEqual([undefined, String(added.id)])
  expect(order).toMatchObject({ type: 3, supplierId: undefined, warehouseId: 202, remark: '盘盈' })
  expect(order.lines.map(({ packId }) => packId)).not.toContain(second.packId)
  expect(order.lines.find(({ packId }) => packId === first.packId)).toMatchObject({ id: first.id, num: 7 })
  expect(await app.stored('warehouseOrderDetail')).toBe(null)
})

test('stock-in orders can be filtered by type; voiding updates the list, a review adds to the stock', async ({
  app,
}) => {
  const { stockIns, goods, roles } = app.office.model
  const [voided, order] = stockIns.slice(-2)
  for (const stockIn of [voided, order]) Object.assign(stockIn, { type: 4, status: 1 })
  const stock = () =>
    order.lines.map(({ goodsId }) => stockOf(goods.find(({ id }) => id === goodsId)!, order.warehouseId))
  const before = stock()
  await app.open(`${records}/stockInList`)
  await app.button('筛选').tap()
  await app.button('调拨入库').tap()
  await app.button('确定').tap()
  await expect
    .poll(() => app.sent('getInWarehouseOrderListAlone').at(-1))
    .toMatchObject({
      typeStr: '4',
      orderStatusStr: '',
      warehouseId: '',
    })

  await app.text(RegExp(voided.sheetNo)).tap()
  app.office.reply('invalidInWarehouseOrderAlone', () => {
    throw new ErrorReply(400, '请先填写原因')
  })
  await app.button('作废').tap()
  const dialog = app.page.locator('.van-dialog')
  await dialog.getByText('作废', { exact: true }).tap()
  await app.toast('请先填写原因')
  app.office.reply('invalidInWarehouseOrderAlone')
  await dialog.getByPlaceholder('请输入原因').fill('录错了')
  await dialog.getByText('作废', { exact: true }).tap()
  await app.text('已作废').waitFor()
  expect(app.sent('invalidInWarehouseOrderAlone').at(-1)).toMatchObject({ invalidReason: '录错了' })
  await app.page.goBack()
  await app.screen.locator('article', { hasText: voided.sheetNo }).getByText('已作废').waitFor()

  const { rights } = roles[0]
  roles[0].rights = []
  await app.text(RegExp(order.sheetNo)).tap()
  await app.button('审核').tap()
  await app.toast('无操作权限，请联系管理员')
  roles[0].rights = rights
  await app.page.reload()
  await app.button('审核').tap()
  await app.button('确定').dblclick()
  await app.text('已审核').waitFor()
  expect(app.sent('reviewInWarehouseOrderAlone')).toHaveLength(1)
  expect(stock().every((num, index) => num > before[index])).toBe(true)
})
