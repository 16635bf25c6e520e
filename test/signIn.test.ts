import { type App, expect, test } from './app.ts'

const signedOut = { zqSysUserInfo: null }
const fill = async (app: App, values: Record<string, string>) => {
  for (const [placeholder, value] of Object.entries(values)) {
    await app.screen.getByPlaceholder(placeholder).fill(value)
  }
}
const waitForScreen = (app: App, path: string) => app.page.waitForURL(`**/#${path}`)
const inputValues = (app: App) =>
  app.screen
    .locator('.van-field input')
    .evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value))

test('a company account signs in and out; its password is remembered, but not in local storage', async ({ app }) => {
  await app.open('', {}, signedOut)
  await waitForScreen(app, '/pages/login/loginIndex')
  await waitForScreen(app, '/pages/login/login')
  await app.button('登录').click()
  await app.toast('请输入企业ID!')
  await fill(app, { 请输入企业ID: '100001', 请输入登录名: 'dock', 请输入登录密码: '654321' })
  await app.button('登录').click()
  await app.toast('账号或密码错误，请重新输入')
  expect(await app.stored('zqSysUserInfo')).toBe(null)

  await fill(app, { 请输入登录密码: '123456' })
  await app.pause()
  await app.text('记住账号密码').click()
  await app.button('登录').click()
  await app.toast('登录成功，即将进入首页....ID!')
  await waitForScreen(app, '/pages/home/home')
  expect(app.sent('getLogin').at(-1)).toEqual({
    account: 'dock',
    password: '123456',
    companyId: '100001',
    isMobileAdminLogin: 'false',
  })
  await expect
    .poll(() => app.sent('saveSysUserClientInfo'))
    .toMatchObject([{ companyId: '100001', userId: '101', clientId: '', isSuper: 'true' }])
  expect(await app.stored('remberUserAccount')).toEqual({ companyId: '100001', userName: 'dock' })
  expect(await app.page.evaluate('JSON.stringify(localStorage)')).not.toContain('123456')

  await app.text('我的').click()
  await app.button('退出登录').click()
  await app.button('确定').click()
  await waitForScreen(app, '/pages/login/login')
  await expect.poll(() => inputValues(app)).toEqual(['100001', 'dock', '123456'])
  expect(await app.stored('zqSysUserInfo')).toBe(null)

  await app.button('立即体验').click()
  await waitForScreen(app, '/pages/home/home')
  expect(app.sent('getLogin').at(-1)).toEqual({ account: 'dock', password: '123456', companyId: '100001' })
})

test('sign-in by mobile number asks for the company and deletes the data of the previous user', async ({ app }) => {
  const [, user] = app.office.model.users
  const customerSearchInfo = { branchInfo: { branchNo: '0002' } }
  const remberUserAccount = { companyId: '100001', userName: 'dock', password: '123456' } // as stored by old versions
  await app.open('/pages/login/login', {}, { customerSearchInfo, remberUserAccount })
  await expect.poll(() => inputValues(app)).toEqual(['100001', 'dock', '123456'])
  expect(await app.stored('remberUserAccount')).toEqual({ companyId: '100001', userName: 'dock' })

  await app.button('手机号登录').click()
  await fill(app, { 请输入手机号: '12800000000' })
  await app.button('登录').click()
  await app.toast('请输入正确的手机号码')
  expect(app.sent('getLogin')).toEqual([])
  await fill(app, { 请输入手机号: user.mobile })
  await app.button('登录').click()
  await app.page.getByText(user.companyName).click()
  await app.button('确定').click()
  await waitForScreen(app, '/pages/home/home')
  expect(app.sent('getLogin')).toEqual([{ account: user.mobile, password: '123456', isMobileAdminLogin: 'true' }])
  expect(app.sent('updateLoginInfo')).toMatchObject([{ companyId: user.companyId }])
  expect(await app.stored('zqSysUserInfo')).toMatchObject({ companyId: user.companyId })
  expect(await app.stored('customerSearchInfo')).toBe(null)
  expect(await app.stored('remberUserAccount')).toEqual({ companyId: '100001', userName: user.mobile })
})

test('a company registers with a code from a text message', async ({ app }) => {
  await app.page.clock.install()
  await app.open('/pages/login/register', {}, signedOut)
  await fill(app, {
    请输入企业名称: '西湖食品',
    请输入手机号: '12912345678',
    设置登录密码: 'abc123',
    请输入验证码: '000000',
  })
  await app.button('发送验证码').click()
  expect(await app.button('发送验证码').isVisible()).toBe(true)
  await fill(app, { 请输入手机号: '13912345678' })
  await app.button('发送验证码').click()
  const sent = /^(已发送|29\d 秒)$/ // the countdown starts after a second
  await app.button(sent).click()
  await app.page.clock.fastForward(1000)
  await app.button(/^29\d 秒$/).waitFor()
  await expect
    .poll(() => app.sent('sendVerifyCode'))
    .toEqual([{ mobile: '13912345678', encryptStr: 'RUHer5w3R4VHdmkBra1j+A==' }])
  await app.page.clock.fastForward(300_000)
  await app.button('重新获取').click()
  await app.button(sent).waitFor()

  await app.button('注册').click()
  await app.toast('验证码不正确')
  await app.button('重新获取').waitFor()
  await fill(app, { 请输入验证码: '345678' })
  await app.page.clock.fastForward(1000)
  await app.button('注册').click()
  await app.toast('登录成功，即将进入首页....ID!')
  await app.page.clock.fastForward(2000)
  await waitForScreen(app, '/pages/home/home')
  expect(app.sent('registerUser').at(-1)).toEqual({
    companyName: '西湖食品',
    tel: '13912345678',
    pass: 'abc123',
    verificateCode: '345678',
    status: '2',
  })
  expect(app.sent('sendRegisterCode')).toEqual([{ mobile: '13912345678' }])
  expect(await app.stored('zqSysUserInfo')).toMatchObject({ companyName: '西湖食品' })
})
