import type { App } from './app.ts'

/** Chooses square pictures with these side lengths in pixels. They contain noise, which can't be compressed. */
export const choosePictures = (app: App, sides: number[]) =>
  app.screen.locator('input[type=file]').evaluate(async (input: HTMLInputElement, sides) => {
    const files = new DataTransfer()
    for (const side of sides) {
      const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side })
      const picture = new ImageData(side, side)
      const pixels = new Uint32Array(picture.data.buffer)
      for (let index = 0, noise = 1; index < pixels.length; index++) {
        noise = (Math.imul(noise, 1664525) + 1013904223) | 0
        pixels[index] = (noise >>> 8) | 0xff000000
      }
      canvas.getContext('2d')!.putImageData(picture, 0, 0)
      const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
      files.items.add(new File([blob!], `${side}.png`, { type: 'image/png' }))
    }
    input.files = files.files
    input.dispatchEvent(new Event('change'))
  }, sides)
