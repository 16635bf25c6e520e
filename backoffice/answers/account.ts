import { accountOf, type User } from '../model/company.ts'
import { configOverrides } from '../model/workspace.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, type Params } from '../reply.ts'

const withoutPassword = ({ password, ...user }: User) => user

function getLogin({ account, password, companyId, isMobileAdminLogin }: Params, { users }: Model) {
  const byMobile = isMobileAdminLogin === 'true'
  const matches = users.filter(
    (user) =>
      user.password === password &&
      (byMobile ? user.mobile === account : user.userName === account && user.companyId === companyId),
  )
  if (!matches.length) throw new ErrorReply(400, '账号或密码错误，请重新输入')
  return byMobile ? matches.map(withoutPassword) : withoutPassword(matches[0])
}

const ownUser = ({ companyId, sysUserId }: Params, { users }: Model) =>
  users.find((user) => user.companyId === companyId && user.id === Number(sysUserId))!

const changePassword: Answer = (params, model) => {
  const user = ownUser(params, model)
  if (params.oldInitPassword !== user.password) throw new ErrorReply(400, '旧密码不正确')
  if (params.newInitPassword !== params.reNewInitPassword) throw new ErrorReply(400, '两次输入的新密码不一致')
  user.password = params.newInitPassword
}

function saveSettings(params: Params, { settings }: Model) {
  const entries = Object.entries(settings).map(([name, old]) => [
    name,
    typeof old === 'number' ? Number(params[name] || Number.NaN) : old,
  ])
  if (entries.some(([, value]) => Number.isNaN(value))) throw new ErrorReply(400, '请输入正确的数值')
  Object.assign(settings, Object.fromEntries(entries))
}

export const account: Answers = {
  getLogin,
  updateLoginInfo: (params, model) => [withoutPassword(ownUser({ ...params, sysUserId: params.id }, model))],
  saveSysUserClientInfo() {},
  delSysUserClientInfo() {},
  cancelSysUser(params, model) {
    const user = ownUser(params, model)
    model.users = model.users.filter((other) => other !== user)
  },
  batchUpdateUserPassword: changePassword,
  updateUserPasswordAlone: changePassword,

  sendVerifyCode() {},
  sendRegisterCode() {},
  registerUser({ tel, companyName, pass, verificateCode }, { users, staff }) {
    // No text message is sent: the code is the end of the phone number.
    if (verificateCode !== tel.slice(-6)) throw new ErrorReply(400, '验证码不正确')
    if (users.some((user) => user.mobile === tel)) throw new ErrorReply(400, '该手机号已注册')
    const companyId = String(Math.max(...users.map((user) => Number(user.companyId))) + 1)
    const user = { ...accountOf(staff[0], false, tel), companyId, companyName, mobile: tel, password: pass }
    users.push(user)
    return withoutPassword(user)
  },

  getCompanyConfiguration: ({ companyId }, { config }) => ({ ...config, ...configOverrides[companyId] }),
  getSysConfig: () => ({ isStartOrganization: true }),
  getSystemConfigInfoDock: (_, { settings }) => settings,
  getConfigurationInfoAlone: (_, { settings }) => settings,
  updateSystemConfigInfoDock: saveSettings,
  updateConfigurationAlone: saveSettings,

  getWxPublicInfo: (_, { notices }) => notices,
  enableWxPublicUserRelationInfo({ relationId, isOpen }, { notices }) {
    notices.templateList.find(({ id }) => id === Number(relationId))!.isOpen = isOpen === 'true'
  },

  /** Status 200 would mean that a newer version is available. */
  getAutomaticUpgradeInfoDock() {
    throw new ErrorReply(400, '已是最新版本')
  },
}
