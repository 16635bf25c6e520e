import { reactive } from 'vue'
import { deletePassword, readPassword, savePassword } from '@/platform/credentials'
import { read, remove, write } from '@/store/storage'

/** The data of the sign-in form, filled with the remembered account. */
export function useAccount() {
  const account = reactive({ isMobileAdminLogin: false, companyId: '', userName: '', password: '', checked: false })

  const remembered = read('remberUserAccount')
  if (remembered) {
    Object.assign(account, remembered, { checked: true })
    const { password, ...names } = remembered
    if (password) savePassword(password).then(() => write('remberUserAccount', names))
    else readPassword().then((saved) => (account.password ||= saved ?? ''))
  }
  return account
}

export type Account = ReturnType<typeof useAccount>

/** Saves the account for the next sign-in, or deletes the saved one if the user has unticked the box. */
export async function saveAccount({ companyId, userName, password, checked }: Account) {
  if (checked) {
    write('remberUserAccount', { companyId, userName })
    await savePassword(password)
  } else {
    remove('remberUserAccount')
    await deletePassword()
  }
}
