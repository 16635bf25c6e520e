import { test as rules } from 'vitest'
import { conclude, findCounted, merge, prepare, sumUp } from '@/pages/order/counting/count'
import type { CountedGoods } from '@/store/countedGoods'
import type { Goods } from '../backoffice/model/goods.ts'
import { type App, expect, test } from './app.ts'

/** 瓶, 盒 of 6 and 箱 of 24. */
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

rules('a count is told in smallest units, spelled out and valued unit by unit', () => {
  const cases: [numbers: number[], total: number, text: string][] = [
    [[0, 0, 0], 0, ''],
    [[5, 0, 0], 5, '0箱0盒5瓶'],
    [[0, 1, 1], 30, '1箱1盒'],
    [[24, 0, 0], 24, '1箱'],
  ]
  for (const [numbers, number, assistStr] of cases) {
    expect(conclude(water(numbers)), assistStr).toMatchObject({ number, assistStr })
  }
  expect(conclude(water([5])).assistStr).toBe('5瓶')
  expect(sumUp(water([5, 0, 1]))).toEqual({ had: 0, counted: 29, amount: '25.50', gain: -1, gainAmount: '-7.50' })
  expect(sumUp(water([0, 5, 0]))).toMatchObject({ gain: 0, gainAmount: '-3.00' })
})

rules('a second count adds to the first one or takes its place, as the goods want it', () => {
  const other = water([1], { goodsId: 2 })
  const first = water(['2', '0', '1'], { isAddMode: true, number: '26' })

  const counted = conclude(filled(prepare(first, true), [0, 1, 0]))
  expect(sumUp(counted)).toMatchObject({ had: 26, counted: 32 })
  const [added, ...rest] = merge([other, first], counted)
  expect(numbersOf(added)).toEqual([2, 1, 1])
  expect(added).toMatchObject({ number: 32, assistStr: '1箱1盒2瓶' })
  expect(rest).toEqual([other])

  const old = { ...first, isAddMode: false }
  expect(numbersOf(prepare(old, true))).toEqual([2, 0, 1])
  const replaced = merge([other, old], conclude(filled(prepare(old, true), [3, 0, 0])))
  expect(replaced.map(({ goodsId, number }) => [goodsId, number])).toEqual([
    [2, 0],
    [1, 3],
  ])
  expect(merge([other], counted)).toEqual([counted, other])
  expect(numbersOf(prepare(first, false))).toEqual([0, 0, 0])
})

rules('goods meet what was counted of them; each specification is counted by itself', () => {
  const plain = water([1])
  const red = water([1], { goodsId: 3, packId: 31, isSpecification: true })
  expect(findCounted([red, plain], { goodsId: 1, packId: 99 })).toBe(plain)
  expect(findCounted([red, plain], { goodsId: 3, packId: 31 })).toBe(red)
  expect(findCounted([red, plain], { goodsId: 3, packId: 32 })).toBe(undefined)
})

const sheets = '/pages/order/inventorySheet_alone'
const entries = '/pages/order/inventoryList_alone'

const card = (app: App, text: string) => app.screen.locator('article', { hasText: text })
const unit = (app: App, name: string) => app.screen.locator('.row', { hasText: `（${name}）` })

async function scan(app: App, { barcode }: { barcode: string }) {
  await app.button('扫码录入').tap()
  await app.page.getByPlaceholder('条码', { exact: true }).fill(barcode)
  await app.page.keyboard.press('Enter')
}

async function count(app: App, goods: Goods, number: number) {
  await scan(app, goods)
  await unit(app, goods.unit).locator('input').fill(String(number))
  await app.button('确定').tap()
  await card(app, goods.goodsName).waitFor()
}

const answer = (app: App, name: string) => app.page.locator('.van-dialog').getByText(name, { exact: true }).last().tap()

async function save(app: App, how: '暂存' | '提交') {
  await app.button(how).tap()
  await answer(app, '确定')
}

