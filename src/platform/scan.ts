import { shallowRef } from 'vue'
import { asking } from '@/shell/popups'

export interface Code {
  text: string
  isQrCode: boolean
}

/** Takes what the scan screen read, as long as somebody waits for it: that opens the screen. */
export const scanned = shallowRef<(code?: Code) => void>()

/** Lets the user scan a bar or QR code. Nothing comes back when the user leaves the scan screen. */
export const scanCode = () =>
  asking(
    new Promise<Code | undefined>((resolve) => {
      scanned.value?.() // a second tap takes over
      scanned.value = (code) => {
        scanned.value = undefined
        resolve(code)
      }
    }),
  )
