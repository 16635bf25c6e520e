import { askToConfirm } from '@/shell/dialogs'
import { emit } from '@/shell/events'
import { relaunch } from '@/shell/stack'
import { shareRunning } from '@/utils/timing'
import { hasStatus } from './api'

/** Several pages of a list can be refused at once. The user is asked only once. */
const askToSignIn = shareRunning((canStay: boolean) =>
  askToConfirm({ content: '该业务员已停用，请重新登录！', canCancel: canStay }),
)

/**
 * Error handler of lists for which status 400 means that the salesman's account is disabled. Opens the sign-in screen
 * but keeps the storage. With `canStay`, the user can cancel this.
 */
export async function signInIfDisabled(error: unknown, canStay = false): Promise<never> {
  if (!hasStatus(error, 400)) throw error
  const isConfirmed = await askToSignIn(canStay)
  if (canStay && !isConfirmed) throw error
  emit('signedOut')
  relaunch('/pages/login/login')
  return new Promise(() => {}) // never resolves: the list is gone
}
