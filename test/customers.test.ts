import { ErrorReply } from '../backoffice/reply.ts'
import type { ApiName } from '../src/service/endpoints.ts'
import { type App, expect, test } from './app.ts'

const tab = '/pages/customer/customerList'
const dock = '/pages/customer/customerInfo'
const alone = '/pages/customer/customerInfo_alone'

const names = (app: App) => app.screen.locator('article h2').allTextContents()
const fill = (app: App, placeholder: string, text: string) => app.screen.getByPlaceholder(placeholder).fill(text)

/** Switches to the manager of the standalone company. */
const signInAlone = (app: App) =>
  app.store(
    'zqSysUserInfo',
    app.office.model.users.find((user) => !user.dock),
  )

/** Taps a row of the form and chooses a record on the screen that opens. */
async function choose(app: App, row: string, name: string) {
  await app.text(row).click()
  await app.button(name).click()
  await app.button('确定').click()
  await app.text(row).waitFor()
}

test('after editing a connected customer, only its row of the list reloads', async ({ app }) => {
  await app.open(tab)
  const customer = { ...app.office.model.customers[12] }
  const row = app.screen.locator('article').filter({ hasText: customer.mobile })
  await app.screen.locator('article').first().waitFor()
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded() // the customer is on the second page
  await row.click({ trial: true }) // may scroll until the new rows accept taps
  const scrollTop = await app.screen.evaluate((screen) => screen.scrollTop)
  await row.click()

  await app.button('编辑资料').click()
  await choose(app, '价格等级', '三级会员价')
  await app.text('联系号码').click()
  await fill(app, '请输入联系号码', '')
  await app.button('保存').click()
  await app.toast('请输入联系人电话')
  await fill(app, '请输入联系号码', '192 0000')
  await app.button('保存').click()
  await app.button('保存').dblclick()
  await app.answer('是否确认修改客户信息?')
  await app.toast('操作成功')
  const { regions, staff, warehouses } = app.office.model
  const [longitude, latitude] = customer.positioningLongitudeAndLatitude.split(',')
  expect(app.sent('updateReceptionUserInfoDock')).toEqual([
    {
      companyId: '100001',
      userId: String(customer.id),
      account: '192 0000',
      mobile: '192 0000',
      password: customer.password,
      custLevel: '9',
      regionNo: regions.find(({ id }) => id === customer.regionId)!.regionNo,
      regionId: String(customer.regionId),
      deptId: String(customer.deptId),
      businessCode: staff.find(({ id }) => id === customer.salesmanId)!.businessCode,
      branchNo: warehouses.find(({ id }) => id === customer.warehouseId)!.no,
      realName: customer.realName,
      phone: customer.phone,
      email: '',
      idCard: '',
      creditAmt: customer.creditAmount.toFixed(2),
      positioningAddress: customer.positioningAddress,
      longitude,
      latitude,
      isAllowLogin: 'true',
    },
  ])

  await app.button('返回').click()
  await app.text(/192 0000/).waitFor()
  expect(await app.screen.evaluate((screen) => screen.scrollTop)).toBe(scrollTop)
  expect(app.sent('getAllReceptionUserInfoDock').at(-1)).toMatchObject({ userId: String(customer.id), pageSize: '1' })
})

