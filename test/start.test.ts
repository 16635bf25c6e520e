import { expect, test } from './app.ts'

test('on a web view that is too old, a notice replaces the splash screen', async ({ app }) => {
  const page = await app.context.newPage() // errors on `app.page` would fail the test
  await page.route('**/assets/index-*.js', (route) => route.fulfill({ contentType: 'text/javascript', body: '?' }))
  await page.addInitScript(() => {
    Object.assign(window, { androidBridge: { postMessage: (message: string) => (document.title = message) } })
  })
  await page.goto(app.host)
  await page.getByText('Android System WebView').waitFor()
  expect(JSON.parse(await page.title())).toMatchObject({ pluginId: 'SplashScreen', methodName: 'hide' })
})
