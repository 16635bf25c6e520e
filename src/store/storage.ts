/** Local storage: every key of the app stands here once, with the record that it holds as JSON text. */
import type { UserInfo } from './user'

export interface Records {
  /** The signed-in user. */
  zqSysUserInfo: UserInfo
  /** The account offered at the next sign-in; its password lies in the protected store of the device. */
  remberUserAccount: { companyId: string; userName: string } | ''
  /** A list that finds true when it is shown reloads. */
  refreshList: boolean
}

export type StorageKey = keyof Records

export function read<K extends StorageKey>(key: K): Records[K] | undefined {
  const text = localStorage.getItem(key)
  try {
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}

export const write = <K extends StorageKey>(key: K, record: Records[K]) =>
  localStorage.setItem(key, JSON.stringify(record))

export const remove = (...keys: StorageKey[]) => {
  for (const key of keys) localStorage.removeItem(key)
}

/** Clears everything but the remembered account. */
export function clearStorage() {
  const account = read('remberUserAccount') ?? ''
  localStorage.clear()
  write('remberUserAccount', account)
}
