import { existsSync } from 'node:fs'
import { paths, sourcesOf } from '../src/shell/routes.ts'

/** Tells how far the app has come. */
export default function printProgress() {
  const open = paths.filter((path) => !sourcesOf(path).some((source) => existsSync(`src${source}.vue`)))
  console.log(`${paths.length - open.length} of ${paths.length} screens are built, ${open.length} are left.`)
}
