import { readFile, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import { type App, camera, expect, test } from './app.ts'

const container = '/pages/pickeProcess/contentGoods'

async function startScan(app: App) {
  await app.open('/pages/home/home', {}, { zqSysUserInfo: app.office.model.users.find((user) => !user.dock) })
  await app.button('扫码').click()
}
const expectScanned = (app: App, code: string) =>
  expect.poll(() => app.page.url()).toBe(`${app.host}/#${container}?barcode=${code}`)

test('without a camera, codes can be typed or scanned by hand; going back closes only the scanner', async ({ app }) => {
  const openScanner = async () => {
    await app.button('扫码').click()
    await expect.poll(() => app.page.evaluate('document.activeElement.placeholder')).toBe('条码')
  }
  await startScan(app)
  await app.page.getByPlaceholder('条码').waitFor()
  await app.page.goBack()
  await app.page.getByPlaceholder('条码').waitFor({ state: 'hidden' })
  expect(app.page.url()).toContain('/pages/home/home')

  await openScanner()
  await app.page.keyboard.type(' ZX-1 ')
  await app.page.keyboard.press('Enter')
  await expectScanned(app, 'ZX-1')

  await app.page.goBack()
  await app.handScan('ZX-2', { 2: 400 }, openScanner) // with a pause, as on a busy phone
  await expectScanned(app, 'ZX-2')
})

test('codes are read by the camera and from a picture', async ({ app }) => {
  const wasm = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm')
  prepareZXingModule({ overrides: { wasmBinary: (await readFile(wasm)).buffer as ArrayBuffer } })
  const { svg } = await writeBarcode('6901234567892', { format: 'EAN13' })
  await app.page.setViewportSize({ width: 640, height: 480 })
  await app.page.setContent(
    `<meta name="viewport" content="width=device-width">
    <body style="display: grid; place-items: center; background: tan; zoom: 2">${svg}`,
  )
  const picture = await app.page.screenshot({ type: 'jpeg' })
  await writeFile(camera, picture)

  await startScan(app)
  await app.page.locator('[type=file]').setInputFiles({ name: 'a.jpg', mimeType: 'image/jpeg', buffer: picture })
  await expectScanned(app, '6901234567892')

  await app.page.goBack()
  await app.context.grantPermissions(['camera'])
  await app.button('扫码').click()
  await expectScanned(app, '6901234567892')
})
