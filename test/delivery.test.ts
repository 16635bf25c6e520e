import { formatTime } from '../backoffice/model/time.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import type { Page } from '../src/shell/routes.ts'
import { type App, expect, lostResponse, test, touchEvents } from './app.ts'
import { choosePictures } from './pictures.ts'

const folder = '/pages/carManage_alone'

/** Opens a screen as another user. */
async function signIn(app: App, userName: 'alone' | 'driver', screen: Page) {
  const user = app.office.model.users.find((row) => row.userName === userName && row.companyId === '200001')
  if (app.page.url() === 'about:blank') return app.open(screen, {}, { zqSysUserInfo: user })
  await app.store('zqSysUserInfo', user)
  await app.page.goto(`${app.host}/#${screen}`)
  await app.page.reload()
}

/** Draws a signature. */
async function sign(app: App) {
  const pad = app.screen.locator('canvas')
  await pad.click({ trial: true }) // waits until it has stopped moving
  const { x, y } = (await pad.boundingBox())!
  const touch = await touchEvents(app.page)
  await touch('touchStart', { x: x + 50, y: y + 50 })
  await touch('touchMove', { x: x + 90, y: y + 120 })
  await touch('touchMove', { x: x + 150, y: y + 60 })
  await touch('touchEnd')
}

/** Checks the numbers of tasks and waybills on the start screen of the deliveries. */
async function expectCounts(app: App, ...numbers: number[]) {
  await app.page.goto(`${app.host}/#${folder}/carManage`)
  await expect.poll(() => app.screen.locator('.tiles .van-badge').allInnerTexts()).toEqual(numbers.map(String))
}

/** Chooses the first car in the open sheet and assigns the tasks. */
async function assign(app: App) {
  await app.screen.locator('.search-sheet .chips button').first().click()
  await app.screen.locator('.search-sheet').getByRole('button', { name: '确定' }).click()
}

test('delivery tasks are assigned to drivers; drivers can also take tasks themselves', async ({ app }) => {
  const { model } = app.office
  const [first, second] = model.drivers
  model.waybills = model.waybills.filter(({ signed }) => signed)
  const before = model.waybills.length
  const newWaybills = () => model.waybills.slice(before)
  const checkboxes = app.screen.locator('article .van-checkbox')
  const select = async (rows: number) => {
    for (let row = 0; row < rows; row++) await checkboxes.nth(row).click()
  }

  await signIn(app, 'alone', `${folder}/distributionTask`)
  for (const [driver, car] of [
    [first, 1],
    [second, 0],
  ] as const) {
    await app.pause()
    await app.button('批量派单').click()
    await select(5)
    await app.button('立即派单').click()
    const driverCard = app.screen.locator('.search-sheet .card', { hasText: driver.name })
    await driverCard.getByRole('button').nth(car).click()
    await app.screen.locator('.search-sheet').getByRole('button', { name: '确定' }).dblclick()
    await expect.poll(() => newWaybills().filter(({ driverId }) => driverId === driver.sysUserId).length).toBe(5)
    await app.text('全选').waitFor({ state: 'hidden' })
  }
  expect(new Set(newWaybills().map(({ carId }) => carId))).toEqual(new Set([first.carIdList[1], second.carIdList[0]]))
  await expectCounts(app, 9, 10)

  await signIn(app, 'driver', `${folder}/distributionTask`)
  await app.button('批量领取').click()
  await select(3)
  await app.button('立即领取').click()
  await app.button('确认领单').click()
  await app.button('确定').dblclick()
  await app.text('全选').waitFor({ state: 'hidden' })
  await expectCounts(app, 6, 8)
  expect(newWaybills()).toHaveLength(13)
})

test('after a lost response, a task can’t be assigned again from a list that is still reloading', async ({ app }) => {
  await signIn(app, 'alone', `${folder}/distributionTask`)
  const [, number] = (await app.text(/单号：/).textContent())!.split(/[：\s]+/)
  await app.text(RegExp(number)).click()
  await app.button('立即派单').click()
  await app.loseAnswer('distributeWaybillOrder')
  await assign(app)
  await app.answer(lostResponse)
  const release = app.holdReplies('getDeliveryTaskList')
  await app.page.goBack()
  await app.button('派单').click()
  await assign(app)
  release()
  await app.text(RegExp(number)).waitFor({ state: 'detached' })
  expect(app.sent('distributeWaybillOrder')).toHaveLength(1)
})

