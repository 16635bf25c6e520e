import { ErrorReply } from '../backoffice/reply.ts'
import type { Page, Tab } from '../src/shell/routes.ts'
import { type App, expect, lostResponse, test } from './app.ts'

const waybills = '/pages/carManage_alone/transportManageList'
const home = '/pages/home/home'

/** Opens a screen as a user. The browser's clock starts at this time of today; tests can move it forward. */
async function open(app: App, userName: string, screen: Page | Tab, [hours, minutes] = [10, 0]) {
  await app.page.clock.install({ time: new Date().setHours(hours, minutes) })
  await app.setPosition()
  await app.open(screen, {}, { zqSysUserInfo: app.office.model.users.find((user) => user.userName === userName) })
}

async function depart(app: App) {
  await app.button('发车').click()
  await app.button('确定').click()
}

/** Moves the clock forward and checks the number of position reports so far. */
async function expectReports(app: App, time: string, count: number) {
  const reports = () => app.sent('addRouteTrackRecord').length
  await app.loaded() // pending requests would time out
  await app.page.clock.fastForward(time)
  await expect.poll(reports).toBe(count)
  await app.page.waitForTimeout(500)
  expect(reports()).toBe(count)
}

test('after departure, a driver’s position is reported with the nearest customer until all is delivered', async ({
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
  await expectReports(app, '04:50', 0)
  await expectReports(app, '00:15', 1)
  const [report] = app.sent('addRouteTrackRecord')
  expect(report).toMatchObject({ companyId: '200001', sysUserId: '114', userId: '2' })
  expect(report.positioningAddress).toMatch(/^浙江省/)

  office.reply('addRouteTrackRecord', () => {
    throw new ErrorReply(300, '')
  })
  await expectReports(app, '05:05', 2)
  await expectReports(app, '05:05', 2)
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(2)
  await expectReports(app, '05:05', 3)
})

test('positions are not reported after midnight, nor for users without deliveries today', async ({ app }) => {
  const { office } = app
  await open(app, 'driver', waybills, [23, 57])
  office.reply('batchDeliveryWaybillInfoAlone', () => {})
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  await app.loseAnswer('addRouteTrackRecord')
  await expectReports(app, '05:05', 1)
  await expectReports(app, '05:05', 1)

  for (const userName of ['alone', 'dock', 'driver']) {
    const user = office.model.users.find((row) => row.userName === userName)
    await app.store('zqSysUserInfo', user)
    await app.page.goto(`${app.host}/index.html?${userName}#${home}`)
    await expect.poll(() => app.sent('checkWaybillInfoAloneDelivery').at(-1)?.companyId).toBe(user!.companyId)
    await expectReports(app, '05:05', 1)
  }
})

test('position reports continue after a departure without a response and after a reload', async ({ app }) => {
  await open(app, 'driver', waybills)
  await app.button('一键装车').click()
  await app.button('确定').click()
  await app.button('取消装车').waitFor()
  await app.loseAnswer('batchDeliveryWaybillInfoAlone')
  await app.pause()
  await depart(app)
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.text('暂无可操作的运单').waitFor()
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  await expectReports(app, '05:05', 1)
  await app.page.reload()
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(2)
  await expectReports(app, '05:05', 2)
  expect(app.office.model.reports).toHaveLength(2)
})

test('a driver who has deleted the account isn’t tracked, even if the check for deliveries is still pending', async ({
  app,
}) => {
  app.office.reply('cancelSysUser', () => {})
  let reply: (delivers: boolean) => void
  app.office.reply('checkWaybillInfoAloneDelivery', () => new Promise<boolean>((resolve) => (reply = resolve)))
  await open(app, 'driver', home)
  await expect.poll(() => app.sent('checkWaybillInfoAloneDelivery').length).toBe(1)
  await app.page.getByText('我的', { exact: true }).click()
  await app.submit('注销')
  await app.text('登录').waitFor()
  reply!(true)
  await expectReports(app, '05:05', 0)
  expect(app.sent('getRoutePlanningReceptionUserInfo')).toEqual([])
})

interface Phone {
  /** The native methods that were called. */
  calls: string[]
  isInForeground: boolean
  onPosition(position: object | null, error?: object): void
}

/** Simulates the native position reports. They can't be started while the app is in the background. */
function simulatePhone() {
  const phone: Phone = { calls: [], isInForeground: false, onPosition() {} }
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
      nativeCallback(_: string, method: string, __: object, callback: Phone['onPosition']) {
        if (method === 'start') phone.calls.push(method)
        if (phone.isInForeground) phone.onPosition = callback
        else callback(null, { code: 'FOREGROUND_SERVICE_START_NOT_ALLOWED' })
      },
    },
  })
}

test('phones report positions in the background: when a report is due, the next position is sent', async ({ app }) => {
  const phone = <T>(run: (phone: Phone) => T) => app.page.evaluate(`(${run})(window.phone)`) as Promise<T>
  const calls = () => phone(({ calls }) => calls.join(' '))
  const sendPosition = () => phone(({ onPosition }) => onPosition({ latitude: 30.2, longitude: 120.2 }))

  await app.context.addInitScript(simulatePhone)
  app.office.reply('batchDeliveryWaybillInfoAlone', () => {})
  app.office.reply('addRouteTrackRecord', () => {})
  await open(app, 'driver', waybills)
  await depart(app)
  await expect.poll(() => app.sent('getRoutePlanningReceptionUserInfo').length).toBe(1)
  await expect.poll(calls).toBe('stop start')
  await phone((simulated) => {
    simulated.isInForeground = true
  })
  await app.takeCall()
  await expect.poll(calls).toBe('stop start stop start')

  await sendPosition()
  await expectReports(app, '05:05', 0)
  await sendPosition()
  await sendPosition()
  await expectReports(app, '00:01', 1)
  app.office.reply('addRouteTrackRecord', () => {
    throw new ErrorReply(300, '')
  })
  await expectReports(app, '05:05', 1)
  await sendPosition()
  await expect.poll(calls).toBe('stop start stop start stop')
})
