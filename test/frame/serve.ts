import type { Browser, Page } from 'playwright-core'
import { createServer, type Plugin, type ViteDevServer } from 'vite'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { createBackOffice } from '../../backoffice/index.ts'
import { launch } from '../app.ts'

/** New for every test. */
export let page: Page
export let office: ReturnType<typeof createBackOffice>

let server: ViteDevServer
let browser: Browser

export const address = (hash = '') => `${server.resolvedUrls?.local[0]}test/frame/index.html${hash}`

/** Serves the frame from the sources, with one component in place of every screen. */
export function serveFrame(screen: string) {
  const screens: Plugin = {
    name: 'screens',
    enforce: 'pre',
    load: (id) =>
      /\/src\/(pages\/.*|shell\/Unbuilt)\.vue$/.test(id)
        ? `<script setup>import Screen from '/test/${screen}'</script><template><Screen /></template>`
        : undefined,
    configureServer: (server) => void server.middlewares.use((...args) => office.answer(...args)),
  }

  beforeAll(async () => {
    server = await createServer({
      plugins: [screens],
      cacheDir: `node_modules/.vite/${screen}`, // tests that run at the same time don't disturb each other
      server: { port: 0, host: '127.0.0.1' },
      logLevel: 'warn',
    })
    await server.listen()
    browser = await launch()
  })
  afterAll(async () => {
    await browser?.close()
    await server?.close()
  })
  beforeEach(async () => {
    office = createBackOffice()
    page = await browser.newPage({ viewport: { width: 390, height: 780 }, isMobile: true, hasTouch: true })
  })
}
