import { scanCode } from '@/platform/scan'
import { open } from '@/shell/stack'

/** Scans the code of a container and shows its contents. */
export async function scanContainer() {
  const code = await scanCode()
  if (code) open('/pages/pickeProcess/contentGoods', { barcode: code.text })
}
