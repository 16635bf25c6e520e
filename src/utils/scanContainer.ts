import { scanCode } from '@/platform/scan'
import { open } from '@/shell/stack'

/** Shows what lies in the container whose code the user scans. */
export async function scanContainer() {
  const code = await scanCode()
  if (code) open('/pages/pickeProcess/contentGoods', { barcode: code.text })
}
