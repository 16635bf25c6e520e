import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { paths, sourcesOf } from '../src/shell/routes.ts'

const layers = [
  ['utils'],
  ['platform', 'shell'],
  ['store', 'service'],
  ['composables'],
  ['components'],
  ['trade'],
  ['pages'],
]
const layerOf = (file: string) => layers.findIndex((names) => names.includes(file.split('/')[2]))

const texts = import.meta.glob<string>('/src/**/*.{ts,vue}', { query: '?raw', import: 'default', eager: true })
const files = Object.keys(texts)
const resolveFile = (path: string) => files.find((file) => [path, `${path}.ts`, `${path}/index.ts`].includes(file))

/** The files of the app that a file imports, types aside. */
function importsOf(file: string) {
  const names = texts[file].matchAll(/^(?:import|export)\b(?! type)[^'"]*?['"](@\/|\.\.?\/)([^'"]+)['"]/gms)
  const paths = [...names].map(([, root, path]) => (root === '@/' ? `/src/${path}` : join(dirname(file), root, path)))
  return paths.map(resolveFile).filter((path) => path !== undefined)
}

test('every route has a screen file', () => {
  expect(paths.filter((path) => !sourcesOf(path).some((source) => files.includes(`/src${source}.vue`)))).toEqual([])
})

test('the app uses no functions that old web views lack', () => {
  const newer =
    /\.at\(|\bstructuredClone\(|\.randomUUID\(|\.checkVisibility\(|\.style\.translate\b|\.allSettled\(|\.replaceAll\(/
  expect(files.filter((file) => newer.test(texts[file]))).toEqual([])
})

test('imports only point to lower layers and form no cycles', () => {
  const upwards = files.flatMap((file) =>
    layerOf(file) < 0
      ? []
      : importsOf(file)
          .filter((other) => layerOf(other) > layerOf(file))
          .map((other) => `${file} → ${other}`),
  )
  expect(upwards).toEqual([])

  const done = new Set<string>()
  function visit(file: string, chain: string[]) {
    expect(chain, `an import cycle that ends in ${file}`).not.toContain(file)
    if (done.has(file)) return
    for (const other of importsOf(file)) visit(other, [...chain, file])
    done.add(file)
  }
  for (const file of files) visit(file, [])
})
