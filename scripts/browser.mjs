/** Starts an installed browser, for the tests and to draw the icons. */
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

export const findOnPath = (program) =>
  process.env.PATH.split(delimiter)
    .map((folder) => join(folder, program))
    .find((path) => existsSync(path))

function candidates() {
  const { CHROMIUM } = process.env
  if (CHROMIUM) return [{ executablePath: CHROMIUM }]
  const executablePath = findOnPath('chromium')
  const channels = ['chrome', 'msedge', 'chromium'].map((channel) => ({ channel })) // the last one is Playwright's own
  return executablePath ? [{ executablePath }, ...channels] : channels
}

export async function launch(options = {}) {
  const { chromium } = await import('playwright-core') // `npm test` may still have to install it
  let firstError
  for (const browser of candidates()) {
    try {
      return await chromium.launch({ ...browser, ...options })
    } catch (error) {
      firstError ??= error
    }
  }
  throw firstError
}
