/** The remembered password, in the protected storage of the phone. */
import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { isNative } from './device'

const key = 'password'
/** Browsers have no protected storage: the password is lost when the page is closed. */
let inMemory: string | null = null

export const readPassword = async () => (isNative ? await SecureStorage.getItem(key) : inMemory)

export async function savePassword(password: string) {
  if (isNative) await SecureStorage.setItem(key, password)
  else inMemory = password
}

export async function deletePassword() {
  if (isNative) await SecureStorage.removeItem(key)
  else inMemory = null
}