/** The app was ended. Somebody opens it again, perhaps another user. */
async function restart(app: App, path: string, user?: object) {
  if (user) await app.page.evaluate((record) => localStorage.setItem('zqSysUserInfo', record), JSON.stringify(user))
  await app.page.goto(`${app.host}/index.html?${Math.random()}#${path}`)
}

/** Goods with so many units, whose counts add up or not. */
const having = (units: number, adds: boolean) => (goods: Goods) =>
  goods.packs.length === units && !goods.isSpecification && !(goods.id % 2) === adds

test('what a keeper has counted becomes the stock', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  const single = goods.find(having(1, false))!
  const adding = goods.find(having(3, true))!
  const coloured = goods.find(({ isSpecification }) => isSpecification)!
  const [small, medium, large] = adding.packs
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await app.screen.getByPlaceholder('请输入盘点名称').fill('月末盘点')
  await count(app, single, 7)

  await scan(app, adding)
  await unit(app, medium.unit).locator('input').fill('2')
  await app.takeCall()
  await unit(app, large.unit).getByLabel('增加').tap()
  await unit(app, large.unit).getByLabel('增加').tap()
  const first = 2 * medium.factor + 2 * large.factor
  await app.text(`${first}${adding.unit}`).waitFor()
  await app.button('确定').tap()
  await scan(app, adding)
  await app.text('已盘点数').waitFor()
  await unit(app, small.unit).locator('input').fill('5')
  await app.text(`${first + 5}${adding.unit}`).waitFor()
  await app.button('确定').tap()

  await app.button('添加商品').tap()
  await app.screen.getByPlaceholder('输入商品名称/条码/货号').fill(coloured.goodsName)
  await app.page.keyboard.press('Enter')
  await card(app, coloured.packs[1].barcode).tap()
  await unit(app, coloured.unit).locator('input').fill('9')
  await app.button('确定').tap()
  await app.text(/^共3种/).waitFor()
  await save(app, '提交')
  await card(app, '待审核').first().tap()
  await app.button('审核').tap()
  await answer(app, '审核')
  await card(app, '已审核').first().waitFor()
  expect(all.at(-1)).toMatchObject({ status: 2, name: '月末盘点', warehouseId: 201, lines: { length: 3 } })
  expect([single.packs[0], small, coloured.packs[1]].map(({ stock }) => stock[201])).toEqual([7, first + 5, 9])
})

test('what several people count for a planned sheet adds up in it', async ({ app }) => {
  const { goods, users, sheets: all } = app.office.model
  const single = goods.find(having(1, false))!
  const planned = all.find(({ status }) => status === 4)!
  await app.open(`${entries}/inventoryList`)
  for (const [user, found] of [[users[3], 3] as const, [users[1], 4] as const]) {
    await restart(app, `${entries}/inventoryList`, user)
    await app.button('新增').tap()
    await app.text('盘点主单').tap()
    await app.button(planned.name).tap()
    await app.button('确定').tap()
    await count(app, single, found)
    await save(app, '提交')
    await card(app, planned.name).first().waitFor()
  }
  await restart(app, `${sheets}/inventoryList`)
  for (const deed of ['合并', '提交', '审核']) {
    await card(app, planned.sheetNo).tap()
    await app.button(deed).tap()
    await answer(app, deed)
  }
  await card(app, planned.sheetNo).getByText('已审核').waitFor()
  await card(app, planned.sheetNo).getByText('共1种7件商品').waitFor()
  expect(single.packs[0].stock[planned.warehouseId]).toBe(7)
})

test('a planned sheet begins without goods', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await count(app, goods.find(having(1, false))!, 3)
  await app.text('盘点类型').tap()
  await answer(app, '确定')
  await app.button('计划盘点').tap()
  await app.button('确定').tap()
  await app.button('添加商品').waitFor({ state: 'detached' })
  await app.button('提交').tap()
  await app.toast('请输入盘点名称')
  await app.screen.getByPlaceholder('请输入盘点名称').fill('全仓大盘点')
  await save(app, '提交')
  await card(app, '待盘点').first().waitFor()
  expect(all.at(-1)).toMatchObject({ name: '全仓大盘点', status: 4, lines: [] })
})

