/** The page stack: the screens that are open, the top one last. */
import { computed, shallowReactive, shallowRef } from 'vue'
import { delay } from '@/utils/timing'
import { blurInput } from './keyboard'
import { homeTab, isPage, isTab, type Page, type Tab } from './routes'

export type Query = Record<string, string | number | boolean | undefined>
/** `backKey`: the phone's back key or swipe. `code`: a call of `back`, for example by the arrow in the title bar. */
export type BackBy = 'backKey' | 'code'

/** Blocks taps on a screen while the user waits for something to finish, see `withOverlay`. */
export interface Overlay {
  /** Text below the spinner. */
  message?: string
  /** The tapped button shows a spinner itself, so the one of the overlay appears only after ten seconds. */
  hasOwnSpinner?: boolean
  /** The work changes no data, so the user may go back before it has finished. */
  canLeave?: boolean
  /** True: the overlay belongs to the app, not to the screen, and stays when the screen changes. */
  stays?: boolean
}

/** See `onInvalidate`. */
export type Reloader = (since: number, uncertainSince?: number) => unknown

export interface Screen {
  readonly key: number
  readonly path: Page | Tab
  readonly query: Readonly<Record<string, string | undefined>>
  /** Called before going back. Returns true if the screen has handled the event and stays open. */
  onBack?: (by: BackBy) => boolean
  readonly reloaders: Set<Reloader>
  /** Data requested before this time (`performance.now()`) has to be reloaded. */
  staleSince?: number
  /** When a write got no response. Nothing can be submitted until all lists have been reloaded. */
  uncertainSince?: number
  /** The reload after a screen above was closed by a lost response. Nothing can be submitted until it has finished. */
  reloading?: Promise<unknown>
  readonly overlays: Set<Overlay>
}

export const stack = shallowRef<readonly Screen[]>([])
export const top = computed(() => stack.value[stack.value.length - 1])
/** The rendered screens: those of the stack that have been on top, and all tabs visited since the last `relaunch`. */
export const alive = shallowRef<readonly Screen[]>([])

/** Resolves when a screen that is shown again has been drawn. Requests wait for that. */
export let drawn: Promise<unknown> | undefined

let lastKey = 0

function create(path: Page | Tab, query: Query = {}): Screen {
  const entries = Object.entries(query).filter(([, value]) => value != null) // the service sends null for empty values
  const texts = Object.fromEntries(entries.map(([name, value]) => [name, String(value)]))
  return { key: ++lastKey, path, query: texts, reloaders: new Set(), overlays: shallowReactive(new Set()) }
}

function setStack(screens: readonly Screen[], oldScreens = alive.value) {
  blurInput()
  const newTop = screens[screens.length - 1]
  const kept = oldScreens.filter((screen) => screens.includes(screen) || isTab(screen.path))
  if (kept.includes(newTop)) drawn = delay(50)
  alive.value = kept.includes(newTop) ? kept : [...kept, newTop]
  stack.value = screens
}

export function open(path: Page, query?: Query) {
  setStack([...stack.value, create(path, query)])
}

/** Goes back to a screen that is still open below, with everything the user has typed there. Otherwise opens it. */
export function returnTo(path: Page, query?: Query) {
  const depth = [...stack.value].reverse().findIndex((screen) => screen.path === path)
  if (depth > 0) back(depth)
  else open(path, query)
}

/** Replaces the top screen. */
export function redirect(path: Page, query?: Query) {
  setStack([...stack.value.slice(0, -1), create(path, query)])
}

/** Closes all screens, including the tabs, and opens a new one. */
export function relaunch(path: Page | Tab, query?: Query) {
  setStack([create(path, query)], [])
}

export function switchTab(path: Tab) {
  setStack([alive.value.find((screen) => screen.path === path) ?? create(path)])
}

/** Returns false if there is no screen to go back to. */
export function back(depth = 1, by: BackBy = 'code'): boolean {
  blurInput() // commits the typed value before `onBack` checks for unsaved changes
  const screen = top.value
  if (screen.onBack?.(by)) return true
  if (stack.value.length > 1) setStack(stack.value.slice(0, Math.max(1, stack.value.length - depth)))
  else if (isTab(screen.path) || screen.path.startsWith('/pages/login/')) return false
  else switchTab(homeTab) // the only screen after a `relaunch`
  return true
}

/** Parses a query string. Its values may be unencoded, so "&" only counts as a separator if a name and "=" follow. */
function parseQuery(text: string) {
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

/** Opens an address from the service, a notification or the browser. It may be relative to the current screen. */
export function openAddress(address: string) {
  const [, target, query = ''] = address.match(/^([^?]*)\??(.*)$/s)!
  const folder = top.value.path.replace(/[^/]*$/, '')
  const path = /^\.\.?\//.test(target) ? new URL(folder + target, 'https://app').pathname : target
  if (isTab(path)) switchTab(path)
  else if (isPage(path)) open(path, parseQuery(query))
}

/** Opens the first screen: the one with this address, or all screens of a saved stack. */
export function initStack(source: string | Pick<Screen, 'path' | 'query'>[]) {
  if (typeof source !== 'string') return setStack(source.map(({ path, query }) => create(path, query)))
  stack.value = [create(homeTab)] // the home tab is below the opened screen. It is rendered when the user goes back.
  openAddress(source)
  if (!alive.value.length) setStack(stack.value)
}
