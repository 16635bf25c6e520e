import { ErrorReply } from '../backoffice/reply.ts'
import { expect, test } from './app.ts'

const folder = '/pages/carManage_alone'
const day = (shift: number) => new Date(Date.now() + shift * 86400000).toLocaleDateString('sv')

test('trips can be filtered by time, driver and car, and list their waybills', async ({ app }) => {
  const { drivers, cars } = app.office.model
  // A filter for "今天" that was saved yesterday means the current day.
  const savedFilter = { selectTimeImdex: 0, timeRange: [day(-1), day(-1)] }
  await app.open(`${folder}/dispatchList`, { keyWord: 'YD' }, { dispatchSearchInfo: savedFilter })
  const queries = () => app.sent('getDispatchCarDetailsStatistics')
  await expect
    .poll(queries)
    .toMatchObject([{ keyWord: 'YD', startTime: `${day(0)} 00:00:00`, endTime: `${day(0)} 23:59:59` }])
  expect(queries()[0]).not.toHaveProperty('driverId')

  await app.button('筛选').click()
  await app.button('近30天').click()
  await app.text('司机名称').click()
  await app.button(drivers[0].name).click()
  await app.button('确定').click()
  await app.text('车牌号').click()
  await app.button(cars[1].carNumber).click()
  await app.page.goBack() // selected, but not confirmed
  await expect.poll(() => app.text(cars[1].carNumber).isVisible()).toBe(false)
  await app.button('确定').click()
  await app.text(/^派车日期/).click()
  await app.text(/^1、运单单号：YD/).waitFor()
  const query = queries()[1]
  expect(query).toMatchObject({ startTime: `${day(-30)} 00:00:00`, driverId: String(drivers[0].sysUserId) })
  expect(query).not.toHaveProperty('carId')
  expect(queries().at(-1)?.detailParam).toMatch(
    new RegExp(`^${drivers[0].sysUserId}_\\d_${day(0).slice(0, 2)}\\d\\d-\\d\\d-\\d\\d$`),
  )
})

test('drivers see their own figures first; the message about a disabled account can be cancelled', async ({ app }) => {
  const driver = app.office.model.users.find(({ isDriver, dock }) => isDriver && !dock)!
  app.office.reply('getDriverDistributionList', (_, _model, defaultReply) => {
    const { zqDriverInfoAloneList: rows } = defaultReply() as { zqDriverInfoAloneList: object[] }
    return { zqDriverInfoAloneList: rows.map((row) => ({ ...row, outAmount: 0 })) }
  })
  await app.open(`${folder}/driverDistribute`, {}, { zqSysUserInfo: driver })
  await app.text('￥0').waitFor()
  expect(app.sent('getDriverDistributionList')).toMatchObject([
    { sysUserId: String(driver.id), startTime: `${day(-7)} 00:00:00`, endTime: `${day(0)} 23:59:59` },
  ])
  app.office.reply('getDriverDistributionList', () => {
    throw new ErrorReply(400, '已停用')
  })
  for (const answer of ['取消', '确定']) {
    await app.button(driver.name).click()
    await app.button('确定').click()
    const notice = app.page.getByRole('dialog').filter({ hasText: '该业务员已停用，请重新登录！' })
    await notice.getByRole('button', { name: answer }).click()
  }
  await app.button('登录').waitFor()
})
