import { ErrorReply } from '../backoffice/reply'
import { expect, test } from './app.ts'

const refuse = (status: number, msg: string) => () => {
  throw new ErrorReply(status, msg)
}

test('settings can be saved only after they have loaded; unchanged values are sent, too', async ({ app }) => {
  app.office.reply('getConfigurationInfoAlone', refuse(400, '稍后再试'))
  await app.open('/pages/mine/systemConfig/systemConfig')
  await app.text('客户设置').click()
  await app.toast('稍后再试')
  expect(await app.button('保存').isVisible()).toBe(false)

  const record = {
    id: 7,
    newCustomersDays: 30,
    loyalCustomersDays: 90,
    unsalableDays: 15,
    isFranchisePriceConfigure: false,
  }
  app.office.reply('getConfigurationInfoAlone', () => record)
  await app.button('重试').click()
  await app.screen.locator('input').first().fill('45')
  app.office.reply('updateConfigurationAlone', refuse(400, '天数太多'))
  await app.button('保存').click()
  await app.toast('天数太多')
  expect(app.sent('updateConfigurationAlone')).toEqual([
    {
      id: '7',
      configAloneId: '7',
      companyId: '200001',
      newCustomersDays: '45',
      loyalCustomersDays: '90',
      unsalableDays: '15',
      isFranchisePriceConfigure: 'false',
    },
  ])
})

test('a notification switch returns to its position if the change is refused', async ({ app }) => {
  await app.open('/pages/mine/aboutMine/messageNotification')
  const notice = app.screen.getByRole('switch').first()
  await expect.poll(() => notice.getAttribute('aria-checked')).toBe('true')
  app.office.reply('enableWxPublicUserRelationInfo', refuse(400, '请重新授权'))
  await notice.click()
  await app.toast('请重新授权')
  expect(await notice.getAttribute('aria-checked')).toBe('true')

  app.office.reply('getWxPublicInfo', () => ({ templateList: [{ id: 1, name: '新订单', isOpen: false }] }))
  await app.page.reload()
  await app.text('请前往小程序授权').waitFor()
  await notice.click()
  await app.toast('请先授权')
})

test('the update check reports errors, the latest version or a new one', async ({ app }) => {
  await app.page.route('**/getAutomaticUpgradeInfoDock', (route) => route.abort())
  await app.open('/pages/mine/aboutMine/updateVersion')
  await app.text('检查更新').click()
  await app.toast('连接服务器失败,请稍后重试')
  await app.page.unroute('**/getAutomaticUpgradeInfoDock')
  await app.text('检查更新').click()
  await app.toast('已是最新版本!')

  app.office.reply('getAutomaticUpgradeInfoDock', () => ({ version: 'v1.2.0', isForcedUpdate: false }))
  await app.page.reload()
  await app.button('稍后进行').click()
  await app.text('检查更新').click()
  await app.page.getByText('检测到新版本,是否更新?').waitFor()
  await app.button('确定').click()
  await app.toast('更新失败') // the package doesn't exist
  expect(await app.stored('zqSysUserInfo')).toBeTruthy()
})

test('clearing the cache signs out and deletes the remembered account', async ({ app }) => {
  await app.open('/pages/mine/mine', {}, { remberUserAccount: { companyId: '100001', userName: 'dock' } })
  await app.text('清除缓存').click()
  await app.button('确定').click()
  await app.toast('清除成功!')
  await app.page.waitForURL('**/#/pages/login/login')
  expect(await app.page.evaluate('localStorage.length')).toBe(0)
  expect(app.sent('delSysUserClientInfo')).toEqual([])
})

test('standalone users can change their password', async ({ app }) => {
  await app.open('/pages/mine/mine', {}, { zqSysUserInfo: app.office.model.users.find((user) => !user.dock) })
  await app.text('修改密码').click()
  const fill = (label: string, value: string) => app.screen.getByPlaceholder(`请输入${label}`).fill(value)
  await fill('旧密码', '123456')
  await fill('新密码', 'abc123')
  await app.button('提交').click()
  await app.screen.locator('.van-field__error-message').getByText('请输入确认密码').waitFor()
  await fill('确认密码', 'abc124')
  await app.button('提交').click()
  await app.toast('两次输入的新密码不一致')
  await fill('确认密码', 'abc123')
  await app.pause()
  await app.button('提交').click()
  await app.page.waitForURL('**/#/pages/mine/mine')
  expect(app.sent('updateUserPasswordAlone').at(-1)).toMatchObject({ companyId: '200001', newInitPassword: 'abc123' })
})
