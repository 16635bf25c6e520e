import { test as unitTest } from 'vitest'
import { countTotals, findCounted, finishCount, mergeCount, startCount, toCounted } from '@/pages/order/counting/count'
import type { CountedGoods } from '@/store/countedGoods'
import type { Goods } from '../backoffice/model/goods.ts'
import { type App, enterText, expect, lostResponse, test } from './app.ts'

/** Goods counted in 瓶, 盒 (6 瓶) and 箱 (24 瓶). */
const water = (numbers: (number | string)[], more: Partial<CountedGoods> = {}): CountedGoods => ({
  goodsId: 1,
  packId: 11,
  goodsName: '矿泉水',
  goodsUnit: '瓶',
  stockNum: '30',
  inPrice: 1.1,
  number: 0,
  childMap: numbers.map((number, index) => ({
    goodsId: 1,
    packId: 11 + index,
    goodsUnit: ['瓶', '盒', '箱'][index],
    unitFactor: [1, 6, 24][index],
    inPrice: ['1.1', 6, 20][index],
    number,
  })),
  ...more,
})
const numbersOf = ({ childMap }: CountedGoods) => childMap.map(({ number }) => number)
const filled = (goods: CountedGoods, numbers: number[]) => ({
  ...goods,
  childMap: goods.childMap.map((unit, index) => ({ ...unit, number: numbers[index] })),
})

unitTest('a count is converted to the smallest unit, written in large units and valued unit by unit', () => {
  const cases: [numbers: number[], total: number, text: string][] = [
    [[0, 0, 0], 0, ''],
    [[5, 0, 0], 5, '0箱0盒5瓶'],
    [[0, 1, 1], 30, '1箱1盒'],
    [[24, 0, 0], 24, '1箱'],
  ]
  for (const [numbers, number, assistStr] of cases) {
    expect(finishCount(water(numbers)), assistStr).toMatchObject({ number, assistStr })
  }
  expect(finishCount(water([5])).assistStr).toBe('5瓶')
  expect(countTotals(water([5, 0, 1]))).toEqual({ had: 0, counted: 29, amount: '25.50', gain: -1, gainAmount: '-7.50' })
  expect(countTotals(water([0, 5, 0]))).toMatchObject({ gain: 0, gainAmount: '-3.00' })
})

unitTest('a second count adds to the first one or replaces it, depending on the goods', () => {
  const other = water([1], { goodsId: 2 })
  const first = water(['2', '0', '1'], { isAddMode: true, number: '26' })

  const counted = finishCount(filled(startCount(first, true), [0, 1, 0]))
  expect(countTotals(counted)).toMatchObject({ had: 26, counted: 32 })
  const [added, ...rest] = mergeCount([other, first], counted)
  expect(numbersOf(added)).toEqual([2, 1, 1])
  expect(added).toMatchObject({ number: 32, assistStr: '1箱1盒2瓶' })
  expect(rest).toEqual([other])

  const old = { ...first, isAddMode: false }
  expect(numbersOf(startCount(old, true))).toEqual([2, 0, 1])
  const replaced = mergeCount([other, old], finishCount(filled(startCount(old, true), [3, 0, 0])))
  expect(replaced.map(({ goodsId, number }) => [goodsId, number])).toEqual([
    [2, 0],
    [1, 3],
  ])
  expect(mergeCount([other], counted)).toEqual([counted, other])
  expect(numbersOf(startCount(first, false))).toEqual([0, 0, 0])
})

unitTest('goods are matched with their earlier count; each specification has its own', () => {
  const plain = water([1])
  const red = water([1], { goodsId: 3, packId: 31, isSpecification: true })
  expect(findCounted([red, plain], { goodsId: 1, packId: 99 })).toBe(plain)
  expect(findCounted([red, plain], { goodsId: 3, packId: 31 })).toBe(red)
  expect(findCounted([red, plain], { goodsId: 3, packId: 32 })).toBe(undefined)
})

unitTest('quantities and units that are missing in a saved count are filled in', () => {
  const { number, childMap, ...goods } = water([0, 0, 2])
  const units = childMap.map(({ number, ...unit }) => ({ ...unit, number: number || undefined }))
  const counted = toCounted({ ...goods, childMap: units })
  expect([counted.number, ...numbersOf(counted)]).toEqual([48, 0, 0, 2])
  expect(toCounted({ ...goods, number: 7 }).childMap).toMatchObject([{ packId: 11, unitFactor: 1, number: 7 }])
})

const sheets = '/pages/order/inventorySheet_alone'
const entries = '/pages/order/inventoryList_alone'

const card = (app: App, text: string) => app.screen.locator('article', { hasText: text })
const unit = (app: App, name: string) => app.screen.locator('.row', { hasText: `（${name}）` })

async function count(app: App, goods: Goods, number: number) {
  await app.scan(goods.barcode)
  await unit(app, goods.unit).locator('input').fill(String(number))
  await app.button('确定').tap()
  await card(app, goods.goodsName).waitFor()
}

async function save(app: App, button: '暂存' | '提交') {
  await app.button(button).tap()
  await app.tapInDialog('确定')
}

