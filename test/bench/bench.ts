/** How fast the built app is in a browser slowed down four times, which stands for a phone of the cheaper kind. */
import { execFileSync } from 'node:child_process'
import { type BrowserContext, type CDPSession, chromium, type Page } from 'playwright-core'
import { build, type Plugin, preview } from 'vite'
import { createBackOffice } from '../../backoffice/index.ts'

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
const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim(),
})

interface Phone {
  context: BrowserContext
  page: Page
  devtools: CDPSession
}

async function phone(): Promise<Phone> {
  const context = await browser.newContext({ viewport: { width: 390, height: 780 }, isMobile: true, hasTouch: true })
  const { password, ...user } = users.find((one) => !one.dock)!
  await context.addInitScript((record) => localStorage.setItem('zqSysUserInfo', record), JSON.stringify(user))
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  // The icon of the browser's tab, which no phone shows, would be drawn again with every screen.
  await devtools.send('Network.enable')
  await devtools.send('Network.setBlockedURLs', { urls: ['*/logo-*.svg', '*/favicon.ico'] })
  return { context, page, devtools }
}
const slowDown = ({ devtools }: Phone, rate = 4) => devtools.send('Emulation.setCPUThrottlingRate', { rate })

const median = (times: number[]) => times.sort((one, other) => one - other)[times.length >> 1]

/** Milliseconds from a cold start until an element stands. */
async function start(address: string, element: string) {
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    const one = await phone()
    await slowDown(one)
    await one.page.goto(address, { waitUntil: 'commit' })
    const seen = await one.page.waitForFunction(
      (wanted) => document.querySelector(wanted) && performance.now(),
      element,
      { polling: 'raf' },
    )
    times.push((await seen.jsonValue()) as number)
    await one.context.close()
  }
  return median(times)
}

/** Milliseconds from a tap, or the way back, until the screen of that title is drawn. */
async function change({ page }: Phone, tapped: string | undefined, title: string) {
  await page.waitForTimeout(500) // what the last tap began has ended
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

/** Opens a screen and goes back, again and again. */
async function changes(one: Phone, tapped: string, opened: string, below: string) {
  const opening: number[] = []
  const closing: number[] = []
  for (let run = 0; run < 12; run++) {
    opening.push(await change(one, tapped, opened))
    closing.push(await change(one, undefined, below))
  }
  return { first: opening.shift()!, again: median(opening), back: median(closing) }
}

async function memory({ devtools }: Phone) {
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return `${(usedSize / 1e6).toFixed(1)} MB`
}

const print = (what: string, app: string, floor = '', aim = '') =>
  console.log(`${what.padEnd(44)}${app.padStart(12)}${floor.padStart(14)}${aim.padStart(12)}`)
const ms = (time: number) => `${Math.round(time)} ms`

print('', 'app', 'empty page', 'aim')
const figures = '.headline b:not(.waiting)'
print('Home tab shows its figures', ms(await start(app, figures)), ms(await start(empty, 'button')), '1500 ms')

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
const floor = await changes(blank, 'button', 'open', 'empty')
const compare = (what: string, app: number, floor: number) => print(what, ms(app), ms(floor), ms(1.5 * floor))
compare('A screen opens for the first time', screens.first, floor.first)
compare('A screen opens again', screens.again, floor.again)
compare('The way back', screens.back, floor.back)

await slowDown(user, 1)
const folder = '#/pages/customer/customerInfo_alone'
for (let count = 0; count < 30; count++) {
  await user.page.evaluate(`location.hash = '${folder}/customerDetail?userId=${first.id + count}'`)
  await user.page.waitForTimeout(100)
}
print('Memory with 30 screens on the stack', await memory(user))
await slowDown(user)
const among: number[] = []
for (let run = 0; run < 9; run++) {
  await user.page.evaluate(`location.hash = '${folder}/searchCustomer'`)
  await list.locator('input').waitFor()
  among.push(await change(user, undefined, '客户概览'))
}
compare('The way back among them', median(among), floor.back)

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
const frames = user.page.evaluate(async () => {
  const times: number[] = []
  for (let now = performance.now(), end = now + 4000; now < end; ) {
    const next = (await new Promise(requestAnimationFrame)) as number
    times.push(next - now)
    now = next
  }
  return times.slice(1)
})
await user.devtools.send('Input.synthesizeScrollGesture', {
  x: 195,
  y: 600,
  yDistance: -20000,
  speed: 5000,
  gestureSourceType: 'touch',
})
const times = await frames
print(
  `${rows} rows scroll`,
  `${Math.round((1000 * times.length) / times.reduce((sum, time) => sum + time))} /s`,
  '',
  '60 /s',
)
print('The longest wait for a picture', ms(Math.max(...times)))
await list.evaluate((screen) => screen.scrollTo(0, 0))
const long = await changes(user, '.card', '客户概览', '客户列表')
compare('The way back to them', long.back, floor.back)

process.exit(0)
