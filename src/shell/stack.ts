/**
 * The page stack: the screens that are open, the top one last.
 * The browser's history follows it with one entry per screen, so that the Back button, the back-swipe,
 * a reload and an address typed by hand ("#/pages/...?key=value") work.
 */
import { computed, shallowRef } from 'vue'
import { closesPopup } from './popups'
import { entry, isPage, isTab, type Page, type Tab } from './routes'

export type Query = Record<string, string | number | boolean | undefined>
export type BackBy = 'backbutton' | 'code'

export interface Screen {
  readonly key: number
  readonly path: Page | Tab
  readonly query: Readonly<Record<string, string | undefined>>
  /** Asked before going back; true: the screen took over. */
  onBack?: (by: BackBy) => boolean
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
  return { key: ++lastKey, path, query: Object.fromEntries(given.map(([name, value]) => [name, String(value)])) }
}

function change(next: readonly Screen[], kept = alive.value) {
  const shown = next[next.length - 1]
  const staying = kept.filter((screen) => next.includes(screen) || isTab(screen.path))
  if (staying.includes(shown)) drawn = new Promise((resolve) => setTimeout(resolve, 50))
  alive.value = staying.includes(shown) ? staying : [...staying, shown]
  stack.value = next
  void followInHistory()
}

export function open(path: Page, query?: Query) {
  change([...stack.value, create(path, query)])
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
  const screen = top.value
  if (screen.onBack?.(by)) return true
  if (stack.value.length > 1) change(stack.value.slice(0, Math.max(1, stack.value.length - depth)))
  else if (isTab(screen.path) || screen.path.startsWith('/pages/login/')) return false
  else switchTab(entry) // a screen that a re-launch left alone leads home
  return true
}

const addressOf = ({ path, query }: Pick<Screen, 'path' | 'query'>) => {
  const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
  return path + (pairs.length ? `?${pairs.join('&')}` : '')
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

/** Where the browser stands in its history: 0 is an entry below the first screen, 1 the first screen. */
let position = 0
let arrived: (() => void) | undefined

async function followInHistory() {
  if (arrived) return // under way already: it ends with the newest stack
  while (position > stack.value.length) {
    history.go(stack.value.length - position)
    position = stack.value.length
    await new Promise<void>((resolve) => {
      arrived = resolve
    })
    arrived = undefined
  }
  const screens = stack.value.map(({ path, query }) => ({ path, query }))
  function write(how: 'pushState' | 'replaceState') {
    const state = { position, screens: screens.slice(0, position) }
    if (JSON.stringify(state) === JSON.stringify(history.state)) return // a screen that is shown again has its entry
    history[how](state, '', `#${addressOf(screens[position - 1])}`)
  }
  if (position > 0) write('replaceState')
  while (position < screens.length) {
    position++
    write('pushState')
  }
}

/** Opens the screen that the address names, or after a reload the whole stack. `leave` ends the app on a system back from its last screen. */
export function start(leave = () => history.back()) {
  addEventListener('popstate', (event) => {
    if (arrived) {
      event.stopImmediatePropagation() // for others, such as open dialogs, this is no going back by the user
      return arrived()
    }
    const before = position
    position = event.state?.position ?? before + 1
    if (!event.state) openAddress(location.hash.slice(1))
    else if (position < before && !closesPopup() && !back(before - position, 'backbutton')) return leave()
    void followInHistory()
  })

  if (history.state?.position) {
    position = history.state.position
    change(history.state.screens.map(({ path, query }: Screen) => create(path, query)))
  } else {
    history.replaceState({ position }, '')
    stack.value = [create(entry)] // below a screen that is opened by its address; not alive until shown
    openAddress(location.hash.slice(1))
    if (!alive.value.length) change(stack.value)
  }
}