test('“select all” assigns only the tasks that match the search', async ({ app }) => {
  const { model } = app.office
  const before = model.waybills.length
  const nameOf = ({ sortId }: (typeof model.waybills)[0]) => {
    const { customerId } = model.pickingOrders.find(({ id }) => id === sortId)!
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

test('after a refusal, a long list still shows every open task, and the selected ones stay selected', async ({
  app,
}) => {
  const { model } = app.office
  const tasks = model.pickingOrders.filter(({ status }) => status === 5).slice(-35)
  const numbers = tasks.map(({ sheetNo }) => sheetNo).reverse() // as in the list
  model.waybills = model.waybills.filter(({ sortId }) => !tasks.some(({ id }) => id === sortId))
  for (const task of tasks) {
    task.reviewTime = formatTime(new Date())
    model.orders.find(({ id }) => id === task.orderId)!.status = 4
  }
  const cards = app.screen.locator('article')
  const shown = async () => {
    const texts = await cards.allTextContents()
    return numbers.filter((number) => texts.some((text) => text.includes(number)))
  }
  await signIn(app, 'alone', `${folder}/distributionTask`)
  while ((await cards.count()) < 35) await app.screen.locator('.list-end').scrollIntoViewIfNeeded()

  const taken = [numbers[0], numbers[1], numbers[34]] // by a colleague
  for (const { id, sheetNo } of tasks)
    if (taken.includes(sheetNo)) model.waybills.push({ ...model.waybills.at(-1)!, id, sortId: id, signed: undefined })
  const open = numbers.filter((number) => !taken.includes(number))
  const requests = app.sent('getDeliveryTaskList').length
  await cards.last().getByRole('button', { name: '派单' }).click()
  await assign(app)
  await expect.poll(shown).not.toContain(numbers[34])
  expect(await shown()).toEqual(expect.arrayContaining(open))
  const reloaded = app.sent('getDeliveryTaskList').slice(requests)
  expect(reloaded).toMatchObject([{ pageNum: '1', pageSize: '40' }])

  await app.screen.locator('.search-sheet').waitFor({ state: 'hidden' })
  await app.button('批量派单').click()
  await app.text('全选').click()
  await app.button('立即派单').click()
  app.office.reply('batchDistributeWaybillOrder', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await assign(app)
  await app.toast('系统繁忙')
  await expect.poll(shown).toEqual(open)
  await assign(app)
  await expect.poll(() => app.sent('batchDistributeWaybillOrder')[1]?.ids).toHaveLength(32)
})

/** Puts the last `count` waybills of a driver into a state. All others are delivered. */
function waybillsOf({ office: { model } }: App, count: number, state: object, [{ sysUserId }] = model.drivers) {
  model.waybills = model.waybills.filter(({ signed }) => signed)
  const waybills = model.waybills.filter(({ driverId }) => driverId === sysUserId).slice(-count)
  for (const waybill of waybills)
    Object.assign(waybill, { departed: undefined, signed: undefined, isLoaded: false }, state)
  const orderOf = ({ sortId }: (typeof waybills)[0]) => {
    const { orderId } = model.pickingOrders.find(({ id }) => id === sortId)!
    return model.orders.find(({ id }) => id === orderId)!
  }
  for (const order of model.orders) if (order.status === 4 || order.status === 5) order.status = 7
  for (const waybill of waybills) orderOf(waybill).status = waybill.departed ? 5 : 4
  return { waybills, statuses: () => waybills.map((waybill) => orderOf(waybill).status) }
}

test('a driver loads the car, departs, opens the navigation, collects signatures and cancels a delivery', async ({
  app,
}) => {
  const { waybills, statuses } = waybillsOf(app, 5, { time: formatTime() })
  await signIn(app, 'driver', `${folder}/transportManageList`)
  await app.text('待配送(5)').waitFor()
  await app.text(/^单号/).click()
  await app.submit('确认装车')
  await app.text('扫码验货').waitFor()
  await app.button('返回').click()
  await app.button('取消装车').waitFor()
  await app.submit('发车')
  await app.page.getByText('还有4个运单未装车，是否先发车？').waitFor()
  await app.pause()
  await app.button('取消').click()
  await app.submit('一键装车')
  await expect.poll(() => waybills.every(({ isLoaded }) => isLoaded)).toBe(true)
  await app.submit('发车')
  await app.text('暂无可操作的运单').waitFor()
  expect(statuses()).toEqual([5, 5, 5, 5, 5])

  await app.pause()
  await app.text('配送中(5)').click()
  await app.button('签收').waitFor()
  const [first, second] = await app.screen.locator('article h2').allTextContents()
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
  await app.submit('取消配送')
  await app.text('配送中(2)').waitFor()
  expect(waybills.filter(({ signature }) => signature)).toHaveLength(2)
  expect(statuses().sort()).toEqual([4, 5, 5, 7, 7])
  await expectCounts(app, 1, 2)
})

const onTheRoad = { isLoaded: true, departed: formatTime() }

test('a signature is kept if submitting it fails, and never reused for another customer', async ({ app }) => {
  const { waybills } = waybillsOf(app, 2, onTheRoad)
  async function signFor() {
    await app.pause()
    await app.button('确定签收').click()
  }
  async function dismiss(text: string) {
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
    throw new ErrorReply(400, '请稍后签收')
  })
  await signFor()
  await app.toast('请稍后签收')
  app.office.reply('signForWaybillInfoAlone')
  await app.loseAnswer('signForWaybillInfoAlone', false)
  await signFor()
  await dismiss(lostResponse)
  await app.loseAnswer('signForWaybillInfoAlone')
  await signFor()
  await dismiss(lostResponse)
  await app.text('配送中(1)').waitFor()

  await app.button('签收').click()
  await signFor()
  await app.toast('请客户签名')
  expect(waybills.filter(({ signature }) => signature)).toHaveLength(1)
})

test('photos stay with their waybill if the user cancels and signs for another one', async ({ app }) => {
  const { model } = app.office
  const user = model.users.find(({ companyId }) => companyId === '100050')!
  const driver = model.drivers.find(({ sysUserId }) => sysUserId === user.id)!
  const { waybills } = waybillsOf(app, 2, onTheRoad, [driver])
  const pictures = app.screen.locator('.van-uploader img')
  const addPhotos = async (...sides: number[]) => {
    const before = await pictures.count()
    await choosePictures(app, sides)
    await expect.poll(() => pictures.count()).toBe(before + sides.length)
  }
  await app.open(`${folder}/transportManageList`, {}, { zqSysUserInfo: user })
  await app.text('配送中(2)').click()
  const buttons = app.screen.getByRole('button', { name: '签收', exact: true })
  await buttons.first().click()
  await addPhotos(50, 900)
  await expect.poll(() => pictures.last().evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(540)
  await app.button('取消').click()
  await buttons.last().click()
  await addPhotos(60)
  await app.button('确认签收').click()
  await app.text('配送中(1)').waitFor()
  await buttons.click()
  await app.button('确认签收').click()
  await app.text('暂无可操作的运单').waitFor()
  expect(waybills.map(({ photos }) => photos.length).sort()).toEqual([1, 2])
})

test('the waybill filter is kept, but not a trip of an earlier day; the task list starts unfiltered', async ({
  app,
}) => {
  const day = (ago: number) => formatTime(new Date(Date.now() - ago * 86400000)).slice(0, 10)
  const trip = { carDay: '今天', dateDay: day(1), trainNumber: '第2车' }
  const distributionTaskInfo = { selectTimeImdex: 0, timeRange: [day(1), day(1)], ...trip }
  const user = app.office.model.users.find(({ isDriver }) => isDriver)
  await app.open(`${folder}/transportManageList`, {}, { zqSysUserInfo: user, distributionTaskInfo })
  const last = (name: 'getWaybillInfoAloneList' | 'getDeliveryTaskList') => expect.poll(() => app.sent(name).at(-1))
  const until = { endTime: `${day(0)} 23:59:59` }
  await last('getWaybillInfoAloneList').toMatchObject({
    ...until,
    startTime: `${day(0)} 00:00:00`,
    dateDay: '',
    trainNumber: '',
  })
  await app.button('筛选').click()
  await app.text('车次筛选').click()
  await app.page.locator('.van-picker__confirm:visible').click()
  await app.text('今天第2车').waitFor()
  await app.button('近30天').click()
  await app.button('确定').click()
  await last('getWaybillInfoAloneList').toMatchObject({ ...until, startTime: `${day(30)} 00:00:00`, dateDay: day(0) })
  await app.page.goto(`${app.host}/#${folder}/distributionTask`)
  await last('getDeliveryTaskList').toMatchObject({ ...until, startTime: `${day(7)} 00:00:00` })
})
