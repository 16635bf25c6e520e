import { showToast } from 'vant'
import { shallowRef } from 'vue'
import { trackPrompt } from '@/shell/popups'

export interface Code {
  text: string
  isQrCode: boolean
}

/** Receives the scanned code. The scan screen is open as long as this is set. */
export const onScanned = shallowRef<(code?: Code) => void>()

/** Lets the user scan a barcode or QR code. Returns undefined if the user closes the scan screen. */
export const scanCode = () =>
  trackPrompt(
    new Promise<Code | undefined>((resolve) => {
      onScanned.value?.() // ends a scan that was started before
      onScanned.value = (code) => {
        onScanned.value = undefined
        resolve(code)
      }
    }),
  )

/** Lets the user scan a barcode and returns its text. QR codes, and links from a hand scanner, are refused. */
export async function scanBarcode() {
  const code = await scanCode()
  if (!code) return
  if (!code.isQrCode && !code.text.includes('http')) return code.text
  showToast('请扫描条形码')
}

/**
 * For a screen where each barcode opens a dialog. Hand scanners often read a code twice: the second one waits for the
 * dialog, and would open it again. Call `noteAnswer` when the dialog has been answered.
 */
export function createDialogScan() {
  let lastBarcode: string | undefined
  let answerTime = Number.NEGATIVE_INFINITY
  return {
    noteAnswer: () => (answerTime = performance.now()),
    /** Like `scanBarcode`, but returns undefined if the last barcode was read twice. */
    async scanNext() {
      const barcode = await scanBarcode()
      if (barcode === lastBarcode && performance.now() - answerTime < 500) return
      lastBarcode = barcode
      return barcode
    },
  }
}
