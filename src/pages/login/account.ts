import { reactive } from 'vue'
import { deletePassword, readPassword, savePassword } from '@/platform/credentials'
import { read, remove, write } from '@/store/storage'

/** What the user types to sign in. It begins with the remembered account. */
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

/** Offers the account at the next sign-in, or forgets it. */
export async function remember({ companyId, userName, password, checked }: Account) {
  if (checked) {
    write('remberUserAccount', { companyId, userName })
    await savePassword(password)
  } else {
    remove('remberUserAccount')
    await deletePassword()
  }
}