test('a standalone customer is validated and added only once, with a position from the map', async ({ app }) => {
  await app.setPosition()
  await app.open(`${alone}/addCustomer`)
  const expectError = async (text: string) => {
    await app.button('保存').click()
    await app.toast(text)
    await app.pause()
  }
  await expectError('请输入商户名称')
  await app.page.keyboard.insertText('好邻居😀便利店') // the invalid field has the focus
  await fill(app, '请输入联系人姓名(20字以内)', '李雯')
  await fill(app, '请输入联系人电话', '12857110000')
  await expectError('请输入正确的手机号')
  await fill(app, '请输入联系人电话', '13857110000')
  await app.page.route('**/PlaceChooser-*.js', async (route) => {
    await app.pause()
    await app.button('定位').tap() // again, because the map picker is slow to open
    await route.continue()
  })
  await app.button('定位').tap()
  await app.page.locator('.van-popup .bottom-bar').getByText('省').waitFor()
  await app.page.locator('.van-popup').getByRole('button', { name: '确定' }).click()
  await fill(app, '请输入详细地址', '学府路3号')
  await expectError('请选择客户区域')
  const { levels, regions } = app.office.model
  await choose(app, '客户区域', regions[2].regionName)
  await expectError('请选择客户等级')
  await choose(app, '客户等级', levels[1].levelName)
  await fill(app, '请输入联系人身份证号', '330106199013011234')
  await expectError('身份证号格式有误，请重新输入')
  await fill(app, '请输入联系人身份证号', '33010619901201123x')

  await app.button('保存').dblclick()
  await app.answer('是否确认新增客户?')
  await app.page.getByText('新增成功，是否继续新增?').waitFor()
  expect(await app.stored('refreshList')).toBe(true) // also for users who go on adding customers
  await app.answer('新增成功，是否继续新增?', '取消')
  const [sent, ...others] = app.sent('addReceptionUserInfo')
  expect(others).toEqual([])
  expect(sent).toEqual({
    companyId: '200001',
    sysUserId: '101',
    businessName: '好邻居便利店',
    realName: '李雯',
    mobile: '13857110000',
    account: '13857110000',
    password: 'abcd1234',
    idCard: '33010619901201123x',
    detailAddr: '学府路3号',
    longitude: expect.stringMatching(/^120\.2/),
    latitude: expect.stringMatching(/^30\.19/),
    levelId: String(levels[1].id),
    regionId: String(regions[2].id),
    warehouseId: '',
    salesmanId: '',
    routeId: '',
    routeName: '',
  })
})

test('a customer added by a salesman is assigned to that salesman; unsaved input isn’t dropped without asking', async ({
  app,
}) => {
  const salesman = app.office.model.users[2]
  await app.open(`${dock}/addCustomer`, {}, { zqSysUserInfo: salesman })
  await app.text(salesman.name).waitFor()
  await fill(app, '请输入商户名称(20字以内)', '老陈粮油')
  await app.page.goBack()
  await app.answer('信息未保存', '取消')
  await fill(app, '请输入联系人姓名(20字以内)', '老陈')
  await fill(app, '请输入登录账号', '0571860')

  app.office.reply('addReceptionUserInfoDock', () => {
    throw new ErrorReply(400, '登录账号已存在')
  })
  await app.button('保存').click()
  await app.answer('是否确认新增客户?')
  await app.toast('登录账号已存在')
  expect(app.sent('addReceptionUserInfoDock')).toEqual([
    expect.objectContaining({
      businessName: '老陈粮油',
      mobile: '0571860',
      account: '0571860',
      businessId: String(salesman.id),
      branchNo: salesman.branchNo,
      roleId: '12',
      longitude: '',
      latitude: '',
    }),
  ])
  await app.button('返回').click()
  await app.answer('信息未保存')
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
})

test('a customer’s password is never stored on the phone; payment methods that no longer exist are removed', async ({
  app,
}) => {
  app.office.reply('getPaymentInfoListAlone', () => {
    throw new ErrorReply(400, '付款方式加载失败')
  })
  const customer = app.office.model.customers[0]
  Object.assign(customer, { password: 'secret&1', payWays: [1, 9, 3] })
  await app.open(`${alone}/editCustomer`, { userId: customer.id })
  await app.text('登录账号').click()
  await app.screen.getByPlaceholder('请输入登录密码').waitFor()
  await app.page.reload() // by the phone: the form is shown again, because it would not receive the new password
  await app.text('登录账号').click()
  await fill(app, '请输入登录密码', 'secret&2')
  const stored = await app.page.evaluate(() => location.href + JSON.stringify([localStorage, history.state]))
  expect(stored).toContain(customer.account)
  expect(stored).not.toContain('secret')
  await app.button('保存').click()

  await app.text('信誉额度').click()
  await app.button('返回').click() // no question: nothing has changed
  await app.text('信誉额度').click()
  await fill(app, '请输入信誉额度', '2.5')
  await app.handScan('6901234567892') // by mistake
  await app.button('保存').click()
  await app.text('2.50').waitFor()
  await app.button('保存').click()
  await app.answer('是否确认修改客户信息?')
  await expect
    .poll(() => app.sent('updateReceptionUserInfo'))
    .toEqual([expect.objectContaining({ password: 'secret&2', paymentId: '1,9,3', creditAmount: '2.50' })])

  app.office.reply('getPaymentInfoListAlone')
  await app.open(`${alone}/editCustomer`, { userId: customer.id })
  await app.text('付款方式').waitFor()
  await app.button('保存').click()
  await app.answer('是否确认修改客户信息?')
  await expect.poll(() => app.sent('updateReceptionUserInfo')[1]).toMatchObject({ paymentId: '1,3' })
})

