import { relaunch } from '@/shell/stack'
import { Refusal } from './ask'
import { submitPop } from './submitPop'

/** For lists that learn by status 400 that the salesman was stopped: leads to the sign-in screen, with storage as it is. */
export async function signInIfStopped(error: unknown): Promise<never> {
  if (!(error instanceof Refusal && error.status === 400)) throw error
  await submitPop({ content: '该业务员已停用，请重新登录！', cancelBtn: false })
  relaunch('/pages/login/login')
  return new Promise(() => {}) // the list that asked is gone
}
