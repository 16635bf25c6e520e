import type { Locator } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { touchEvents } from '../app.ts'
import { address, office, page, serveFrame } from '../frame/serve.ts'

serveFrame('widgets/Widgets.vue')

beforeEach(async () => {
  office.reply('getNewGoodsTypeInfoList', () => [
    { id: 1, name: '饮料', children: [{ id: 11, name: '茶饮料', children: [{ id: 111, name: '红茶' }] }] },
    { id: 2, name: '日化' },
  ])
  office.reply('getNotGoodsLocationInfo', () => [
    {
      id: 12,
      reservoirAreaName: '冷库',
      locationInfoList: [
        { id: 11, locationName: 'A01', isSelect: 0 },
        { id: 12, locationName: 'A02', isSelect: 0 },
        { id: 13, locationName: 'A03', isSelect: 0 },
        { id: 14, locationName: 'A04', isSelect: 1 },
      ],
    },
    { id: 2, reservoirAreaName: '空区', locationInfoList: [] },
  ])
  await page.goto(address('#/pages/order/orderList/orderList'))
})

const output = async () => JSON.parse((await page.locator('pre').textContent())!)
const results = () => expect.poll(async () => (await output()).results)
const text = (name: string) => page.getByText(name, { exact: true }).locator('visible=true').first()
const tap = (name: string) => text(name).tap()
/** Taps the overlay next to a popup. */
const tapOverlay = () => page.touchscreen.tap(20, 700)

test('a dialog always returns a result; a typed reason is kept for the next dialog', async () => {
  await tap('ask')
  await tapOverlay()
  await page.goBack()
  await results().toEqual([null])

  await tap('ask')
  await page.evaluate(`document.querySelectorAll('.chips button')[1].click()`) // "tell": a second dialog above the first
  await page.getByText('请重新登录！').waitFor()
  await page.locator('.van-dialog__confirm').last().tap()
  await results().toEqual([null, true])
  await tap('取消')
  await results().toEqual([null, true, false])

  await tap('reason')
  await page.getByPlaceholder('请输入原因').pressSequentially('因'.repeat(51))
  await tap('取消')
  await results().toEqual([null, true, false, null])
  await tap('reason')
  await tap('作废')
  await results().toEqual([null, true, false, null, '因'.repeat(50)])
})

test('a period is a month or a range of up to three months', async () => {
  const period = () => expect.poll(async () => (await output()).period)
  await tap('02月10-02月10')
  await tap('确认')
  await period().toEqual({ startTime: '2024-02-01', endTime: '2024-02-29' })

  const pick = async (field: string, date: string) => {
    await page.locator('input').first().fill(date) // the wheel opens at the end of the period
    await page.getByRole('button', { name: /月.+月/ }).tap()
    await tap('自定义')
    await tap(field)
    await tap('确认')
  }
  await pick('开始时间', '2024-01-01')
  await tap('确定')
  await text('请选择时间').waitFor()
  await tapOverlay()
  await pick('结束时间', '2024-04-03')
  await tap('确定')
  await text('时间不能超过三个月').waitFor()
  await tapOverlay()
  await pick('2024-04-03', '2024-04-02')
  await tap('确定')
  await period().toEqual({ startTime: '2024-01-01', endTime: '2024-04-02' })
})

test('a class can be chosen at any level; an unconfirmed choice is dropped', async () => {
  const goodsClass = () => expect.poll(async () => (await output()).goodsClass.name)
  await tap('class')
  await tap('饮料')
  await page.getByRole('radio', { name: '茶饮料' }).tap()
  await tap('确定')
  await goodsClass().toBe('茶饮料')
  await tap('class')
  await tap('日化')
  await tapOverlay()
  await tap('class')
  await tap('确定')
  await goodsClass().toBe('茶饮料')
  await tap('class')
  await tap('重置')
  await goodsClass().toBe(undefined)
})

test('an occupied location can’t be chosen', async () => {
  const current = { id: 12, locationIdName: '冷库_A02' }
  await tap('location')
  await tap('冷库')
  expect(await text('空区').count()).toBe(0)
  await tap('A01')
  await tapOverlay()
  await results().toEqual([current])

  await tap('location')
  await tap('A03')
  await tap('A04')
  await tap('确定')
  await results().toEqual([current, current])

  await tap('location')
  await tap('A01')
  await tap('确定')
  await results().toMatchObject([current, current, { id: 11, locationIdName: '冷库_A01' }])
  await tap('location')
  await tap('重置')
  await results().toMatchObject([current, current, { id: 11 }, {}])
})

test('a long press on goods shows their actions; scrolling, tapping and a long press on a button don’t', async () => {
  const touch = await touchEvents(page)
  const lines = page.locator('.goods-line')
  const actions = lines.getByRole('button', { name: '备注' })
  async function longPress(selector: string, line: number, move = 0) {
    const { x, y } = (await lines.nth(line).locator(selector).boundingBox())!
    await Promise.all([
      touch('touchStart', { x: x + 5, y: y + 5 }),
      move && touch('touchMove', { x: x + 5, y: y + 5 + move }),
    ])
    if (selector === 'h3' && !move) await lines.nth(line).getByRole('button', { name: '备注' }).waitFor()
    else await page.waitForTimeout(400)
    await touch('touchEnd')
  }

  await longPress('h3', 0, -40)
  await longPress('[aria-label=增加]', 0)
  await results().toEqual(['step'])
  expect(await actions.count()).toBe(0)

  await longPress('h3', 0)
  await longPress('h3', 1)
  expect(await lines.getByRole('button', { name: '赠品' }).count()).toBe(0)
  await actions.tap()
  await results().toEqual(['step', 2, 'remark'])
  await longPress('h3', 0)
  await page.goBack()
  await actions.waitFor({ state: 'detached' })
  await lines.first().locator('h3').tap()
  await results().toEqual(['step', 2, 'remark', 'tap'])
})

test('typed values count before a tapped button, even if the Chinese keyboard hasn’t finished them', async () => {
  const devtools = await page.context().newCDPSession(page)
  async function compose(input: Locator, text: string) {
    await input.selectText()
    await devtools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  }
  const step = page.getByLabel('增加').first()
  await compose(page.locator('.step-input input').first(), '7')
  await step.dispatchEvent('click') // the input keeps the focus, as on some phones
  await results().toEqual(['7', 'step'])
  await compose(page.locator('input').first(), '2024-03-01')
  await step.dispatchEvent('click')
  await expect.poll(async () => (await output()).period.endTime).toBe('2024-03-01')
})

test('a chart shows data that has arrived while another screen covered it', async () => {
  await page.locator('.chart canvas').waitFor()
  await page.evaluate(`nav.open('/pages/order/orderList/orderInfo')`)
  await page.evaluate(`document.querySelectorAll('.screen h2')[0].click()`) // changes the data of the covered chart
  await page.goBack()
  await page.locator('.chart canvas').locator('visible=true').tap()
  await text('退货金额:120').waitFor()
})