test('customers are disabled, enabled and activated after a confirmation', async ({ app }) => {
  const changes: [typeof dock | typeof alone, number, string, ApiName, object][] = [
    [dock, 1, '停用', 'updateReceptionUserStatusDock', { status: '2' }],
    [dock, 2, '启用', 'updateReceptionUserStatusDock', { status: '1' }],
    [dock, 3, '激活', 'activateReceptionUserDock', {}],
    [alone, 1, '停用', 'updateUserStatusInfo', { sign: '3', businessType: '2', status: '1' }],
    [alone, 2, '启用', 'updateUserStatusInfo', { sign: '1', businessType: '4', status: '1' }],
    [alone, 3, '激活', 'updateUserStatusInfo', { sign: '1', businessType: '1', status: '1' }],
  ]
  const customers = app.office.model.customers.filter((customer) => customer.mobile)
  for (const [index, [folder, status, action, api, params]] of changes.entries()) {
    const customer = customers[index]
    customer.status = status
    if (folder === alone) await signInAlone(app)
    await app.open(`${folder}/customerDetail`, { userId: customer.id })
    await app.text(new RegExp(customer.mobile)).waitFor()
    await app.button(action).click()
    await app.answer(`是否确定${action}客户?`)
    await app.button(status === 1 ? '启用' : '停用').waitFor()
    expect(app.sent(api).at(-1)).toMatchObject(params)
    expect(await app.stored('refreshItemCustomer')).toEqual({ userId: customer.id })
  }
})

test('a late response for an earlier filter is ignored', async ({ app }) => {
  const release = app.holdReplies('getAllReceptionUserInfoDock')
  await app.open(tab)
  await expect.poll(() => app.sent('getAllReceptionUserInfoDock').length).toBe(1)
  app.office.reply('getAllReceptionUserInfoDock')
  await app.button('筛选').click()
  await app.button('待激活').click()
  await app.button('确定').click()
  const inactive = app.office.model.customers.filter(({ status }) => status === 3).map((row) => row.businessName)
  await expect.poll(async () => (await names(app))[0]).toBe(inactive[0])
  release()
  await app.page.waitForTimeout(300)
  expect((await names(app)).slice(0, 10)).toEqual(inactive.slice(0, 10))
})

test('the customer list shows only what the user has rights for', async ({ app }) => {
  app.office.reply('getPhonePowerInfoByUserDock', () => ({}))
  await app.open(tab)
  await app.text('您没有查看客户的权限！').waitFor()
  expect(app.sent('getAllReceptionUserInfoDock')).toEqual([])

  // A standalone role without any rights may still see customers, even if some rights fail to load.
  app.office.reply('getPowerInfoByUserAlone', ({ type }) => {
    if (type === '3') throw new ErrorReply(400, '权限查询失败')
    return {}
  })
  await signInAlone(app)
  await app.page.reload()
  await expect.poll(async () => (await names(app)).length).toBeGreaterThan(0)
  expect(await app.button('代客下单').isVisible()).toBe(false)
  expect(app.sent('getAllReceptionUserInfoAlone').filter(({ pageNum }) => pageNum === '1')).toHaveLength(1)

  // In this company only managers may change customers.
  app.office.reply('getPowerInfoByUserAlone')
  const zqSysUserInfo = { ...(await app.stored('zqSysUserInfo')), companyId: 100419, isDefault: false }
  await app.store('zqSysUserInfo', zqSysUserInfo)
  await app.page.reload()
  await app.screen.getByRole('heading', { level: 2 }).first().click()
  await app.button('停用').click()
  await app.toast('您没有停用客户的权限!')
})

