import { stamp } from '../backoffice/model/time.ts'
import { Refuse } from '../backoffice/reply.ts'
import type { Page } from '../src/shell/routes.ts'
import { type App, expect, test } from './app.ts'
import { pick } from './pictures.ts'

const folder = '/pages/carManage_alone'

/** Taps in quick succession count as one. */
const pause = ({ page }: App) => page.waitForTimeout(350)

/** Somebody else takes the phone. */
async function signIn(app: App, userName: 'alone' | 'driver', screen: Page) {
  const user = app.office.model.users.find((one) => one.userName === userName && one.companyId === '200001')
  if (app.page.url() === 'about:blank') return app.open(screen, {}, { zqSysUserInfo: user })
  await app.page.evaluate((record) => localStorage.setItem('zqSysUserInfo', JSON.stringify(record)), user)
  await app.page.goto(`${app.host}/#${screen}`)
  await app.page.reload()
}

async function confirm(app: App, button: string) {
  await pause(app)
  await app.button(button).click()
  await app.button('确定').dblclick()
}

/** Draws a line on the pad. */
async function sign(app: App) {
  const pad = app.screen.locator('canvas')
  await pad.click({ trial: true }) // it has come to rest
  const { x, y } = (await pad.boundingBox())!
  const devtools = await app.context.newCDPSession(app.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: x + 50, y: y + 50 })
  await touch('touchMove', { x: x + 90, y: y + 120 })
  await touch('touchMove', { x: x + 150, y: y + 60 })
  await touch('touchEnd')
}

/** The hub counts so many tasks and waybills. */
async function hubCounts(app: App, ...numbers: number[]) {
  await app.page.goto(`${app.host}/#${folder}/carManage`)
  await expect.poll(() => app.screen.locator('.tiles .van-badge').allInnerTexts()).toEqual(numbers.map(String))
}

test('ten tasks go to two drivers, and one of them takes three more', async ({ app }) => {
  const { model } = app.office
  const [own, other] = model.drivers
  model.waybills = model.waybills.filter(({ signed }) => signed)
  const before = model.waybills.length
  const driven = () => model.waybills.slice(before)
  const boxes = app.screen.locator('article .van-checkbox')
  const mark = async (rows: number) => {
    for (let row = 0; row < rows; row++) await boxes.nth(row).click()
  }

  await signIn(app, 'alone', `${folder}/distributionTask`)
  for (const [driver, car] of [
    [own, 1],
    [other, 0],
  ] as const) {
    await pause(app)
    await app.button('批量派单').click()
    await mark(5)
    await app.button('立即派单').click()
    const crew = app.screen.locator('.search-sheet .card', { hasText: driver.name })
    await crew.getByRole('button').nth(car).click()
    await app.screen.locator('.search-sheet').getByRole('button', { name: '确定' }).dblclick()
    await expect.poll(() => driven().filter(({ driverId }) => driverId === driver.sysUserId).length).toBe(5)
    await app.text('全选').waitFor({ state: 'hidden' })
  }
  expect(new Set(driven().map(({ carId }) => carId))).toEqual(new Set([own.carIdList[1], other.carIdList[0]]))
  await hubCounts(app, 9, 10)

  await signIn(app, 'driver', `${folder}/distributionTask`)
  await app.button('批量领取').click()
  await mark(3)
  await app.button('立即领取').click()
  await app.button('确认领单').click()
  await app.button('确定').dblclick()
  await app.text('全选').waitFor({ state: 'hidden' })
  await hubCounts(app, 6, 8)
  expect(driven()).toHaveLength(13)
})

