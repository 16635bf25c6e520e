import type { Browser, Page } from 'playwright-core'
import { build, type Plugin, type PreviewServer, preview } from 'vite'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { createBackOffice } from '../../backoffice/index.ts'
import { launch } from '../app.ts'

/** Both are created anew for every test. */
export let page: Page
export let office: ReturnType<typeof createBackOffice>

let server: PreviewServer
let browser: Browser

export const address = (hash = '') => `${server.resolvedUrls?.local[0]}test/frame/index.html${hash}`

/** Builds and serves the app with one component in place of every screen. */
export function serveFrame(screen: string) {
  const screens: Plugin = {
    name: 'screens',
    enforce: 'pre',
    load: (id) =>
      /\/src\/pages\/.*\.vue$/.test(id)
        ? `<script setup>import Screen from '/test/${screen}'</script><template><Screen /></template>`
        : undefined,
    configurePreviewServer: (server) => void server.middlewares.use((...args) => office.answer(...args)),
  }

  beforeAll(async () => {
    const outDir = `node_modules/.cache/${screen}`
    await build({
      plugins: [screens],
      build: { outDir, rolldownOptions: { input: 'test/frame/index.html' } },
      logLevel: 'error',
    })
    server = await preview({ plugins: [screens], build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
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
