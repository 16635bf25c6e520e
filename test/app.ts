/** Runs the built app in a phone-sized browser. Every test has its own stand-in for the service. */
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import type { Browser, BrowserContext, Locator, Page, Request, Route } from 'playwright-core'
import { test as base } from 'vitest'
import { createBackOffice } from '../backoffice/index.ts'
import { launch as launchBrowser } from '../scripts/browser.mjs'
import { type ApiName, endpoints } from '../src/service/endpoints.ts'
import { modeOf, type Page as Path, type Tab } from '../src/shell/routes.ts'

const types: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
}

/** The JPEG file that the simulated camera shows. */
export const camera = join(tmpdir(), `camera-${process.pid}.mjpeg`)

let browser: Promise<Browser> | undefined
export const launch = () =>
  launchBrowser({
    args: [
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${camera}`,
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1', // in case the app was built for the real service
    ],
  })

/** Part of the message after a write without a response. */
export const lostResponse = '不确定操作是否已经生效'

export const delay = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

export async function enterText(input: Locator, text: string) {
  await input.click({ trial: true }) // waits until nothing covers it: while data is written, no key works
  await input.fill(text)
  await input.press('Enter')
}

/** Returns a function that sends touch events, for gestures other than a tap. */
export async function touchEvents(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
}

/** Stops the clock that the app uses to ignore a second tap. */
function stopClock() {
  const { animate } = Element.prototype
  const { now } = performance
  const start = performance.now()
  const shields: Animation[] = []
  const nextFrame = () => new Promise(requestAnimationFrame)
  performance.now = () => start
  Element.prototype.animate = function (...options) {
    const shield = animate.apply(this, options)
    shield.pause()
    shields.push(shield)
    return shield
  }
  return {
    async moveTo(time: number) {
      for (let frame = 0; frame < 2; frame++) await nextFrame() // an element that has disappeared is noticed late
      performance.now = () => start + time
      for (const shield of shields) if (Number(shield.effect!.getTiming().duration) <= time) shield.finish()
      for (let frame = 0; frame < 2; frame++) await nextFrame()
    },
    resume() {
      Object.assign(Element.prototype, { animate })
      Object.assign(performance, { now })
      for (const shield of shields) shield.finish()
    },
  }
}

/** Waits until a button can be tapped and returns a place on it. */
export async function placeOn(button: Locator) {
  await button.tap({ trial: true })
  const { x, y } = (await button.boundingBox())!
  return { x: x + 20, y: y + 20 }
}

/**
 * Taps a place twice. However slow the machine is, the app sees the second tap `interval` milliseconds after the first
 * one, whose effect `waitForEffect` waits for.
 */
export async function tapTwice(
  page: Page,
  { x, y }: { x: number; y: number },
  interval: number,
  waitForEffect: () => Promise<unknown>,
) {
  const clock = await page.evaluateHandle(stopClock)
  await page.touchscreen.tap(x, y)
  await waitForEffect()
  await clock.evaluate(({ moveTo }, time) => moveTo(time), interval)
  await page.touchscreen.tap(x, y)
  await page.waitForTimeout(500) // longer than an effect would take
  await clock.evaluate(({ resume }) => resume())
}

export class App {
  private readonly pendingRequests = new Set<Request>()

  constructor(
    readonly page: Page,
    readonly context: BrowserContext,
    readonly office: ReturnType<typeof createBackOffice>,
    readonly host: string,
  ) {
    page.on('request', (request) => this.pendingRequests.add(request))
    for (const event of ['requestfinished', 'requestfailed'] as const)
      page.on(event as 'requestfinished', (request) => this.pendingRequests.delete(request))
  }

  /**
   * Opens a screen as the manager of a connected or standalone company, depending on the path. `records` are written to
   * local storage before the first start.
   */
  async open(path: Path | Tab | '' = '', query: Record<string, string | number> = {}, records: object = {}) {
    const zqSysUserInfo = this.office.model.users.find((user) => user.dock === (modeOf(path) === 'dock'))
    await this.context.addInitScript(
      (storage) => {
        if (sessionStorage.getItem('prepared')) return
        sessionStorage.setItem('prepared', 'yes')
        for (const [key, record] of Object.entries(storage)) localStorage.setItem(key, JSON.stringify(record))
      },
      { zqSysUserInfo, ...records },
    )
    const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    await this.page.goto(`${this.host}/${path && '#'}${path}${pairs.length ? '?' : ''}${pairs.join('&')}`)
  }

  /** The top screen. The screens below it are hidden. */
  get screen() {
    return this.page.locator('.screen:visible')
  }

  /** The first element of the top screen with this text. */
  text(text: string | RegExp) {
    return this.screen.getByText(text, { exact: typeof text === 'string' }).first()
  }

  button(name: string | RegExp) {
    return this.page
      .getByRole('button', { name, exact: typeof name === 'string' })
      .locator('visible=true')
      .first()
  }

  /** Waits until the app no longer blocks taps on what has just appeared: that takes 300 ms. */
  pause() {
    return this.page.waitForTimeout(350)
  }

  /** Waits until all data has loaded. After a lost response, the app ignores taps on the same button until then. */
  async loaded() {
    for (let quietMoments = 0; quietMoments < 2; quietMoments++) {
      await this.page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 50)))
      if (this.pendingRequests.size) quietMoments = -1
    }
  }

  /** Taps a button and confirms with a double tap, which must not submit twice. */
  async submit(button: string) {
    await this.pause()
    await this.button(button).click()
    await this.button('确定').dblclick()
  }

  /** Answers the dialog with this text and waits until it has closed. */
  async answer(question: string, choice: '确定' | '取消' = '确定') {
    const dialog = this.page.getByRole('dialog').filter({ hasText: question })
    await dialog.getByRole('button', { name: choice }).click()
    await dialog.waitFor({ state: 'hidden' })
  }

  /** Taps a button of the latest dialog. */
  tapInDialog(name: string) {
    return this.page.locator('.van-dialog').getByText(name, { exact: true }).last().tap()
  }

  /** Opens the scanner and types the code, as users without a camera do. */
  async scan(code: string, button = '扫码录入') {
    await this.button(button).tap()
    await enterText(this.page.getByPlaceholder('条码', { exact: true }), code)
  }

  /**
   * Types a code like a hand scanner, with time stamps of its own: a busy machine types too slowly. `halfway` runs in the
   * middle of the code.
   */
  async handScan(code: string, pauses: Record<number, number> = {}, halfway?: () => Promise<unknown>) {
    const devtools = await this.context.newCDPSession(this.page)
    let timestamp = Date.now() / 1000
    for (const [index, text] of [...`${code}\r`].entries()) {
      if (index === Math.floor(code.length / 2)) await halfway?.()
      timestamp += (pauses[index] ?? 10) / 1000
      const key = text === '\r' ? 'Enter' : text
      await devtools.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text, timestamp })
      await devtools.send('Input.dispatchKeyEvent', { type: 'keyUp', key, timestamp })
    }
  }

  searchGoods(text: string) {
    return enterText(this.screen.getByPlaceholder('输入商品名称/条码/货号'), text)
  }

  toast(text: string) {
    return this.page.locator('.van-toast').getByText(text, { exact: true }).waitFor()
  }

  /** The parameters of all requests to an API that have arrived. */
  sent(name: ApiName) {
    return this.office.requests.filter((request) => request.name === name).map((request) => request.params)
  }

  /** Drops the response to the next request to an API. With `arrives` false, the request is lost, too. */
  loseAnswer(name: ApiName, arrives = true) {
    const lose = async (route: Route) => {
      if (arrives) await route.fetch()
      await route.abort()
    }
    return this.page.route(`**${endpoints[name]}`, lose, { times: 1 })
  }

  /** Holds back the replies of an API until the returned function is called. `reply` replaces the default one. */
  holdReplies(name: ApiName, reply?: () => unknown) {
    let release = () => {}
    const released = new Promise<void>((resolve) => {
      release = resolve
    })
    this.office.reply(name, async (_params, _model, defaultReply) => {
      await released
      return reply ? reply() : defaultReply()
    })
    return release
  }

  /** Allows the app to read the position of the phone. */
  async setPosition(latitude = 30.2, longitude = 120.2) {
    await this.context.grantPermissions(['geolocation'])
    await this.context.setGeolocation({ latitude, longitude })
  }

  /** Sends the app to the background and back, as a phone call does. */
  async takeCall() {
    for (const state of ['hidden', 'visible']) {
      await this.page.evaluate((value) => {
        Object.defineProperty(document, 'visibilityState', { value, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, state)
    }
  }

  store(key: string, value: unknown) {
    return this.page.evaluate(([name, text]) => localStorage.setItem(name, text), [key, JSON.stringify(value)])
  }

  stored(key: string) {
    return this.page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), key)
  }
}

/** On older phones, a click doesn't say that it was a touch. */
function hideTouches() {
  const { get } = Object.getOwnPropertyDescriptor(PointerEvent.prototype, 'pointerType')!
  Object.defineProperty(PointerEvent.prototype, 'pointerType', {
    get() {
      return this.type === 'click' ? undefined : get!.call(this)
    },
  })
}

/** The app ignores a second tap within 300 ms. On a fast machine, a test would tap too early: here, every tap takes 350. */
function slowDownTaps() {
  const now = performance.now.bind(performance)
  let tapTime = 0
  performance.now = () => now() + tapTime
  const addTime = ({ detail }: MouseEvent) => {
    if (detail < 2) tapTime += 350 // a double click stays fast
  }
  addEventListener('mousedown', addTime, true)
}

/** Logs an error, which fails the test, when the screen shows null, undefined or NaN. */
function watchTexts() {
  const watch = (records: MutationRecord[]) => {
    for (const { target, addedNodes } of records) {
      for (const node of addedNodes.length ? addedNodes : [target]) {
        const [text] = node.textContent?.match(/.{0,20}\b(null|undefined|NaN)\b.{0,20}/) ?? []
        if (text && node.nodeName !== 'SCRIPT') console.error(`The screen shows: ${text}`)
      }
    }
  }
  new MutationObserver(watch).observe(document, { subtree: true, childList: true, characterData: true })
}

export const test = base.extend<{ app: App }>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads which fixtures are used from the pattern
  app: async ({}, use) => {
    const office = createBackOffice()
    const server = createServer((request, response) =>
      office.answer(request, response, async () => {
        const path = request.url === '/' ? '/index.html' : request.url!.split('?')[0]
        const file = await readFile(`${process.env.DIST ?? 'dist'}${path}`).catch(() => undefined)
        response.writeHead(file ? 200 : 404, { 'content-type': types[extname(path)] ?? 'application/octet-stream' })
        response.end(file)
      }),
    )
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
    browser ??= launch()
    const context = await (await browser).newContext({
      viewport: { width: 390, height: 780 },
      isMobile: true,
      hasTouch: true,
      locale: 'zh-CN',
    })
    const page = await context.newPage()
    const errors: string[] = []
    page.on('pageerror', (error) => errors.push(String(error)))
    page.on('console', (message) => {
      if (message.type() === 'error' && !message.text().startsWith('Failed to load')) errors.push(message.text())
    })
    await context.addInitScript(slowDownTaps)
    await context.addInitScript(hideTouches)
    await context.addInitScript(watchTexts)
    await use(new App(page, context, office, `http://127.0.0.1:${(server.address() as AddressInfo).port}`))
    await page.unrouteAll({ behavior: 'ignoreErrors' }) // a route may still be waiting for its response
    await context.close()
    server.closeAllConnections()
    server.close()
    if (errors.length) throw new Error(errors.join('\n'))
  },
})

export { expect } from 'vitest'