/** Restarts the app, optionally as another user. */
async function restart(app: App, path: string, user?: object) {
  if (user) await app.store('zqSysUserInfo', user)
  await app.page.goto(`${app.host}/index.html?${Math.random()}#${path}`)
}

/** Finds goods with this number of units. `adds`: a second count is added to the first one. */
const hasUnits = (units: number, adds: boolean) => (goods: Goods) =>
  goods.packs.length === units && !goods.isSpecification && !(goods.id % 2) === adds

test('a reviewed count becomes the stock', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  const single = goods.find(hasUnits(1, false))!
  const adding = goods.find(hasUnits(3, true))!
  const coloured = goods.find(({ isSpecification }) => isSpecification)!
  const [small, medium, large] = adding.packs
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await app.screen.getByPlaceholder('请输入盘点名称').fill('月末盘点')
  await app.handScan(single.barcode) // the name still has the focus
  await expect.poll(() => app.page.evaluate('document.activeElement.inputMode')).toBe('decimal')
  await app.handScan(single.barcode) // read twice
  await app.page.keyboard.type('7')
  await app.button('确定').tap()
  await card(app, single.goodsName).waitFor()
  // Another screen changes the user's default warehouse. The sheet keeps its own.
  await app.store('zqSysUserInfo', { ...(await app.stored('zqSysUserInfo')), branchId: 203, branchName: '余杭分仓' })

  await app.scan(adding.barcode)
  await unit(app, medium.unit).locator('input').fill('2')
  await app.takeCall()
  await unit(app, large.unit).getByLabel('增加').tap()
  await unit(app, large.unit).getByLabel('增加').tap()
  const first = 2 * medium.factor + 2 * large.factor
  await app.text(`${first}${adding.unit}`).waitFor()
  await app.button('确定').tap()
  await app.scan(adding.barcode)
  await app.text('已盘点数').waitFor()
  await unit(app, small.unit).locator('input').fill('5')
  await app.text(`${first + 5}${adding.unit}`).waitFor()
  await app.button('确定').tap()

  await app.button('添加商品').tap()
  await app.searchGoods(coloured.goodsName)
  await card(app, coloured.packs[1].barcode).tap()
  const quantity = unit(app, coloured.unit).locator('input')
  await enterText(quantity, '9')
  await quantity.focus()
  await app.handScan(single.barcode)
  await app.page.keyboard.type('5') // for the scanned goods
  await app.button('确定').tap()
  await app.text(/^共3种/).waitFor()
  await save(app, '提交')
  await card(app, '待审核').first().tap()
  await app.button('审核').tap()
  await app.tapInDialog('审核')
  await card(app, '已审核').first().waitFor()
  expect(all.at(-1)).toMatchObject({ status: 2, name: '月末盘点', warehouseId: 201, lines: { length: 3 } })
  expect([single.packs[0], small, coloured.packs[1]].map(({ stock }) => stock[201])).toEqual([7, first + 5, 9])
})

test('the counts of several users are added up in a planned sheet', async ({ app }) => {
  const { goods, users, sheets: all } = app.office.model
  const single = goods.find(hasUnits(1, false))!
  const planned = all.find(({ status }) => status === 4)!
  await app.open(`${entries}/inventoryList`)
  for (const [user, number] of [[users[3], 3] as const, [users[1], 4] as const]) {
    await restart(app, `${entries}/inventoryList`, user)
    await app.button('新增').tap()
    await app.text('盘点主单').tap()
    await app.button(planned.name).tap()
    await app.button('确定').tap()
    await count(app, single, number)
    await save(app, '提交')
    await card(app, planned.name).first().waitFor()
  }
  await restart(app, `${sheets}/inventoryList`)
  for (const action of ['合并', '提交', '审核']) {
    await card(app, planned.sheetNo).tap()
    await app.button(action).tap()
    await app.tapInDialog(action)
  }
  await card(app, planned.sheetNo).getByText('已审核').waitFor()
  await card(app, planned.sheetNo).getByText('共1种7件商品').waitFor()
  expect(single.packs[0].stock[planned.warehouseId]).toBe(7)
})

test('a planned sheet starts without goods; a suspended one keeps its warehouse', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await count(app, goods.find(hasUnits(1, false))!, 3)
  await app.text('盘点类型').tap()
  await app.tapInDialog('确定')
  await app.button('计划盘点').tap()
  await app.button('确定').tap()
  await app.button('添加商品').waitFor({ state: 'detached' })
  await app.button('提交').tap()
  await app.toast('请输入盘点名称')
  await app.screen.getByPlaceholder('请输入盘点名称').fill('全仓大盘点')
  await save(app, '提交')
  await card(app, '待盘点').first().waitFor()
  expect(all.at(-1)).toMatchObject({ name: '全仓大盘点', status: 4, lines: [] })

  const suspended = all.find(({ status }) => status === 7)!
  Object.assign(suspended, { warehouseId: 203, lines: [] })
  await card(app, suspended.sheetNo).tap()
  await app.button('继续盘点').tap()
  await app.button('添加商品').waitFor()
  await app.text('余杭分仓').waitFor()
})

