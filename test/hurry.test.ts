import { Refuse } from '../backoffice/reply.ts'
import type { ApiName } from '../src/utils/serverice.ts'
import { type App, expect, test } from './app.ts'

const pause = (time: number) => new Promise((done) => setTimeout(done, time))

/** From now on an API takes its time. */
function slow(app: App, name: ApiName, time: number) {
  app.office.reply(name, async (_, __, usual) => {
    await pause(time)
    return usual()
  })
}

const orderList = '/pages/order/orderList_alone/orderList'
const card = (app: App, text: string) => app.screen.locator('article', { hasText: text })

test('nobody leaves while something is booked, and the list below shows what has become of it', async ({ app }) => {
  const order = app.office.model.orders.filter(({ status }) => status === 1).at(-1)!
  await app.open(orderList)
  await card(app, order.sheetNo).click()
  await app.button('审核').click()
  slow(app, 'reviewOrderAlone', 1500)
  await app.loseAnswer('reviewOrderAlone')
  await app.button('确定').click()
  await app.page.goBack()
  await app.text('订单详情').waitFor()
  await app.page.getByText('不确定操作是否已经生效').waitFor()
  await app.page.keyboard.press('Enter') // a hand scanner ends with it
  await app.button('确定').click()
  await app.button('出库').waitFor()
  await app.page.goBack()
  await card(app, order.sheetNo).getByText('待出库').waitFor()
  expect(app.sent('reviewOrderAlone')).toHaveLength(1)
})

test('what is decided on stays as it was read until the answer; a scan gives none', async ({ app }) => {
  const order = app.office.model.orders.filter(({ status }) => status === 1).at(-1)!
  order.remark = '送到前台'
  await app.open('/pages/order/orderList_alone/orderInfo', { sheetNo: order.sheetNo })
  await app.button('审核').click()
  const question = app.page.getByRole('dialog').filter({ hasText: '审核' })
  await question.waitFor()
  order.remark = '请改送后门'
  await app.takeCall()
  await app.page.keyboard.type('6901234567892\n')
  await pause(800)
  expect(await question.isVisible()).toBe(true)
  const remark = app.screen.getByPlaceholder('请输入备注')
  expect(await remark.inputValue()).toBe('送到前台')
  await app.button('取消').click()
  await expect.poll(() => remark.inputValue()).toBe(order.remark)
  expect(app.sent('reviewOrderAlone')).toEqual([])
})

test('whatever begins a list anew counts all that stands above it, and later pages keep to that', async ({ app }) => {
  const pages = () => app.sent('getGoodsInfoListAlone').filter(({ pageSize }) => pageSize !== '1')
  await app.open('/pages/goods/goodsList', {}, { zqSysUserInfo: app.office.model.users.find((user) => !user.dock) })
  const search = app.screen.getByPlaceholder('输入商品名称/货号/条形码')
  await app.screen.locator('article').first().waitFor()
  await search.fill('2')
  await app.button('在售商品').click()
  await expect.poll(() => pages().at(-1)).toMatchObject({ keyWord: '2', secondSelect: '1', pageNum: '1' })
  await app.screen.locator('article').first().waitFor()
  await search.fill('别的')
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await expect.poll(() => pages().at(-1)).toMatchObject({ keyWord: '2', secondSelect: '1', pageNum: '2' })
})

test('a list ends, whatever the service says of its length, and shows nothing to whoever has lost the right', async ({
  app,
}) => {
  const rows = app.office.model.orders.slice(0, 10).map(({ sheetNo }) => ({ id: null, sheetNo, goodsList: null }))
  app.office.reply('getOrderInfoListAlone', () => ({ list: rows, totalCount: 99999 }))
  await app.open(orderList)
  await card(app, rows[0].sheetNo).waitFor()
  for (let turn = 0; turn < 5; turn++) {
    await app.screen.evaluate((screen) => screen.scrollTo(0, screen.scrollHeight))
    await pause(100)
  }
  expect(app.sent('getOrderInfoListAlone').length).toBeLessThan(4)
  app.office.reply('getOrderInfoListAlone', () => {
    throw new Refuse(100, '暂无权限')
  })
  await app.screen.getByPlaceholder('请输入订单编号/商户名称/商品名称').fill('1')
  await app.page.keyboard.press('Enter')
  await card(app, rows[0].sheetNo).waitFor({ state: 'detached' })
})
