import { relaunch } from '@/shell/stack'
import { Refusal } from './ask'
import { submitPop } from './submitPop'

/**
 * For lists that learn by status 400 that the salesman was stopped: leads to the sign-in screen, with storage as it is.
 * `mayStay` leaves it to the user.
 */
export async function signInIfStopped(error: unknown, mayStay = false): Promise<never> {
  if (!(error instanceof Refusal && error.status === 400)) throw error
  const isRead = await submitPop({ content: '该业务员已停用，请重新登录！', cancelBtn: mayStay })
  if (mayStay && !isRead) throw error
  relaunch('/pages/login/login')
  return new Promise(() => {}) // the list that asked is gone
}
