import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { isNative } from './device'

const entry = 'password'
/** A browser offers no protected store: there the password is forgotten with the page. */
let inMemory: string | null = null

/** The remembered password. */
export const readPassword = async () => (isNative ? await SecureStorage.getItem(entry) : inMemory)

export async function savePassword(password: string) {
  if (isNative) await SecureStorage.setItem(entry, password)
  else inMemory = password
}

export async function deletePassword() {
  if (isNative) await SecureStorage.removeItem(entry)
  else inMemory = null
}