test('customers are activated from the to-do list; a second sync is refused', async ({ app }) => {
  const preset = { customerSearchInfo: { customerStyle: [3], departmentInfo: {} }, refreshList: true }
  await app.open(`${dock}/customerListOrder`, { type: 1 }, preset)
  const first = app.screen.locator('article').first()
  await first.getByText('激活客户').click()
  await app.answer('是否确定激活客户?')
  await first.getByText('代客下单').waitFor()
  const [query] = app.sent('getAllReceptionUserInfoDock')
  expect(query).toMatchObject({ statusStr: '3', branchNo: '' })
  expect(query).not.toHaveProperty('deptId') // the department was cleared
  await app.button('同步').click()
  await app.answer('是否确定同步客户信息?')
  await app.toast('同步成功！')
  await app.button('同步').click()
  await app.toast('已同步,请勿重复操作!')
  await app.page.goBack()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
})

test('the customer search remembers its keywords', async ({ app }) => {
  const { custNo, businessName } = app.office.model.customers[200]
  await app.open(`${dock}/searchCustomer`, {}, { historyList: ['粮油'] })
  await app.button('搜索').click()
  await app.toast('请输入搜索关键字')
  await fill(app, '输入商户名称/联系人/手机号', `${custNo}😀`)
  await app.button('搜索').click()
  await expect.poll(() => names(app)).toEqual([businessName])
  await app.button('返回').click()
  await app.button('删除粮油').click()
  expect(await app.stored('historyList')).toEqual([custNo])
  await app.text(custNo).click()
  await expect.poll(() => names(app)).toEqual([businessName])
})

test('delivery addresses are added, changed and deleted', async ({ app }) => {
  const customer = app.office.model.customers.find((row) => row.addresses.length === 1)!
  const { id: userId, custNo, addresses } = customer
  addresses[0].phone = '15400000000'
  await app.open(`${dock}/editCustomerBasePage/allCustomerAddrList`, { userId, custNo })
  await app.button('编辑').click()
  await fill(app, '请输入详细地址', '后门仓库')
  await app.button('保存').dblclick()
  await app.text('后门仓库').waitFor()
  expect(app.sent('updateCustomerAddressInfoDock')).toEqual([
    {
      companyId: '100001',
      addrId: String(addresses[0].id),
      userId: String(userId),
      addrName: addresses[0].name,
      addrPhone: '15400000000',
      detailAddr: '后门仓库',
    },
  ])
  await app.button('编辑').click()
  await fill(app, '请输入手机号码', '15400000001')
  await app.button('保存').click()
  await app.toast('手机号格式错误!')
  await app.button('删除').click()
  await app.answer('是否确定删除该地址?')
  await app.text('暂无相关数据').waitFor()

  await signInAlone(app)
  await app.open(`${alone}/editCustomerBasePage/addAddress`, { userId, custNo })
  await fill(app, '请输入收货人姓名', '马师傅')
  await fill(app, '请输入手机号码', '13857110000')
  await fill(app, '例:6楼301室', '东门')
  await app.button('保存').click()
  await app.toast('请选择地区')
  await app.text('所在地区').click()
  await app.page.locator('.van-picker__confirm').click()
  await app.button('保存').dblclick()
  await app.toast('新增地址成功！')
  expect(app.sent('addCustomerAddressInfo')).toEqual([
    expect.objectContaining({ userId: String(userId), addr: '浙江省 杭州市 滨江区', detailAddr: '东门' }),
  ])
})
