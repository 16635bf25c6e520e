/** The page stack: the screens that are open, the top one last. */
import { computed, shallowReactive, shallowRef } from 'vue'
import type { Wait } from './cover'
import { leaveField } from './keyboard'
import { entry, isPage, isTab, type Page, type Tab } from './routes'

export type Query = Record<string, string | number | boolean | undefined>
export type BackBy = 'backbutton' | 'code'

export interface Screen {
  readonly key: number
  readonly path: Page | Tab
  readonly query: Readonly<Record<string, string | undefined>>
  /** Asked before going back; true: the screen took over. */
  onBack?: (by: BackBy) => boolean
  /** Gets the keys that are meant for no field. */
  onKey?: (key: string) => void
  /** What the user fills in there. */
  form?: () => unknown
  /** What reads again what the screen shows, but not its form, and since when that is due. */
  readonly readers: Set<(since: number, form: unknown) => unknown>
  outdated?: number
  /** What the user waits for there. */
  readonly waits: Set<Wait>
}

export const stack = shallowRef<readonly Screen[]>([])
export const top = computed(() => stack.value[stack.value.length - 1])
/** The screens that exist: those of the stack that have been on top, and the tabs visited since the last re-launch. */
export const alive = shallowRef<readonly Screen[]>([])

/** Ends when a screen that came up again is drawn: what it asks of the service waits for that. */
export let drawn: Promise<unknown> | undefined

let lastKey = 0

function create(path: Page | Tab, query: Query = {}): Screen {
  const given = Object.entries(query).filter(([, value]) => value != null) // null comes from the service
  const texts = Object.fromEntries(given.map(([name, value]) => [name, String(value)]))
  return { key: ++lastKey, path, query: texts, readers: new Set(), waits: shallowReactive(new Set()) }
}

function change(next: readonly Screen[], kept = alive.value) {
  leaveField()
  const shown = next[next.length - 1]
  const staying = kept.filter((screen) => next.includes(screen) || isTab(screen.path))
  if (staying.includes(shown)) drawn = new Promise((resolve) => setTimeout(resolve, 50))
  alive.value = staying.includes(shown) ? staying : [...staying, shown]
  stack.value = next
}

export function open(path: Page, query?: Query) {
  change([...stack.value, create(path, query)])
}

/** Goes back to a screen that is open below, with all that was typed there, or opens it. */
export function reach(path: Page, query?: Query) {
  const depth = [...stack.value].reverse().findIndex((screen) => screen.path === path)
  if (depth > 0) back(depth)
  else open(path, query)
}

/** Replaces the top screen. */
export function redirect(path: Page, query?: Query) {
  change([...stack.value.slice(0, -1), create(path, query)])
}

/** Drops every screen, tabs included, and opens one. */
export function relaunch(path: Page | Tab, query?: Query) {
  change([create(path, query)], [])
}

export function switchTab(path: Tab) {
  change([alive.value.find((screen) => screen.path === path) ?? create(path)])
}

/** Returns false when there is nothing to go back to. */
export function back(depth = 1, by: BackBy = 'code'): boolean {
  leaveField() // whoever asks whether something is unsaved knows what stands there
  const screen = top.value
  if (screen.onBack?.(by)) return true
  if (stack.value.length > 1) change(stack.value.slice(0, Math.max(1, stack.value.length - depth)))
  else if (isTab(screen.path) || screen.path.startsWith('/pages/login/')) return false
  else switchTab(entry) // a screen that a re-launch left alone leads home
  return true
}

/** Reads a query, also one whose values nobody encoded: "&" parts two values only before a name and "=". */
function readQuery(text: string) {
  const pairs = text.split(/&(?=\w+=)/).map((pair) => {
    const [name, value] = [pair.split('=', 1)[0], pair.slice(pair.indexOf('=') + 1)]
    try {
      return [name, decodeURIComponent(value)]
    } catch {
      return [name, value]
    }
  })
  return Object.fromEntries(text ? pairs : [])
}

/** Opens an address that comes as text: from the service, a notification or the browser. */
export function openAddress(address: string) {
  const [, target, query = ''] = address.match(/^([^?]*)\??(.*)$/s)!
  const folder = top.value.path.replace(/[^/]*$/, '')
  const path = /^\.\.?\//.test(target) ? new URL(folder + target, 'https://app').pathname : target
  if (isTab(path)) switchTab(path)
  else if (isPage(path)) open(path, readQuery(query))
}

/** Begins with the screen that an address names, or with a whole stack as it was. */
export function begin(from: string | Pick<Screen, 'path' | 'query'>[]) {
  if (typeof from !== 'string') return change(from.map(({ path, query }) => create(path, query)))
  stack.value = [create(entry)] // below a screen that is opened by its address; not alive until shown
  openAddress(from)
  if (!alive.value.length) change(stack.value)
}
