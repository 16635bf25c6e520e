import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { isNative } from './device'

const entry = 'password'

/** The remembered password. A browser offers no protected store: there it is forgotten with the tab. */
export const readPassword = async () => (isNative ? await SecureStorage.getItem(entry) : sessionStorage.getItem(entry))

export const savePassword = async (password: string) =>
  isNative ? SecureStorage.setItem(entry, password) : sessionStorage.setItem(entry, password)

export const deletePassword = async () =>
  isNative ? SecureStorage.removeItem(entry) : sessionStorage.removeItem(entry)