test('all tasks are those that the manager has looked for', async ({ app }) => {
  const { model } = app.office
  const before = model.waybills.length
  const nameOf = ({ sortId }: (typeof model.waybills)[0]) => {
    const { customerId } = model.sortOrders.find(({ id }) => id === sortId)!
    return model.customers.find(({ id }) => id === customerId)!.businessName
  }
  await signIn(app, 'alone', `${folder}/distributionTask`)
  const search = app.screen.getByPlaceholder('请输入客户名称/订单号')
  await search.fill('便利店')
  await search.press('Enter')
  await app.button('批量派单').click()
  await app.text('全选').click()
  await app.button('立即派单').click()
  await app.screen.locator('.search-sheet .chips button').first().click()
  await app.screen.locator('.search-sheet').getByRole('button', { name: '确定' }).click()
  await app.text('暂无可操作的分拣单').waitFor()
  const names = model.waybills.slice(before).map(nameOf)
  expect(names.length).toBeGreaterThan(0)
  expect(names.filter((name) => !name.includes('便利店'))).toEqual([])
})

/** All is delivered, but so many waybills of a driver. */
function waybillsOf({ office: { model } }: App, count: number, state: object, [{ sysUserId }] = model.drivers) {
  model.waybills = model.waybills.filter(({ signed }) => signed)
  const own = model.waybills.filter(({ driverId }) => driverId === sysUserId).slice(-count)
  for (const waybill of own) Object.assign(waybill, { departed: undefined, signed: undefined, isLoaded: false }, state)
  const orderOf = ({ sortId }: (typeof own)[0]) => {
    const { orderId } = model.sortOrders.find(({ id }) => id === sortId)!
    return model.orders.find(({ id }) => id === orderId)!
  }
  for (const order of model.orders) if (order.status === 4 || order.status === 5) order.status = 7
  for (const waybill of own) orderOf(waybill).status = waybill.departed ? 5 : 4
  return { own, statuses: () => own.map((waybill) => orderOf(waybill).status) }
}

test('a driver loads, departs, finds the way, has two waybills signed for and cancels one', async ({ app }) => {
  const { own, statuses } = waybillsOf(app, 5, { time: stamp() })
  await signIn(app, 'driver', `${folder}/transportManageList`)
  await app.text('待配送(5)').waitFor()
  await app.text(/^单号/).click()
  await confirm(app, '确认装车')
  await app.text('扫码验货').waitFor()
  await app.button('返回').click()
  await app.button('取消装车').waitFor()
  await confirm(app, '发车')
  await app.page.getByText('还有4个运单未装车，是否先发车？').waitFor()
  await pause(app)
  await app.button('取消').click()
  await confirm(app, '一键装车')
  await expect.poll(() => own.every(({ isLoaded }) => isLoaded)).toBe(true)
  await confirm(app, '发车')
  await app.text('暂无可操作的运单').waitFor()
  expect(statuses()).toEqual([5, 5, 5, 5, 5])

  await pause(app)
  await app.text('配送中(5)').click()
  await app.button('签收').waitFor()
  const [first, second] = await app.screen.locator('article h2').allInnerTexts()
  await app.page.evaluate(() => {
    window.open = (address) => {
      document.title = String(address)
      return null
    }
  })
  await app.button('开始导航').click()
  await expect.poll(async () => decodeURIComponent(await app.page.title())).toContain(first)
  await app.button('签收').click()
  await sign(app)
  await app.button('确定签收').dblclick()
  await app.text('配送中(4)').waitFor()
  await app.text(/^签收\(\d+\)/).click()
  await app.text(first).waitFor()
  await app.text('配送中(4)').click()
  await app.text(second).click()
  await app.button('签收').click()
  await sign(app)
  await app.button('确认签名').click()
  await app.screen.getByAltText('签名').waitFor()
  await app.button('确定签收').click()
  await app.text('扫码验货').waitFor()
  await app.button('返回').click()
  await app.text('配送中(3)').waitFor()
  await app.text(/^签收\(\d+\)/).waitFor()
  await confirm(app, '取消配送')
  await app.text('配送中(2)').waitFor()
  expect(own.filter(({ signature }) => signature)).toHaveLength(2)
  expect(statuses().sort()).toEqual([4, 5, 5, 7, 7])
  await hubCounts(app, 1, 2)
})

const isUnderWay = { isLoaded: true, departed: stamp() }

