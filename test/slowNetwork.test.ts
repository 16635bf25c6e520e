import { ErrorReply } from '../backoffice/reply.ts'
import { type App, delay, expect, lostResponse, test } from './app.ts'

const orderList = '/pages/order/orderList_alone/orderList'
const card = (app: App, text: string) => app.screen.locator('article', { hasText: text })

test('the user can’t leave while an approval is pending; after a lost response detail and list show the new status', async ({
  app,
}) => {
  const order = app.office.model.orders.filter(({ status }) => status === 1).at(-1)!
  await app.open(orderList)
  await card(app, order.sheetNo).click()
  await app.button('审核').click()
  const release = app.holdReplies('reviewOrderAlone')
  await app.loseAnswer('reviewOrderAlone')
  await app.button('确定').click()
  await app.page.goBack()
  await app.text('订单详情').waitFor()
  release()
  await app.page.getByText(lostResponse).waitFor()
  await app.page.keyboard.press('Enter') // hand scanners send it after every code: it must not close the message
  await app.button('确定').click()
  await app.button('出库').waitFor()
  await app.page.goBack()
  await card(app, order.sheetNo).getByText('待出库').waitFor()
  expect(app.sent('reviewOrderAlone')).toHaveLength(1)
})

test('after a lost response, the message appears at once, so that a second tap can’t submit again', async ({ app }) => {
  const { id: userId, custNo } = app.office.model.customers[0]
  await app.open('/pages/customer/customerInfo/editCustomerBasePage/addAddress', { userId, custNo })
  const inputs = app.screen.getByRole('textbox')
  await inputs.first().waitFor()
  await app.page.evaluate(() => {
    performance.now = () => 0 // as if the user had typed just now
  })
  for (const [index, text] of ['马师傅', '13857110000', '东门'].entries()) await inputs.nth(index).fill(text)
  await app.loseAnswer('addCustomerAddressInfoDock')
  await app.button('保存').click()
  await app.page.getByText(lostResponse).waitFor()
})

test('an order doesn’t change behind an open confirmation, and a scanned code doesn’t answer it', async ({ app }) => {
  const order = app.office.model.orders.filter(({ status }) => status === 1).at(-1)!
  order.remark = '送到前台'
  await app.open('/pages/order/orderList_alone/orderInfo', { sheetNo: order.sheetNo })
  await app.button('审核').click()
  const dialog = app.page.getByRole('dialog').filter({ hasText: '审核' })
  await dialog.waitFor()
  order.remark = '请改送后门'
  await app.takeCall()
  await app.handScan('6901234567892')
  await delay(800)
  expect(await dialog.isVisible()).toBe(true)
  const remark = app.screen.getByPlaceholder('请输入备注')
  expect(await remark.inputValue()).toBe('送到前台')
  await app.button('取消').click()
  await expect.poll(() => remark.inputValue()).toBe(order.remark)
  expect(app.sent('reviewOrderAlone')).toEqual([])
})

test('tabs and filters keep the search text; later pages use the same query', async ({ app }) => {
  const pageRequests = () => app.sent('getGoodsInfoListAlone').filter(({ pageSize }) => pageSize !== '1')
  await app.open('/pages/goods/goodsList', {}, { zqSysUserInfo: app.office.model.users.find((user) => !user.dock) })
  const search = app.screen.getByPlaceholder('输入商品名称/货号/条形码')
  await app.screen.locator('article').first().waitFor()
  await search.fill('2')
  await app.button('在售商品').click()
  await expect.poll(() => pageRequests().at(-1)).toMatchObject({ keyWord: '2', secondSelect: '1', pageNum: '1' })
  await app.screen.locator('article').first().waitFor()
  await search.fill('别的')
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await expect.poll(() => pageRequests().at(-1)).toMatchObject({ keyWord: '2', secondSelect: '1', pageNum: '2' })
})

test('new rows that fill exactly one page don’t end a list', async ({ app }) => {
  const { orders } = app.office.model
  const shown = orders.at(-1)!
  const hidden = orders.at(-11)!
  await app.open(orderList)
  await card(app, shown.sheetNo).waitFor()
  for (let index = 0; index < 10; index++) orders.push({ ...shown, id: 900000 + index, sheetNo: `NEW${index}` })
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await card(app, hidden.sheetNo).waitFor()
})

test('a list stops loading when the service repeats the same page, and hides its rows if the user loses access', async ({
  app,
}) => {
  const rows = app.office.model.orders.slice(0, 10).map(({ sheetNo }) => ({ id: null, sheetNo, goodsList: null }))
  let payAmount = 0 // differs in every response
  app.office.reply('getOrderInfoListAlone', () => {
    payAmount++
    return { list: rows.map((row) => ({ ...row, payAmount })), totalCount: 99999 }
  })
  await app.open(orderList)
  await card(app, rows[0].sheetNo).waitFor()
  for (let scrolls = 0; scrolls < 5; scrolls++) {
    await app.screen.evaluate((screen) => screen.scrollTo(0, screen.scrollHeight))
    await delay(100)
  }
  expect(app.sent('getOrderInfoListAlone').length).toBeLessThan(4)
  app.office.reply('getOrderInfoListAlone', () => {
    throw new ErrorReply(100, '暂无权限')
  })
  await app.screen.getByPlaceholder('请输入订单编号/商户名称/商品名称').fill('1')
  await app.page.keyboard.press('Enter')
  await card(app, rows[0].sheetNo).waitFor({ state: 'detached' })
})
