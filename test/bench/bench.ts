/** Measures the speed of the built app in a browser that runs at a quarter of its speed, like a cheap phone. */
import type { BrowserContext, CDPSession, Page } from 'playwright-core'
import { build, type Plugin, preview } from 'vite'
import { createBackOffice } from '../../backoffice/index.ts'
import { launch } from '../../scripts/browser.mjs'

const office = createBackOffice()
const { customers, users } = office.model
const [first] = customers

const backOffice: Plugin = {
  name: 'back-office',
  configurePreviewServer: (server) => void server.middlewares.use(office.answer),
}
async function serve(outDir: string) {
  const server = await preview({
    configFile: false,
    plugins: [backOffice],
    build: { outDir },
    preview: { port: 0, host: '127.0.0.1' },
  })
  return server.resolvedUrls!.local[0]
}

const emptyFolder = 'node_modules/.cache/bench'
await build({
  configFile: false,
  root: 'test/bench',
  logLevel: 'warn',
  build: { outDir: `${process.cwd()}/${emptyFolder}`, emptyOutDir: true },
})
const [app, empty] = [await serve(process.env.DIST ?? 'dist'), await serve(emptyFolder)]
const browser = await launch()

interface Phone {
  context: BrowserContext
  page: Page
  devtools: CDPSession
}

async function phone(): Promise<Phone> {
  const context = await browser.newContext({ viewport: { width: 390, height: 780 }, isMobile: true, hasTouch: true })
  const { password, ...user } = users.find(({ dock }) => !dock)!
  await context.addInitScript((record) => localStorage.setItem('zqSysUserInfo', record), JSON.stringify(user))
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  // The browser would redraw its tab icon with every screen. Phones don't show it.
  await devtools.send('Network.enable')
  await devtools.send('Network.setBlockedURLs', { urls: ['*/logo-*.svg', '*/favicon.ico'] })
  return { context, page, devtools }
}
const slowDown = ({ devtools }: Phone, rate = 4) => devtools.send('Emulation.setCPUThrottlingRate', { rate })

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]

/** Milliseconds from a cold start until an element is shown. */
async function start(address: string, element: string) {
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    const device = await phone()
    await slowDown(device)
    await device.page.goto(address, { waitUntil: 'commit' })
    const shownAt = await device.page.waitForFunction(
      (selector) => document.querySelector(selector) && performance.now(),
      element,
      { polling: 'raf' },
    )
    times.push((await shownAt.jsonValue()) as number)
    await device.context.close()
  }
  return median(times)
}

/** Milliseconds from a tap, or from going back if nothing is tapped, until the screen with that title is drawn. */
async function change({ page }: Phone, tapped: string | undefined, title: string) {
  await page.waitForTimeout(500) // waits for the effects of the last tap
  const time = page.evaluate(
    async ([isTap, title]) => {
      const isThere = () =>
        [...document.querySelectorAll('.screen')].some(
          (screen) => screen.checkVisibility() && screen.querySelector('h1')?.textContent === title,
        )
      const drawn = () => new Promise(requestAnimationFrame)
      let begin = performance.now()
      if (!isTap) history.back()
      else
        begin = await new Promise((resolve) =>
          addEventListener('touchend', ({ timeStamp }) => resolve(timeStamp), { capture: true, once: true }),
        )
      do await drawn()
      while (!isThere())
      await new Promise((resolve) => setTimeout(resolve))
      return performance.now() - begin
    },
    [!!tapped, title] as const,
  )
  if (tapped) await page.locator(tapped).locator('visible=true').first().tap()
  return time
}

/** Opens a screen and goes back, several times. */
async function changes(device: Phone, tapped: string, opened: string, below: string) {
  const opening: number[] = []
  const closing: number[] = []
  for (let run = 0; run < 12; run++) {
    opening.push(await change(device, tapped, opened))
    closing.push(await change(device, undefined, below))
  }
  return { first: opening.shift()!, again: median(opening), back: median(closing) }
}

async function memory({ devtools }: Phone) {
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return `${(usedSize / 1e6).toFixed(1)} MB`
}

const print = (label: string, app: string, baseline = '') =>
  console.log(`${label.padEnd(44)}${app.padStart(12)}${baseline.padStart(14)}`)
const ms = (time: number) => `${Math.round(time)} ms`

print('', 'app', 'empty page')
const figures = '.headline b:not(.waiting)'
print('Home tab shows its figures', ms(await start(app, figures)), ms(await start(empty, 'button')))

const blank = await phone()
await blank.page.goto(empty)
const user = await phone()
await user.page.goto(app)
await user.page.waitForSelector(figures)
print('Memory of the home tab', await memory(user), await memory(blank))

const list = user.page.locator('.screen:visible')
async function openList() {
  await user.page.locator('.van-tabbar-item:visible').first().tap()
  await list.locator('.card').first().waitFor()
}
await openList()
await slowDown(user)
const screens = await changes(user, '.card', '客户概览', '客户列表')
await slowDown(blank)
const baseline = await changes(blank, 'button', 'open', 'empty')
const compare = (label: string, app: number, baseline: number) => print(label, ms(app), ms(baseline))
compare('A screen opens for the first time', screens.first, baseline.first)
compare('A screen opens again', screens.again, baseline.again)
compare('Going back', screens.back, baseline.back)

await slowDown(user, 1)
const folder = '#/pages/customer/customerInfo_alone'
for (let count = 0; count < 30; count++) {
  await user.page.evaluate(`location.hash = '${folder}/customerDetail?userId=${first.id + count}'`)
  await user.page.waitForTimeout(100)
}
print('Memory with 30 screens on the stack', await memory(user))
await slowDown(user)
const deepBack: number[] = []
for (let run = 0; run < 9; run++) {
  await user.page.evaluate(`location.hash = '${folder}/searchCustomer'`)
  await list.locator('input').waitFor()
  deepBack.push(await change(user, undefined, '客户概览'))
}
compare('Going back with 30 screens on the stack', median(deepBack), baseline.back)

await slowDown(user, 1)
customers.push(...Array.from({ length: 2000 - customers.length }, (_, index) => ({ ...first, id: 9001 + index })))
await user.page.goto(app)
await user.page.reload()
await openList()
while (!(await list.locator('.list-end small').count())) {
  await list.evaluate((screen) => screen.scrollTo(0, screen.scrollHeight))
  await user.page.waitForTimeout(20)
}
const rows = await list.locator('.card').count()
print(`Memory with ${rows} rows`, await memory(user))
await list.evaluate((screen) => screen.scrollTo(0, 0))
await slowDown(user)
const times = await list.evaluate(async (screen) => {
  const times: number[] = []
  for (let now = performance.now(), end = now + 4000; now < end; ) {
    const next = (await new Promise(requestAnimationFrame)) as number
    times.push(next - now)
    now = next
    screen.scrollBy(0, 80)
  }
  return times.slice(1)
})
const framesPerSecond = (1000 * times.length) / times.reduce((sum, time) => sum + time)
print(`${rows} rows scroll`, `${Math.round(framesPerSecond)} /s`)
print('Longest frame', ms(Math.max(...times)))
await list.evaluate((screen) => screen.scrollTo(0, 0))
const longList = await changes(user, '.card', '客户概览', '客户列表')
compare('Going back to these rows', longList.back, baseline.back)

process.exit(0)
