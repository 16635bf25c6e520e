import { ErrorReply } from '../backoffice/reply.ts'
import { type App, expect, test } from './app.ts'

const list = '/pages/order/inventoryAlert_alone/inventoryAlertList'

const card = (app: App, { barcode }: { barcode: string }) => app.screen.locator('article', { hasText: barcode })
const limitInput = (app: App, label: string) => app.screen.locator('.row', { hasText: label }).locator('input')

test('stock limits are checked and saved per warehouse; a deleted alert leaves the list', async ({ app }) => {
  const { alerts, goods } = app.office.model
  const low = alerts.find(({ goodsId, warehouseId }) => {
    const [pack] = goods.find(({ id }) => id === goodsId)!.packs
    return warehouseId === 203 && pack.stock[203] < 100
  })!
  const { packs } = goods.find(({ id }) => id === low.goodsId)!

  app.office.reply('getWarehouseListInfo', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.open(list)
  await app.button('重试').waitFor()
  app.office.reply('getWarehouseListInfo')
  await app.button('重试').tap()
  await app.button('总仓').tap()
  await app.button('余杭分仓').tap()
  await app.button('确定').tap()
  await app.text('低库存').tap()
  await card(app, packs[0]).tap()

  const invalidLimits: [most: string, least: string, text: string][] = [
    ['', '', '库存上限值或下限值，最少需要设置一个，方可生效'],
    ['0', '5', '预警值必须大于0'],
    ['3', '5', '库存上限预警值必须大于等于库存下限预警值'],
  ]
  for (const [most, least, text] of invalidLimits) {
    await limitInput(app, '高库存').fill(most)
    await limitInput(app, '低库存').fill(least)
    await app.button('确定').tap()
    await app.toast(text)
  }
  await limitInput(app, '高库存').fill('')
  await app.button('确定').tap()
  await card(app, packs[0]).getByText('低库存预警：5').waitFor()
  expect(low).toMatchObject({ least: 5, most: undefined })
  const queries = app.sent('getInventoryAlertMobileList').map((sent) => [sent.warehouseId, sent.inventoryAlertStatus])
  expect(queries).toEqual([
    ['201', '0'],
    ['203', '0'],
    ['203', '1'],
  ])

  await card(app, packs[0]).getByLabel('删除').tap()
  await app.tapInDialog('确定')
  await card(app, packs[0]).waitFor({ state: 'detached' })
  expect(alerts).not.toContain(low)
})

test('new stock alerts keep their warehouse and survive a restart of the app', async ({ app }) => {
  const { alerts, goods } = app.office.model
  const plain = goods.find(({ isSpecification }) => !isSpecification)!
  const coloured = goods.find(({ isSpecification }) => isSpecification)!
  alerts.length = 0
  await app.open(list, {}, { branchInfo_inventoryAlertList: { id: 202, warehouseName: '萧山分仓' } })
  await app.button('添加预警商品').tap()
  await app.scan(plain.barcode)
  await limitInput(app, '低库存').fill('20')
  await app.button('确定').tap()
  await card(app, plain).waitFor()

  await app.page.goto(`${app.host}/index.html#${list}`) // restarts the app
  await app.button('萧山分仓').tap()
  await app.button('余杭分仓').tap()
  await app.button('确定').tap()
  await app.button('余杭分仓').waitFor()
  await app.button('添加预警商品').tap()
  await app.text('萧山分仓').waitFor()
  await app.button('添加商品').tap()
  await app.button('筛选').tap()
  await app.button('是').tap()
  await app.button('确定').tap()
  for (const [index, pack] of coloured.packs.entries()) {
    await app.searchGoods(coloured.goodsName)
    await card(app, pack).tap()
    await app.button('增加').tap()
    await app.button('确定').tap()
    await card(app, pack).waitFor()
    if (index < coloured.packs.length - 1) await app.button('添加商品').tap()
  }
  await card(app, coloured.packs[0]).getByLabel('删除').tap()
  await app.button('保存').tap()
  await app.tapInDialog('确定')
  await app.button('余杭分仓').waitFor()
  const saved = [plain.id, ...coloured.packs.slice(1).map(() => coloured.id)]
  expect(alerts.map(({ goodsId }) => goodsId)).toEqual(saved)
  expect(alerts.every(({ warehouseId }) => warehouseId === 202)).toBe(true)
})
