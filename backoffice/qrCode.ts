import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'

const wasm = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm')
prepareZXingModule({ overrides: { wasmBinary: readFileSync(wasm).buffer as ArrayBuffer } })

export async function drawQrCode(text: string) {
  const { svg } = await writeBarcode(text, { format: 'QRCode' })
  return svg
}

/** A QR code as a data URL. */
export const qrCode = async (text: string) => `data:image/svg+xml,${encodeURIComponent(await drawQrCode(text))}`