test('unsaved counts survive a restart, separately for each sheet and with their warehouse', async ({ app }) => {
  const { model } = app.office
  const [first, second] = model.goods.filter(hasUnits(1, false))
  const suspended = model.sheets.find(({ status }) => status === 7)!
  const lineCount = suspended.lines.length
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await app.text('仓库/门店').tap()
  await app.tapInDialog('确定')
  await app.button('余杭分仓').waitFor()
  await app.page.reload()
  await app.button('余杭分仓').tap()
  await app.button('确定').tap()
  await count(app, first, 8)
  await app.screen.getByPlaceholder('请输入盘点名称').fill('抽盘')

  await restart(app, `${sheets}/inventoryList`)
  await card(app, suspended.sheetNo).tap()
  await app.button('继续盘点').tap()
  await app.text(suspended.sheetNo).waitFor()
  await count(app, second, 1)
  expect(await card(app, first.goodsName).count()).toBe(0)

  await restart(app, `${sheets}/inventoryList`)
  await app.button('新增').tap()
  await card(app, first.goodsName).waitFor()
  expect(await card(app, second.goodsName).count()).toBe(0)
  await save(app, '提交')
  await card(app, '待审核').first().waitFor()
  expect(model.sheets.at(-1)).toMatchObject({ name: '抽盘', warehouseId: 203, lines: [{ goodsId: first.id }] })

  await card(app, suspended.sheetNo).tap()
  await app.button('继续盘点').tap()
  await card(app, second.goodsName).waitFor()
  await save(app, '提交')
  await card(app, suspended.sheetNo).getByText('待审核').waitFor()
  expect(suspended.lines).toHaveLength(lineCount + 1)
})

test('after a lost response, a count entry is reopened with its later changes and saved only once', async ({ app }) => {
  const { goods, sheets: all, entries: saved, users } = app.office.model
  const sheet = all.find(({ status }) => status === 5)!
  const [later, ...counted] = goods.filter(hasUnits(1, false)).slice(0, 3)
  await app.open(`${entries}/inventoryList`)
  for (const [index, button] of (['暂存', '提交'] as const).entries()) {
    await app.button('新增').tap()
    await app.text('请选择盘点主单').tap()
    await app.button(sheet.name).tap()
    await app.button('确定').tap()
    await count(app, counted[index], 0)
    await app.loseAnswer('addInventoryEntryOrderAlone')
    await save(app, button)
    await app.page.getByText(lostResponse).waitFor()
    await app.page.waitForTimeout(750) // a second tap at the same place is ignored for a moment
    await app.tapInDialog('确定')
    if (button === '提交') await app.page.goBack()
    else {
      await count(app, later, 6)
      await restart(app, `${entries}/inventoryList`)
    }
    await app.button('新增').tap()
    await card(app, counted[index].goodsName).waitFor()
    await save(app, '提交')
    await app.button('新增').waitFor()
  }
  const userEntries = saved.filter(({ userId }) => userId === users[1].id)
  const line = ({ packs: [{ id }] }: Goods, num = 0) => ({ packId: id, counts: { [id]: num } })
  expect(userEntries).toMatchObject([
    { status: 2, lines: [line(later, 6), line(counted[0])] },
    { status: 2, lines: [line(counted[1])] },
  ])
})

test('after a lost response, other goods are saved as a new entry', async ({ app }) => {
  const { goods, sheets: all, entries: saved, users } = app.office.model
  const [first, second] = goods.filter(hasUnits(1, false))
  await app.open(`${entries}/inventoryList`)
  await app.button('新增').tap()
  await app.text('请选择盘点主单').tap()
  await app.button(all.find(({ status }) => status === 5)!.name).tap()
  await app.button('确定').tap()
  await count(app, first, 3)
  await app.loseAnswer('addInventoryEntryOrderAlone')
  await save(app, '提交')
  await app.answer(lostResponse)
  await count(app, second, 4)
  await card(app, first.goodsName).getByLabel('删除').tap()
  await app.takeCall()
  await app.answer('确定要删除')
  await save(app, '提交')
  await app.button('新增').waitFor()
  const userEntries = saved.filter(({ userId }) => userId === users[1].id)
  expect(userEntries.map(({ lines }) => lines.map(({ goodsId }) => goodsId))).toEqual([[first.id], [second.id]])
})

test('a count is discarded only after the user has confirmed it', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  const single = goods.find(hasUnits(1, false))!
  const sheetCount = all.length
  await app.open(`${sheets}/inventoryList`)
  for (const choice of ['清空数据', '暂存']) {
    await app.button('新增').tap()
    await count(app, single, 3)
    await app.page.goBack()
    await app.page.getByText(/是否对当前盘点数据进行暂存/).waitFor()
    await app.page.goBack()
    await app.button('返回').tap()
    await app.tapInDialog(choice)
    await app.button('新增').waitFor()
    expect(await app.stored('inventoryGoodsList')).toBe(null)
  }
  expect(all.slice(sheetCount)).toMatchObject([{ status: 7, lines: [{ goodsId: single.id }] }])
})
