/** The npm commands. Packages, browser and font that a command needs are installed first if they are missing. */
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { parseEnv } from 'node:util'
import { findOnPath, launch } from './browser.mjs'

const [command, ...rest] = process.argv.slice(2)

function run(title, program, ...args) {
  console.log(`\n▶ ${title}`)
  const { status } = spawnSync(program, args, { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status === 0) return
  console.error(`\n✖ ${title} failed: ${program} ${args.join(' ')}`)
  process.exit(status ?? 1)
}

const bin = (name) => join('node_modules', '.bin', name)

function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  run('Install npm packages', 'npm', 'ci', '--no-audit', '--no-fund')
}

const canLaunch = () =>
  launch()
    .then((browser) => browser.close())
    .then(() => true)
    .catch(() => false)
const hasChineseFont = () => findOnPath('fc-list') && execFileSync('fc-list', [':lang=zh']).length > 0

/** Installs a browser if there is none, and for the tests also a Chinese font, which some Linux systems lack. */
async function installBrowser({ withFont = true } = {}) {
  if (process.env.CHROMIUM) return
  const hasApt = !!findOnPath('apt-get')
  if ((await canLaunch()) && (!withFont || !hasApt || hasChineseFont())) return
  // Ubuntu has no package with the browser itself.
  const isDebian = hasApt && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))
  if (isDebian && process.getuid() === 0) {
    const options = ['-y', '-qq', '--no-install-recommends', '-o', 'DPkg::Lock::Timeout=300']
    const packages = ['chromium', 'fontconfig', 'fonts-wqy-microhei']
    run('Update the package index', 'apt-get', 'update', '-qq')
    run('Install Chromium and a Chinese font', 'apt-get', 'install', ...options, ...packages)
  } else {
    console.log('\nTo use another browser, set CHROMIUM=… to its path.')
    const options = ['--no-shell', ...(hasApt ? ['--with-deps'] : [])]
    run('Download Chromium', bin('playwright-core'), 'install', ...options, 'chromium')
  }
}

const build = () => run('Build the app', bin('vite'), 'build', '--logLevel', 'warn')

installPackages()
// .env.local and environment variables name the real service, which tests and trials must never reach.
if (command !== 'build' && command !== 'phones') Object.assign(process.env, parseEnv(readFileSync('.env', 'utf8')))
if (command === 'start') {
  run('Start the app with the stand-in service', bin('vite'), ...(process.stdout.isTTY ? ['--open'] : []), ...rest)
} else if (command === 'build') {
  build()
} else if (command === 'test') {
  await installBrowser()
  run('Check format and lint', bin('biome'), 'check', '--error-on-warnings')
  run('Check types', bin('vue-tsc'), '--incremental')
  build()
  run('Run the tests', bin('vitest'), 'run', ...rest)
  console.log('\n✔ All checks passed')
} else if (command === 'bench') {
  await installBrowser()
  build()
  const { runnerImport } = await import('vite')
  await runnerImport('./test/bench/bench.ts')
} else if (command === 'phones') {
  const { loadEnv } = await import('vite')
  const settings = loadEnv('production', '.')
  if (!settings.VITE_SERVICE_HOST.startsWith('https://') || settings.VITE_CIPHER_KEY === '0123456789abcdef') {
    console.error(`
✖ Replace the default settings in .env.local:
  VITE_SERVICE_HOST: the address of your service (https://…)
  VITE_CIPHER_KEY: its key for registration codes
  VITE_CUSTOMER_PASSWORD: an initial password for new customers that is hard to guess`)
    process.exit(1)
  }
  if (settings.VITE_CUSTOMER_PASSWORD === 'abcd1234')
    console.warn('\n⚠ VITE_CUSTOMER_PASSWORD is the default: anyone can guess the initial password of new customers')
  await installBrowser({ withFont: false })
  build()
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
  // The Capacitor CLI needs a newer Node version than the app.
  const tools = [
    '--yes',
    '--loglevel=error',
    '-p',
    'node@24',
    '-p',
    `@capacitor/cli@${dependencies['@capacitor/core']}`,
  ]
  for (const platform of ['android', 'ios']) {
    if (!existsSync(platform)) run(`Create the ${platform} project`, 'npx', ...tools, 'cap', 'add', platform)
  }
  run('Copy the app into the projects', 'npx', ...tools, 'cap', 'sync')
  run('Add icons, permissions and version', 'node', 'scripts/phones.mjs')
  console.log('\n✔ The projects are in android/ and ios/')
}
