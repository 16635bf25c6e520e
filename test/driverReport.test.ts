import { Refuse } from '../backoffice/reply.ts'
import type { Page, Tab } from '../src/shell/routes.ts'
import { type App, expect, test } from './app.ts'

const waybills = '/pages/carManage_alone/transportManageList'
const home = '/pages/home/home'

/** Signs somebody in. The app's clock begins at a minute of today, and jumps when it is told to. */
async function open(app: App, userName: string, screen: Page | Tab, [hours, minutes] = [10, 0]) {
  await app.page.clock.install({ time: new Date().setHours(hours, minutes) })
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ latitude: 30.2, longitude: 120.2 })
  await app.open(screen, {}, { zqSysUserInfo: app.office.model.users.find((user) => user.userName === userName) })
}

async function depart(app: App) {
  await app.button('发车').click()
  await app.button('确定').click()
}

/** How many reports there are so long after the last look. */
async function after(app: App, time: string) {
  await app.page.clock.fastForward(time)
  await app.page.waitForTimeout(500)
  return app.sent('addRouteTrackRecord').length
}

test('from his departure on a driver is reported with the nearest customer, until all is delivered', async ({
  app,
}) => {
  const { office } = app
  const positions = [null, '120.3,30.2', '120.21,30.2']
  office.reply('getRoutePlanningReceptionUserInfo', () =>
    positions.map((positioningLongitudeAndLatitude, id) => ({ id, positioningLongitudeAndLatitude })),
  )
  office.reply('batchDeliveryWaybillInfoAlone', () => {})
  office.reply('addRouteTrackRecord', () => {})
  await open(app, 'driver', waybills)
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  expect(await after(app, '04:50')).toBe(0)
  expect(await after(app, '00:15')).toBe(1)
  const [report] = app.sent('addRouteTrackRecord')
  expect(report).toMatchObject({ companyId: '200001', sysUserId: '114', userId: '2' })
  expect(report.positioningAddress).toMatch(/^广东省/)

  office.reply('addRouteTrackRecord', () => {
    throw new Refuse(300, '')
  })
  expect(await after(app, '05:05')).toBe(2)
  expect(await after(app, '05:05')).toBe(2)
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(2)
  expect(await after(app, '05:05')).toBe(3)
})

test('nobody is followed through the night, nor who delivers nothing today', async ({ app }) => {
  const { office } = app
  await open(app, 'driver', waybills, [23, 57])
  office.reply('batchDeliveryWaybillInfoAlone', () => {})
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  await app.loseAnswer('addRouteTrackRecord')
  expect(await after(app, '05:05')).toBe(1)
  expect(await after(app, '05:05')).toBe(1)

  for (const userName of ['alone', 'dock', 'driver']) {
    const user = office.model.users.find((one) => one.userName === userName)
    await app.page.evaluate((record) => localStorage.setItem('zqSysUserInfo', JSON.stringify(record)), user)
    await app.page.goto(`${app.host}/index.html?${userName}#${home}`)
    await expect.poll(() => app.sent('checkWaybillInfoAloneDelivery').at(-1)?.companyId).toBe(user!.companyId)
    expect(await after(app, '05:05')).toBe(1)
  }
})

test('after a departure without an answer, or a reload by the phone, the service says whether he delivers', async ({
  app,
}) => {
  await open(app, 'driver', waybills)
  await app.button('一键装车').click()
  await app.button('确定').click()
  await app.button('取消装车').waitFor()
  await app.loseAnswer('batchDeliveryWaybillInfoAlone')
  await app.page.waitForTimeout(350)
  await depart(app)
  await app.page.getByText(/不确定操作是否已经生效/).waitFor()
  await app.button('确定').click()
  await app.text('暂无可操作的运单').waitFor()
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  expect(await after(app, '05:05')).toBe(1)
  await app.page.reload()
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(2)
  expect(await after(app, '05:05')).toBe(2)
  expect(app.office.model.reports).toHaveLength(2)
})

interface Phone {
  /** What its own code was asked to do. */
  calls: string[]
  isInFront: boolean
  hear(fix: object | null, error?: object): void
}

/** A phone tells positions by itself, and refuses to begin while another app is in front. */
function bePhone() {
  const phone: Phone = { calls: [], isInFront: false, hear() {} }
  const methods = Object.entries({ start: 'callback', stop: 'promise', addListener: 'callback' })
  Object.assign(window, {
    phone,
    CapacitorCustomPlatform: { name: 'phone', plugins: {} },
    Capacitor: {
      PluginHeaders: ['BackgroundGeolocation', 'Keyboard'].map((name) => ({
        name,
        methods: methods.map(([name, rtype]) => ({ name, rtype })),
      })),
      nativePromise: async (_: string, method: string) => void phone.calls.push(method),
      nativeCallback(_: string, method: string, __: object, hear: Phone['hear']) {
        if (method === 'start') phone.calls.push(method)
        if (phone.isInFront) phone.hear = hear
        else hear(null, { code: 'FOREGROUND_SERVICE_START_NOT_ALLOWED' })
      },
    },
  })
}

test('a phone tells positions also from the pocket: the first that comes when a report is due is reported', async ({
  app,
}) => {
  const phone = <T>(run: (phone: Phone) => T) => app.page.evaluate(`(${run})(window.phone)`) as Promise<T>
  const calls = () => phone(({ calls }) => calls.join(' '))
  const tell = () => phone(({ hear }) => hear({ latitude: 30.2, longitude: 120.2 }))

  await app.context.addInitScript(bePhone)
  app.office.reply('batchDeliveryWaybillInfoAlone', () => {})
  app.office.reply('addRouteTrackRecord', () => {})
  await open(app, 'driver', waybills)
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  expect(await calls()).toBe('stop start')
  await phone((one) => {
    one.isInFront = true
  })
  await app.takeCall()
  await expect.poll(calls).toBe('stop start stop start')

  await tell()
  expect(await after(app, '05:05')).toBe(0)
  await tell()
  await tell()
  expect(await after(app, '00:01')).toBe(1)
  app.office.reply('addRouteTrackRecord', () => {
    throw new Refuse(300, '')
  })
  await after(app, '05:05')
  await tell()
  await expect.poll(calls).toBe('stop start stop start stop')
})
