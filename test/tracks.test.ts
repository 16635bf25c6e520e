import { expect, test } from './app.ts'

const folder = '/pages/carManage_alone'

/**
 * Customers north of the phone, at these distances in thousandths of a degree. 0 means that the position is unknown.
 */
const customersAt = (...north: number[]) =>
  north.map((distance, index) => ({
    id: 900 + index,
    realName: `老板${distance}`,
    positioningLongitudeAndLatitude: distance ? `120.2,${30.2 + distance / 1000}` : null,
    positioningAddress: `滨盛路${distance}号`,
  }))

test('the route starts with the nearest customer; each customer can be opened in the map app', async ({ app }) => {
  await app.setPosition()
  await app.context.route('https://uri.amap.com/**', (route) => route.fulfill({ body: '' }))
  app.office.reply('getRoutePlanningReceptionUserInfo', () => customersAt(20, 3, 0, 11))
  const routeRequests: URL[] = []
  app.page.on('request', (request) => {
    if (request.url().includes('/direction/driving')) routeRequests.push(new URL(request.url()))
  })
  await app.open(`${folder}/routerPlan`)
  const page = app.page.frameLocator('iframe')
  await page.getByText('途径3地：滨盛路3号').waitFor()
  await page.getByText(/^全程\d\.\d\d公里 耗时\d+分钟$/).waitFor()
  const [params] = routeRequests.map(({ searchParams }) => searchParams)
  // Coordinates of Chinese maps differ from GPS by a few hundred metres.
  expect(params.get('origin')).toMatch(/^120\.20[45]\d+,30\.19[78]\d+$/)
  expect([params.get('waypoints'), params.get('destination')]).toEqual([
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
  const target = new URL((await opened).url()).searchParams
  expect([target.get('position'), target.get('name')]).toEqual(['120.2,30.22', '滨盛路20号'])
})

test('a route can have 30 customers; if the map service fails, straight distances are shown', async ({ app }) => {
  await app.setPosition()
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
  await page.getByText('全程61.78公里', { exact: true }).waitFor()
})

/** A track with one position for each type, 0.01 degrees apart. Type 0 has no position. */
const placesOf = (...kinds: number[]) =>
  kinds.map((routeTrackType, index) => ({
    routeTrackType,
    positioningLongitudeAndLatitude: routeTrackType ? `${120.2 + index / 100},30.2` : null,
    positioningAddress: `第${index + 1}处<b>`,
  }))

test('the map shows the track of the selected driver; a late response for another driver is ignored', async ({
  app,
}) => {
  await app.setPosition()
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
  await app.page.reload() // phones reload the app after long calls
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

test('a timeline opens the driver’s history, and each of its days opens the map', async ({ app }) => {
  const { drivers, waybills } = app.office.model
  const { sysUserId, name } = drivers[1]
  const day = waybills
    .filter(({ driverId, signed }) => driverId === sysUserId && signed)
    .at(-1)!
    .signed!.slice(0, 10)
  const query = {
    chooseSysUserInfo: JSON.stringify({ sysUserId, name }),
    selectTime: JSON.stringify({ startTime: day, endTime: day }),
  }
  await app.open(`${folder}/historicalTrackInfo`, query)
  await app.text(/当班开始$/).waitFor()
  await app.text(/^拜访客户：/).waitFor()
  await app.button('历史轨迹').click()
  await app.text(/^行驶/).click()
  await app.button(name).waitFor()
  const times = { startTime: `${day} 00:00:00`, endTime: `${day} 23:59:59` }
  await expect.poll(() => app.sent('getRouteTrackRecordDetail')).toMatchObject([times])
  await expect.poll(() => app.sent('getRouteTrackRecord')).toMatchObject([{ sysUserId: String(sysUserId), ...times }])
})
