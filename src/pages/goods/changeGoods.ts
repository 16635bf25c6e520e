import { showSuccessToast } from 'vant'
import { askToConfirm } from '@/shell/dialogs'

/** Sends a change of goods after the user has confirmed it. Returns false if the user cancels. */
export async function changeGoods(action: string, send: () => Promise<{ msg: string }>) {
  if (!(await askToConfirm({ content: `确定${action}该商品?` }))) return false
  const { msg } = await send()
  showSuccessToast(msg)
  return true
}
