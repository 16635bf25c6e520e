/** Customises the generated Android and iOS projects: adds the files of phones/, version, icons and splash screen. */
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { launch } from './browser.mjs'

const resources = 'android/app/src/main/res'
const assets = 'ios/App/App/Assets.xcassets'
const xcodeProject = 'ios/App/App.xcodeproj/project.pbxproj'
const templateFolders = readdirSync(resources).filter((folder) => /^drawable|dpi$/.test(folder))
for (const folder of [...templateFolders.map((folder) => `${resources}/${folder}`), `${assets}/Splash.imageset`]) {
  rmSync(folder, { recursive: true })
}
for (const platform of ['android', 'ios']) cpSync(`phones/${platform}`, platform, { recursive: true })

const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
const [major, minor, patch] = version.split('.').map(Number)
const versionCode = major * 1_000_000 + minor * 10_000 + patch

function replace(file, ...changes) {
  let text = readFileSync(file, 'utf8')
  for (const [pattern, replacement] of changes) {
    if (!pattern.test(text)) throw new Error(`${file} has no ${pattern}`)
    text = text.replace(pattern, replacement)
  }
  writeFileSync(file, text)
}
replace(
  'android/app/build.gradle',
  [/versionCode .*/, `versionCode ${versionCode}`],
  [/versionName .*/, `versionName "${version}"`],
)
replace(
  xcodeProject,
  [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode};`],
  [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
)
// Xcode only packs listed files. The privacy manifest is listed like config.xml, with its own ids.
if (!readFileSync(xcodeProject, 'utf8').includes('PrivacyInfo.xcprivacy')) {
  replace(xcodeProject, [
    /.*\bconfig\.xml\b.*\n/g,
    (line) => line + line.replace(/config\.xml/g, 'PrivacyInfo.xcprivacy').replace(/2FAD976/g, '2FAD977'),
  ])
}

/** File, width in pixels, share of the width for the logo, and CSS. Android creates the smaller icons itself. */
const images = [
  [`${assets}/AppIcon.appiconset/AppIcon-512@2x.png`, 1024, 1, 'main { background: #1b59d6 }'],
  [`${assets}/Splash.imageset/splash.png`, 2732, 0.12, 'main { background: #fff }'],
  [`${resources}/mipmap-xxxhdpi/ic_launcher.png`, 192, 11 / 12, ''],
  [`${resources}/mipmap-xxxhdpi/ic_launcher_round.png`, 192, 1, 'main { border-radius: 50% }'],
  [`${resources}/mipmap-xxxhdpi/ic_launcher_foreground.png`, 432, 2 / 3, 'rect { display: none }'],
]
const logo = readFileSync('src/shell/logo.svg', 'utf8')
const browser = await launch()
const page = await browser.newPage()
for (const [path, width, share, css] of images) {
  await page.setViewportSize({ width, height: width })
  await page.setContent(
    `<style>
      body { margin: 0 }
      main { display: grid; place-items: center; height: 100vh; overflow: hidden }
      svg { width: ${share * 100}vw }
      ${css}
    </style>
    <main>${logo}</main>`,
  )
  // The App Store rejects icons with an alpha channel.
  await page.screenshot({ path, omitBackground: path.startsWith('android') })
}
await browser.close()
