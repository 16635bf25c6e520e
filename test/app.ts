/** The built app in a phone's browser, with a back office of its own for every test. */
import { execFileSync } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { type Browser, type BrowserContext, chromium, type Page, type Route } from 'playwright-core'
import { test as base } from 'vitest'
import { createBackOffice } from '../backoffice/index.ts'
import type { Page as Path, Tab } from '../src/shell/routes.ts'
import { type ApiName, serverice } from '../src/utils/serverice.ts'

const types: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
}

/** What the camera sees, for tests that permit its use: a JPEG picture. */
export const camera = join(tmpdir(), `camera-${process.pid}.mjpeg`)

let browser: Promise<Browser> | undefined
export const launch = () =>
  chromium.launch({
    executablePath: process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim(),
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${camera}`],
  })

export class App {
  constructor(
    readonly page: Page,
    readonly context: BrowserContext,
    readonly office: ReturnType<typeof createBackOffice>,
    readonly host: string,
  ) {}

  /** Opens a screen by its address, for the manager of a company of its kind. `records` stand in storage before. */
  async open(path: Path | Tab | '' = '', query: Record<string, string | number> = {}, records: object = {}) {
    const zqSysUserInfo = this.office.model.users.find(
      (user) => user.dock !== /(_alone|warehouseOrder|pickeProcess|recheckPackage)\//.test(path),
    )
    await this.context.addInitScript(
      (given) => {
        if (sessionStorage.getItem('prepared')) return
        sessionStorage.setItem('prepared', 'yes')
        for (const [key, record] of Object.entries(given)) localStorage.setItem(key, JSON.stringify(record))
      },
      { zqSysUserInfo, ...records },
    )
    const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    await this.page.goto(`${this.host}/${path && '#'}${path}${pairs.length ? '?' : ''}${pairs.join('&')}`)
  }

  /** The screen on top; the others are covered. */
  get screen() {
    return this.page.locator('.screen:visible')
  }

  /** Finds by text on the top screen. */
  text(text: string | RegExp) {
    return this.screen.getByText(text, { exact: typeof text === 'string' }).first()
  }

  button(name: string | RegExp) {
    return this.page
      .getByRole('button', { name, exact: typeof name === 'string' })
      .locator('visible=true')
      .first()
  }

  toast(text: string) {
    return this.page.locator('.van-toast').getByText(text, { exact: true }).waitFor()
  }

  /** The parameters of the requests for an API that have arrived. */
  sent(name: ApiName) {
    return this.office.requests.filter((request) => request.name === name).map((request) => request.params)
  }

  /** The next request for an API is answered, but the answer gets lost, or not even the request arrives. */
  loseAnswer(name: ApiName, arrives = true) {
    const lose = async (route: Route) => {
      if (arrives) await route.fetch()
      await route.abort()
    }
    return this.page.route(`**${serverice[name]}`, lose, { times: 1 })
  }

  /** The user takes a phone call, and comes back. */
  async takeCall() {
    for (const state of ['hidden', 'visible']) {
      await this.page.evaluate((value) => {
        Object.defineProperty(document, 'visibilityState', { value, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, state)
    }
  }

  stored(key: string) {
    return this.page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), key)
  }
}

/** What nobody may ever read. */
function watchTexts() {
  const watch = (records: MutationRecord[]) => {
    for (const { target, addedNodes } of records) {
      for (const node of addedNodes.length ? addedNodes : [target]) {
        const [shown] = node.textContent?.match(/.{0,20}\b(null|undefined|NaN)\b.{0,20}/) ?? []
        if (shown && node.nodeName !== 'SCRIPT') console.error(`The screen shows: ${shown}`)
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
    const faults: string[] = []
    page.on('pageerror', (error) => faults.push(String(error)))
    page.on('console', (said) => {
      if (said.type() === 'error' && !said.text().startsWith('Failed to load')) faults.push(said.text())
    })
    await context.addInitScript(watchTexts)
    await use(new App(page, context, office, `http://127.0.0.1:${(server.address() as AddressInfo).port}`))
    await context.close()
    server.closeAllConnections()
    server.close()
    if (faults.length) throw new Error(faults.join('\n'))
  },
})

export { expect } from 'vitest'
