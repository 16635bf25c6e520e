import { type App, expect, test } from './app.ts'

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
  await app.open('/pages/carManage_alone/routerPlan')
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
  await app.open('/pages/carManage_alone/routerPlan')
  const page = app.page.frameLocator('iframe')
  await page.getByText(/耗时/).waitFor()
  await app.context.route('**/direction/driving*', (route) =>
    route.fulfill({ json: { status: '0', info: 'OVER_QUOTA' } }),
  )
  await app.page.reload()
  await page.getByText('获取驾车数据失败：OVER_QUOTA').waitFor()
  await page.getByText('全程51.76公里', { exact: true }).waitFor()
})
