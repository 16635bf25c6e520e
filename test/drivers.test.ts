import { type App, expect, test } from './app.ts'

const folder = '/pages/carManage_alone'

const confirm = async (app: App, question: string) => {
  const dialog = app.page.getByRole('dialog').filter({ hasText: question })
  await dialog.getByRole('button', { name: '确定' }).dblclick()
}

test('several drivers can be added in a row; an edited driver keeps the position in the list', async ({ app }) => {
  const { drivers, cars } = app.office.model
  drivers.push(
    ...Array.from({ length: 12 }, (_, index) => ({ ...drivers[0], id: 900 + index, name: `老师傅${index}` })),
  )
  await app.open(`${folder}/driverManageList`)
  await app.button('新增司机').click()
  await app.button('保存').click()
  await app.toast('请输入司机名称')

  const name = app.screen.getByLabel('司机名称')
  const chosenCars = { 新手甲: [cars[2], cars[0], cars[2], cars[1]], 新手乙: [cars[3]] }
  for (const [driver, driverCars] of Object.entries(chosenCars)) {
    await name.fill(driver)
    await app.screen.getByLabel('司机电话').fill('13900001111')
    await app.screen.getByLabel('车牌号').click()
    for (const { carNumber } of driverCars) {
      await app.page.getByPlaceholder('请输入车牌号').fill(carNumber)
      await app.button('搜索').click()
      await expect.poll(() => app.page.locator('.search-sheet button.van-cell').allInnerTexts()).toEqual([carNumber])
      await app.button(carNumber).click()
    }
    await app.button('确定').click()
    await app.button('保存').dblclick()
    await confirm(app, '是否确定新增司机?')
    const isLast = driver === '新手乙'
    const next = app.page.getByRole('dialog').filter({ hasText: '新增成功，是否继续新增?' })
    await next.getByRole('button', { name: isLast ? '取消' : '确定' }).click()
  }
  await app.text('新手乙').waitFor()
  await app.text('当前司机共17位').waitFor()
  const defaults = {
    isDriver: '1',
    carNumber: '',
    carType: '2',
    carValue: '中型货车',
    driverType: '1',
    driverValue: '自营车辆',
  }
  expect(app.sent('addSysUserInfo')).toMatchObject([
    { ...defaults, name: '新手甲', carIdList: [String(cars[0].id), String(cars[1].id)] },
    { ...defaults, name: '新手乙', carIdList: [String(cars[3].id)] },
  ])

  const last = app.screen.locator('article').nth(14)
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await last.click()
  await app.screen.getByRole('switch').click()
  await expect.poll(() => app.sent('updateDriverInfoAloneStatus')).toMatchObject([{ isEnable: '0' }])
  await app.button('编辑').click()
  await name.fill('换了名字')
  await app.screen.getByLabel('车牌号').click()
  for (const car of drivers[14].carIdList) await app.button(cars.find(({ id }) => id === car)!.carNumber).click()
  await app.button('确定').click()
  await app.button('保存').click()
  await app.toast('请选择车牌号')
  await app.screen.getByLabel('车牌号').click()
  await app.button(cars[4].carNumber).click()
  await app.button('确定').click()
  await app.button('保存').click()
  await confirm(app, '是否确定编辑司机?')
  await app.button('返回').click()
  await last.getByText('换了名字').waitFor()
  expect(app.sent('editDriverInfoAlone')).toMatchObject([
    {
      id: String(drivers[14].id),
      sysUserId: '101',
      driverName: '换了名字',
      carIdList: [String(cars[4].id)],
      isEnable: '0',
    },
  ])
  expect(await app.screen.locator('article').count()).toBe(17)
  expect((await last.boundingBox())!.y).toBeLessThan(780)
})

test('a scheduling rule keeps selected routes that the search hides', async ({ app }) => {
  const { routes, drivers } = app.office.model
  const [first, second] = drivers[1].routeIdList.map((id) => routes.find((route) => route.id === id)!)
  await app.open(`${folder}/scheduRulesList`)
  await app.text(new RegExp(drivers[1].name)).click()
  await app.button('添加路线').click()
  await app.button(first.routeName).click()
  const search = app.screen.getByPlaceholder('搜索路线')
  await search.fill(routes[7].routeName)
  await search.press('Enter')
  await app.button(second.routeName).waitFor({ state: 'hidden' })
  await app.button(routes[7].routeName).click()

  await app.loseAnswer('getSchedulingRulesDetail') // the old routes must not replace the saved ones
  await app.button('添加').click()
  await confirm(app, '是否确定添加路线?')
  await app.toast('网络异常，请稍后重试')
  await app.button('添加路线').click()
  const selected = app.screen.locator('[aria-pressed=true]')
  await expect.poll(() => selected.allInnerTexts()).toEqual([second.routeName, routes[7].routeName])
  await app.button('返回').click()
  await app.button('返回').click()
  await app.text(`配送路线：${second.routeName}、${routes[7].routeName}`).waitFor()
  expect(app.sent('bindSchedulingRulesDriverAndRoute')).toMatchObject([
    { routeIdList: [second.id, routes[7].id].map(String) },
  ])
  const driverId = String(drivers[1].sysUserId)
  expect(app.sent('getSchedulingRulesList').slice(1)).toMatchObject([{ selectSysUserId: driverId, pageSize: '1' }])
})