test('a signature outlasts whatever goes wrong, and is for one customer', async ({ app }) => {
  const { own } = waybillsOf(app, 2, isUnderWay)
  async function signFor() {
    await pause(app)
    await app.button('确定签收').click()
  }
  async function read(text: string | RegExp) {
    await app.page.getByText(text).waitFor()
    await app.page.locator('.van-dialog__confirm:visible').click()
  }
  await signIn(app, 'driver', `${folder}/transportManageList`)
  await app.text('配送中(2)').click()
  await app.button('签收').click()
  await sign(app)
  await app.page.goBack()
  await app.page.touchscreen.tap(200, 100)

  await app.page.route('**/uploadGoodsImgAlone', (route) => route.abort(), { times: 1 })
  await signFor()
  await app.toast('上传失败,请稍后重试')
  app.office.reply('signForWaybillInfoAlone', () => {
    throw new Refuse(400, '请稍后签收')
  })
  await signFor()
  await app.toast('请稍后签收')
  app.office.reply('signForWaybillInfoAlone')
  await app.loseAnswer('signForWaybillInfoAlone', false)
  await signFor()
  await read(/不确定操作是否已经生效/)
  await app.loseAnswer('signForWaybillInfoAlone')
  await signFor()
  await read(/不确定操作是否已经生效/)
  await app.text('配送中(1)').waitFor()

  await app.button('签收').click()
  await signFor()
  await app.toast('请客户签名')
  expect(own.filter(({ signature }) => signature)).toHaveLength(1)
})

test('photos stay with the waybill that they were taken for', async ({ app }) => {
  const { model } = app.office
  const user = model.users.find(({ companyId }) => companyId === '100050')!
  const driver = model.drivers.find(({ sysUserId }) => sysUserId === user.id)!
  const { own } = waybillsOf(app, 2, isUnderWay, [driver])
  const pictures = app.screen.locator('.van-uploader img')
  const take = async (...sides: number[]) => {
    const before = await pictures.count()
    await pick(app, sides)
    await expect.poll(() => pictures.count()).toBe(before + sides.length)
  }
  await app.open(`${folder}/transportManageList`, {}, { zqSysUserInfo: user })
  await app.text('配送中(2)').click()
  const buttons = app.screen.getByRole('button', { name: '签收', exact: true })
  await buttons.first().click()
  await take(50, 900)
  expect(await pictures.last().evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(540)
  await app.button('取消').click()
  await buttons.last().click()
  await take(60)
  await app.button('确认签收').click()
  await app.text('配送中(1)').waitFor()
  await buttons.click()
  await app.button('确认签收').click()
  await app.text('暂无可操作的运单').waitFor()
  expect(own.map(({ photos }) => photos.length).sort()).toEqual([1, 2])
})

test('the filter of the waybills stays and counts from today; the tasks begin without one', async ({ app }) => {
  const day = (ago: number) => stamp(new Date(Date.now() - ago * 86400000)).slice(0, 10)
  const trip = { carDay: '昨天', dateDay: day(2), trainNumber: '第2车' }
  const distributionTaskInfo = { selectTimeImdex: 0, timeRange: [day(1), day(1)], ...trip }
  const user = app.office.model.users.find(({ isDriver }) => isDriver)
  await app.open(`${folder}/transportManageList`, {}, { zqSysUserInfo: user, distributionTaskInfo })
  const last = (name: 'getWaybillInfoAloneList' | 'getDeliveryTaskList') => expect.poll(() => app.sent(name).at(-1))
  const until = { endTime: `${day(0)} 23:59:59` }
  await last('getWaybillInfoAloneList').toMatchObject({
    ...until,
    startTime: `${day(0)} 00:00:00`,
    dateDay: day(1),
    trainNumber: '第2车',
  })
  await app.button('筛选').click()
  await app.text('昨天第2车').waitFor()
  await app.button('近30天').click()
  await app.button('确定').click()
  await last('getWaybillInfoAloneList').toMatchObject({ ...until, startTime: `${day(30)} 00:00:00`, dateDay: day(1) })
  await app.page.goto(`${app.host}/#${folder}/distributionTask`)
  await last('getDeliveryTaskList').toMatchObject({ ...until, startTime: `${day(7)} 00:00:00` })
})
