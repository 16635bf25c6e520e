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
