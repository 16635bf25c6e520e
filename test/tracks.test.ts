import { type App, expect, test } from './app.ts'

const folder = '/pages/carManage_alone'

const locate = async ({ context }: App) => {
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 30.2, longitude: 120.2 })
}

/** Customers at so many thousandths of a degree north of the phone; nobody knows where the one at 0 is. */
const customersAt = (...north: number[]) =>
  north.map((distance, index) => ({
    id: 900 + index,
    realName: `老板${distance}`,
    positioningLongitudeAndLatitude: distance ? `120.2,${30.2 + distance / 1000}` : null,
    positioningAddress: `滨盛路${distance}号`,
  }))

test('the route leads to the nearest customer first, and each is handed to the map app', async ({ app }) => {
  await locate(app)
  await app.context.route('https://uri.amap.com/**', (route) => route.fulfill({ body: '' }))
  app.office.reply('getRoutePlanningReceptionUserInfo', () => customersAt(20, 3, 0, 11))
  const asked: URL[] = []
  app.page.on('request', (request) => {
    if (request.url().includes('/direction/driving')) asked.push(new URL(request.url()))
  })
  await app.open(`${folder}/routerPlan`)
  const page = app.page.frameLocator('iframe')
  await page.getByText('途径3地：滨盛路3号').waitFor()
  await page.getByText(/^全程\d\.\d\d公里 耗时\d+分钟$/).waitFor()
  const [way] = asked.map(({ searchParams }) => searchParams)
  // Chinese maps lie some hundred metres beside what the satellites tell.
  expect(way.get('origin')).toMatch(/^120\.20[45]\d+,30\.19[78]\d+$/)
  expect([way.get('waypoints'), way.get('destination')]).toEqual([
    '120.200000,30.203000;120.200000,30.211000',
    '120.200000,30.220000',
  ])

  const next = page.getByRole('button', { name: '下一个客户' })
  for (const name of ['老板11', '老板20']) {
    await next.click()
    await page.getByRole('heading', { name }).waitFor()
  }
  await next.click()
  await page.getByText('最后一个客户了！').waitFor()
  const opened = app.context.waitForEvent('page')
  await page.getByRole('button', { name: '导航' }).click()
  const place = new URL((await opened).url()).searchParams
  expect([place.get('position'), place.get('name')]).toEqual(['120.2,30.22', '滨盛路20号'])
})

test('thirty customers take two requests, and without a way the distances stand', async ({ app }) => {
  await locate(app)
  app.office.reply('getRoutePlanningReceptionUserInfo', () =>
    customersAt(...Array.from({ length: 30 }, (_, index) => index + 1)),
  )
  await app.open(`${folder}/routerPlan`)
  const page = app.page.frameLocator('iframe')
  await page.getByText(/耗时/).waitFor()
  await app.context.route('**/direction/driving*', (route) =>
    route.fulfill({ json: { status: '0', info: 'OVER_QUOTA' } }),
  )
  await app.page.reload()
  await page.getByText('获取驾车数据失败：OVER_QUOTA').waitFor()
  await page.getByText('全程51.76公里', { exact: true }).waitFor()
})

/** A track with a place for each kind, so many thousandths of a degree apart. */
const placesOf = (...kinds: number[]) =>
  kinds.map((routeTrackType, index) => ({
    routeTrackType,
    positioningLongitudeAndLatitude: routeTrackType ? `${120.2 + index / 100},30.2` : null,
    positioningAddress: `第${index + 1}处<b>`,
  }))

test("a driver's day stands on the map; another driver's late answer never covers it", async ({ app }) => {
  await locate(app)
  const [first, second, third] = app.office.model.drivers
  let release = () => {}
  app.office.reply('getRouteTrackRecord', ({ sysUserId }) => {
    if (sysUserId === String(first.sysUserId)) return new Promise((resolve) => (release = () => resolve(placesOf(1))))
    return sysUserId === String(second.sysUserId) ? placesOf(1, 2, 0, 3, 4, 7) : []
  })
  await app.open(`${folder}/historyMap`)
  const choose = async (from: string, to: string) => {
    await app.button(from).click()
    await app.page.locator('.search-sheet').getByRole('button', { name: to }).click()
    await app.button('确定').click()
  }
  await choose(first.name, second.name)
  const marks = app.screen.locator('.map-mark')
  await expect.poll(() => marks.count()).toBe(5)
  release()
  await marks.last().click()
  await app.text('第6处<b>').waitFor()
  expect(await marks.count()).toBe(5)
  await app.page.reload() // as phones do it behind a long call
  await expect.poll(() => marks.count()).toBe(5)

  await app.button('轨迹详情').click()
  await choose(second.name, third.name)
  await expect.poll(() => app.sent('getRouteTrackRecordDetail').length).toBe(2)
  await app.button('返回').click()
  await app.toast('该司机暂无轨迹信息！')
  expect(await marks.count()).toBe(0)
  await app.page.goBack()
  await app.text('应用').waitFor()
})

test('a timeline leads to the days of a driver, and a day to its map', async ({ app }) => {
  const { drivers, waybills } = app.office.model
  const { sysUserId, name } = drivers[1]
  const day = waybills
    .filter(({ driverId, signed }) => driverId === sysUserId && signed)
    .at(-1)!
    .signed!.slice(0, 10)
  const given = {
    chooseSysUserInfo: JSON.stringify({ sysUserId, name }),
    selectTime: JSON.stringify({ startTime: day, endTime: day }),
  }
  await app.open(`${folder}/historicalTrackInfo`, given)
  await app.text(/当班开始$/).waitFor()
  await app.text(/^拜访客户：/).waitFor()
  await app.button('历史轨迹').click()
  await app.text(/^行驶/).click()
  await app.button(name).waitFor()
  const times = { startTime: `${day} 00:00:00`, endTime: `${day} 23:59:59` }
  expect(app.sent('getRouteTrackRecordDetail')).toMatchObject([times])
  expect(app.sent('getRouteTrackRecord')).toMatchObject([{ sysUserId: String(sysUserId), ...times }])
})
