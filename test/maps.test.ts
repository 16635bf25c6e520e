import { expect, test } from './app.ts'

test('the map shows nearby customers and opens the navigation to one of them', async ({ app }) => {
  await app.setPosition()
  await app.context.route('https://uri.amap.com/**', (route) => route.fulfill({ body: '' }))
  // One customer every kilometre, but the sixth has no position and the last two are far away.
  const list = Array.from({ length: 13 }, (_, index) => ({
    id: index + 1,
    businessName: `<b>商户</b>${index + 1}号`,
    positioningLongitudeAndLatitude: index === 5 ? '' : `120.2,${30.2 + 0.009 * (index + 1) + (index > 10 ? 1 : 0)}`,
    positioningAddress: '滨盛路1号&2号',
  }))
  app.office.reply('getAllReceptionUserInfoDock', () => ({ list }))
  await app.open('/pages/customer/customerInfo/customerMap')

  const name = (id: number) => app.text(`<b>商户</b>${id}号`)
  await name(1).waitFor({ state: 'attached' }) // overlapping names are hidden
  expect(await app.screen.locator('.map-mark .icon').count()).toBe(12)
  const isVisible = async (id: number) => {
    const box = (await name(id).boundingBox())!
    return box.y > 100 && box.y < 780
  }
  await expect
    .poll(async () => [await isVisible(1), await isVisible(11), await isVisible(12)])
    .toEqual([true, true, false])

  await app.screen.locator('.map-mark .icon').nth(2).click()
  await app.text('3.30km').waitFor()
  const opened = app.context.waitForEvent('page')
  await app.button('导航').click()
  const route = new URL((await opened).url()).searchParams
  expect(route.get('from')).toMatch(/^120\.204\d+,30\.197\d+,浙江省/) // in the system of Chinese maps
  expect(route.get('to')).toBe('120.2,30.227,滨盛路1号&2号')

  await app.text('业务员').click()
  await app.button('陈晓燕').click()
  await app.button('确定').click()
  await expect.poll(() => app.sent('getAllReceptionUserInfoDock').length).toBe(2)
  expect(app.sent('getAllReceptionUserInfoDock')[1]).toMatchObject({
    isPositioning: '1',
    businessCode: '1002',
    userId: '',
  })
})

test('new customers are found within the chosen distance', async ({ app }) => {
  await app.setPosition()
  await app.open('/pages/home/homePage/newPassengerRadar')
  await app.button('选择').click()
  await app.button('500M').click()
  await app.button('返回').click()
  await app.screen.getByPlaceholder('请输入目的地').fill('超市')
  await app.button('搜索附近客户').click()
  await app.text('附近查询到12家新客户').waitFor()
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  const last = app.screen.locator('article').nth(11)
  await last.getByRole('button', { name: '新增客户' }).click()
  await expect.poll(() => app.screen.getByPlaceholder('请输入商户名称').inputValue()).toMatch(/^超市（.*12号店）$/)
})
