/** The npm commands. Packages, browser and font that a command needs are installed first if they are missing. */
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { delimiter } from 'node:path'

const [command, ...rest] = process.argv.slice(2)

function run(title, program, ...args) {
  console.log(`\n▶ ${title}`)
  const { status } = spawnSync(program, args, { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status === 0) return
  console.error(`\n✖ ${title} failed: ${program} ${args.join(' ')}`)
  process.exit(status ?? 1)
}

const bin = (name) => `node_modules/.bin/${name}`
const onPath = (name) => process.env.PATH.split(delimiter).some((folder) => existsSync(`${folder}/${name}`))

function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  run('Install npm packages', 'npm', 'ci', '--no-audit', '--no-fund')
}

/** The tests run in Chromium, which needs a Chinese font. */
function installBrowser() {
  const hasFont = onPath('fc-list') && execFileSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).trim()
  if (process.env.CHROMIUM || (onPath('chromium') && hasFont)) return
  if (!onPath('apt-get') || process.getuid?.() !== 0) {
    console.error(
      '\n✖ The tests need Chromium and a Chinese font. Install them, or set CHROMIUM to the path of the browser.',
    )
    process.exit(1)
  }
  run('Update the package index', 'apt-get', 'update', '-qq')
  const options = ['-y', '-qq', '--no-install-recommends', '-o', 'DPkg::Lock::Timeout=300']
  run(
    'Install Chromium and a Chinese font',
    'apt-get',
    'install',
    ...options,
    'chromium',
    'fontconfig',
    'fonts-wqy-microhei',
  )
}

const build = () => run('Build the app', bin('vite'), 'build', '--logLevel', 'warn')

installPackages()
if (command === 'start') {
  run('Start the app with the stand-in service', bin('vite'), ...(process.stdout.isTTY ? ['--open'] : []), ...rest)
} else if (command === 'build') {
  build()
} else if (command === 'test') {
  installBrowser()
  run('Check format and lint', bin('biome'), 'check', '--error-on-warnings')
  run('Check types', bin('vue-tsc'), '--incremental')
  build()
  run('Run the tests', bin('vitest'), 'run', ...rest)
  console.log('\n✔ All checks passed')
} else if (command === 'bench') {
  installBrowser()
  build()
  const { runnerImport } = await import('vite')
  await runnerImport('./test/bench/bench.ts')
} else if (command === 'phones') {
  installBrowser()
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
