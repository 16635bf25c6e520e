import type { Goods } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, enterText, expect, test, touchEvents } from './app.ts'

const folder = '/pages/goods/goods_alone'

async function openFirst(app: App) {
  const [{ id, reservoirAreaName, locations }] = app.office.model.storageAreas
  const [{ id: childId, locationName }] = locations
  const locationInfo = JSON.stringify({ id, reservoirAreaName, childId, locationName })
  await app.open(`${folder}/locationGoods`, { locationInfo })
  await app.text(`${reservoirAreaName}区-${locationName}`).waitFor()
}

const card = (app: App, { barcode }: { barcode: string }) =>
  app.screen.locator('article, .van-swipe-cell', { hasText: barcode })
const plain = (units: number) => (goods: Goods) => goods.packs.length === units && !goods.isSpecification
const savedGoods = (app: App) => app.sent('updateGoodsLocationInfoList').map(({ goodsInfoList }) => goodsInfoList)

test('goods are assigned to a location by barcode or from the list', async ({ app }) => {
  const { goods, storageAreas } = app.office.model
  for (const pack of goods.flatMap(({ packs }) => packs)) pack.locationId = undefined
  const single = goods.find(plain(1))!
  const several = goods.find(plain(2))!
  const coloured = goods.find(({ isSpecification }) => isSpecification)!

  await app.open(`${folder}/locationManage`)
  await app.text(storageAreas[0].locations[0].locationName).click()
  await app.text('暂无相关数据').waitFor()
  for (const code of [single.barcode, single.barcode]) await app.handScan(code) // read twice
  await app.button('确认库位').click()
  await card(app, single).waitFor()

  await app.scan(several.barcode, '扫码添加')
  await app.button('确定').click()
  await app.toast('请选择商品')
  await app.scan(several.barcode, '扫码添加')
  for (const { unit } of several.packs) await app.button(`${several.goodsName} 规格/单位：${unit}`).click()
  await app.button('确定').click()
  await card(app, several.packs[1]).waitFor()

  await app.button('选择商品').click()
  await app.screen.getByPlaceholder(/名称/).waitFor()
  await app.page.reload()
  await app.screen.getByPlaceholder(/名称/).fill(coloured.goodsName)
  await app.page.keyboard.press('Enter')
  await card(app, coloured.packs[1]).click()
  await app.button('确定').click()
  await card(app, coloured.packs[1]).waitFor()

  const entry = { goodsId: String(several.id), isSpecification: 'false' }
  expect(savedGoods(app)).toEqual([
    [{ goodsId: String(single.id), isSpecification: 'false', packId: String(single.packs[0].id) }],
    several.packs.map(({ id }) => ({ ...entry, packId: String(id) })),
    [
      {
        goodsId: String(coloured.id),
        isSpecification: 'true',
        packId: '',
        specificationId: String(coloured.packs[1].id),
      },
    ],
  ])
  expect(await app.stored('searchInfo')).toEqual({})
})

async function swipe(app: App, row: ReturnType<typeof card>) {
  const touch = await touchEvents(app.page)
  const { x, y } = (await row.boundingBox())!
  await touch('touchStart', { x: x + 250, y: y + 20 })
  for (const distance of [60, 120, 180]) await touch('touchMove', { x: x + 250 - distance, y: y + 20 })
  await touch('touchEnd')
}

test('on a slow network, scanned goods are still assigned to the location on screen', async ({ app }) => {
  const { office } = app
  const { goods, storageAreas } = office.model
  for (const pack of goods.flatMap(({ packs }) => packs)) pack.locationId = undefined
  const [here, scanned] = goods.filter(plain(1))
  const [pack] = here.packs
  pack.locationId = storageAreas[0].locations[0].id
  await openFirst(app)

  office.reply('unboundLocationGoodsInfo', () => {
    throw new ErrorReply(400, '盘点中，不能移库')
  })
  await swipe(app, card(app, here))
  await app.button('删除').click()
  await app.toast('盘点中，不能移库')
  await card(app, here).waitFor()

  const release = app.holdReplies('scanBarcodeGetGoodsInfoList')
  await app.scan(scanned.barcode, '扫码添加')
  await expect.poll(() => app.sent('scanBarcodeGetGoodsInfoList').length).toBe(1)
  await app.page.locator('.wait').waitFor() // the overlay blocks a change of the location
  release()
  await app.button('确认库位').click()
  await card(app, scanned).waitFor()
  expect(scanned.packs[0].locationId).toBe(pack.locationId)

  office.reply('getLocationGoodsInfo', () => new Promise(() => {}))
  await app.button('切换库位').click()
  await app.text(new RegExp(`区-${storageAreas[0].locations[1].locationName}`)).waitFor()
  expect(await app.screen.locator('.van-swipe-cell').count()).toBe(0)
})

test('switching locations skips empty areas and stops at the last location', async ({ app }) => {
  const [first, second, ...rest] = app.office.model.storageAreas
  first.locations.splice(1)
  second.locations = []
  rest[0].locations.splice(1)
  for (const area of rest.slice(1)) area.locations = []
  await openFirst(app)
  await app.loaded()
  await app.button('切换库位').click()
  await app.text(`${rest[0].reservoirAreaName}区-${rest[0].locations[0].locationName}`).waitFor()
  await app.button('切换库位').click()
  await app.toast('已经是最后一个库位了！')
})

test('storage areas and locations can be searched and deleted; a refusal keeps the chosen area', async ({ app }) => {
  const { goods, storageAreas } = app.office.model
  const [, , area] = storageAreas
  for (const pack of goods.flatMap(({ packs }) => packs)) pack.locationId = undefined
  const [{ id: locationId }] = area.locations
  goods[0].packs[0].locationId = locationId
  await app.open(`${folder}/locationManage`)
  await app.text(area.reservoirAreaName).click()
  await app.button('删除').click()
  for (const text of ['库位上还有商品，不能删除', '操作成功']) {
    await app.button('删除库位').click()
    await app.text('是否删除该库位')
    await app.button('确定').click()
    await app.toast(text)
    goods[0].packs[0].locationId = undefined
  }
  const deleted = app.sent('deleteGoodsReservoirAreaOrLocationInfoList').map((params) => params.locationId)
  expect(deleted).toEqual([String(locationId), String(locationId)])
  await enterText(app.screen.getByPlaceholder('请输入库区/库位名称'), area.reservoirAreaName)
  await app.text(storageAreas[0].reservoirAreaName).waitFor({ state: 'detached' })
  await app.button('删除库区').click()
  await app.button('确定').click()
  await app.text('暂无相关数据').waitFor()
  expect(app.sent('deleteGoodsReservoirAreaOrLocationInfoList').at(-1)).toMatchObject({
    areaLocationType: '1',
    areaId: String(area.id),
  })
})
