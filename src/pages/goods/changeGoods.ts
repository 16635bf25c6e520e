import { showSuccessToast } from 'vant'
import { submitPop } from '@/utils/submitPop'

/** Has the user confirm a change of goods. Tells whether the service has made it. */
export async function changeGoods(deed: string, send: () => Promise<{ msg: string }>) {
  if (!(await submitPop({ content: `确定${deed}该商品?` }))) return false
  const { msg } = await send()
  showSuccessToast(msg)
  return true
}
