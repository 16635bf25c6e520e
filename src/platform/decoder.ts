import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { Code } from './scan'

prepareZXingModule({ overrides: { locateFile: () => wasm }, fireImmediately: true })

const canvas = document.createElement('canvas')
const context = canvas.getContext('2d', { willReadFrequently: true })!

/** Finds a barcode or QR code in the middle of a picture. `part` is the size of the area that is searched. */
export async function findCode(
  picture: HTMLVideoElement | HTMLImageElement,
  full: { width: number; height: number },
  part = full,
): Promise<Code | undefined> {
  const scale = Math.min(1, 1600 / Math.max(part.width, part.height))
  canvas.width = part.width * scale
  canvas.height = part.height * scale
  const [left, top] = [(full.width - part.width) / 2, (full.height - part.height) / 2]
  context.drawImage(picture, left, top, part.width, part.height, 0, 0, canvas.width, canvas.height)
  const [barcode] = await readBarcodes(context.getImageData(0, 0, canvas.width, canvas.height), {
    formats: ['EANUPC', 'Code128', 'Code39', 'Code93', 'ITF14', 'QRCode'],
    maxNumberOfSymbols: 1,
    textMode: 'Plain',
  })
  return barcode && { text: barcode.text, isQrCode: barcode.symbology === 'QRCode' }
}
