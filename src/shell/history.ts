/**
 * The browser's history follows the page stack with one entry per screen, so that the Back button, the back-swipe,
 * a reload and an address typed by hand ("#/pages/...?key=value") work.
 */
import { watch } from 'vue'
import { isHeld, whenFree } from './cover'
import { leaveField } from './keyboard'
import { closesPopup } from './popups'
import { back, begin, openAddress, type Screen, stack } from './stack'

const addressOf = ({ path, query }: Pick<Screen, 'path' | 'query'>) => {
  const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
  return path + (pairs.length ? `?${pairs.join('&')}` : '')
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
    const address = location.hash.slice(1)
    if (!event.state) whenFree(() => openAddress(address))
    else if (position < before) {
      leaveField() // also one on a popup, which goes first
      if (isHeld.value)
        event.stopImmediatePropagation() // popups stay, too
      else if (!closesPopup() && !back(before - position, 'backbutton')) return leave()
    }
    void followInHistory()
  })

  position = history.state?.position ?? 0
  if (!position) history.replaceState({ position }, '')
  begin(position ? history.state.screens : location.hash.slice(1))
  watch(stack, () => void followInHistory(), { immediate: true, flush: 'sync' })
}
