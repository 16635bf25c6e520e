import { submitPop } from '@/shell/dialogs'
import { emit } from '@/shell/events'
import { relaunch } from '@/shell/stack'
import { ServiceError } from './api'

/**
 * Error handler of lists for which status 400 means that the salesman's account is disabled. Opens the sign-in screen
 * but keeps the storage. With `canStay`, the user can cancel this.
 */
export async function signInIfDisabled(error: unknown, canStay = false): Promise<never> {
  if (!(error instanceof ServiceError && error.status === 400)) throw error
  const isConfirmed = await submitPop({ content: '该业务员已停用，请重新登录！', cancelBtn: canStay })
  if (canStay && !isConfirmed) throw error
  emit('signedOut')
  relaunch('/pages/login/login')
  return new Promise(() => {}) // never resolves: the list is gone
}