test('a count outlives the app, in its own document and for its own warehouse', async ({ app }) => {
  const { model } = app.office
  const [first, second] = model.goods.filter(having(1, false))
  const putOff = model.sheets.find(({ status }) => status === 7)!
  const known = putOff.lines.length
  await app.open(`${sheets}/inventoryList`)
  await app.button('新增').tap()
  await app.text('仓库/门店').tap()
  await answer(app, '确定')
  await app.button('余杭分仓').tap()
  await app.button('确定').tap()
  await count(app, first, 8)
  await app.screen.getByPlaceholder('请输入盘点名称').fill('抽盘')

  await restart(app, `${sheets}/inventoryList`)
  await card(app, putOff.sheetNo).tap()
  await app.button('继续盘点').tap()
  await app.text(putOff.sheetNo).waitFor()
  await count(app, second, 1)
  expect(await card(app, first.goodsName).count()).toBe(0)

  await restart(app, `${sheets}/inventoryList`)
  await app.button('新增').tap()
  await card(app, first.goodsName).waitFor()
  expect(await card(app, second.goodsName).count()).toBe(0)
  await save(app, '提交')
  await card(app, '待审核').first().waitFor()
  expect(model.sheets.at(-1)).toMatchObject({ name: '抽盘', warehouseId: 203, lines: [{ goodsId: first.id }] })

  await card(app, putOff.sheetNo).tap()
  await app.button('继续盘点').tap()
  await card(app, second.goodsName).waitFor()
  await save(app, '提交')
  await card(app, putOff.sheetNo).getByText('待审核').waitFor()
  expect(putOff.lines).toHaveLength(known + 1)
})

test('an entry whose answer got lost is found again with what was counted since, and saved once', async ({ app }) => {
  const { goods, sheets: all, entries: saved, users } = app.office.model
  const sheet = all.find(({ status }) => status === 5)!
  const [more, ...found] = goods.filter(having(1, false)).slice(0, 3)
  await app.open(`${entries}/inventoryList`)
  for (const [index, how] of (['暂存', '提交'] as const).entries()) {
    await app.button('新增').tap()
    await app.text('请选择盘点主单').tap()
    await app.button(sheet.name).tap()
    await app.button('确定').tap()
    await count(app, found[index], 0)
    await app.loseAnswer('addInventoryEntryOrderAlone')
    await save(app, how)
    await app.page.getByText(/不确定操作是否已经生效/).waitFor()
    await app.page.waitForTimeout(750) // a tap that follows too soon on one at the same place doesn't count
    await answer(app, '确定')
    if (how === '提交') await app.page.goBack()
    else {
      await count(app, more, 6)
      await restart(app, `${entries}/inventoryList`)
    }
    await app.button('新增').tap()
    await card(app, found[index].goodsName).waitFor()
    await save(app, '提交')
    await app.button('新增').waitFor()
  }
  const own = saved.filter(({ userId }) => userId === users[1].id)
  const line = ({ packs: [{ id }] }: Goods, num = 0) => ({ packId: id, counts: { [id]: num } })
  expect(own).toMatchObject([
    { status: 2, lines: [line(more, 6), line(found[0])] },
    { status: 2, lines: [line(found[1])] },
  ])
})

test('only who says so loses what he has counted', async ({ app }) => {
  const { goods, sheets: all } = app.office.model
  const single = goods.find(having(1, false))!
  const known = all.length
  await app.open(`${sheets}/inventoryList`)
  for (const choice of ['清空数据', '暂存']) {
    await app.button('新增').tap()
    await count(app, single, 3)
    await app.page.goBack()
    await app.page.getByText(/是否对当前盘点数据进行暂存/).waitFor()
    await app.page.goBack()
    await app.button('返回').tap()
    await answer(app, choice)
    await app.button('新增').waitFor()
    expect(await app.stored('inventoryGoodsList')).toBe(null)
  }
  expect(all.slice(known)).toMatchObject([{ status: 7, lines: [{ goodsId: single.id }] }])
})
