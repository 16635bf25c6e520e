/**
 * Keeps the browser history in sync with the page stack, one entry per screen. This makes the back button, the back
 * swipe, reloads and typed addresses ("#/pages/...?key=value") work.
 */
import { watch } from 'vue'
import { blurInput } from './keyboard'
import { isScreenLocked, whenUnlocked } from './overlays'
import { isPopupOpen } from './popups'
import { back, initStack, openAddress, type Screen, stack } from './stack'

const addressOf = ({ path, query }: Pick<Screen, 'path' | 'query'>) => {
  const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
  return path + (pairs.length ? `?${pairs.join('&')}` : '')
}

/** Index of the current history entry. 1 is the first screen, 0 an extra entry before it. */
let position = 0
/** Set while `history.go` is pending. */
let onArrival: (() => void) | undefined

async function syncHistory() {
  if (onArrival) return // the pending run uses the latest stack
  while (position > stack.value.length) {
    history.go(stack.value.length - position)
    position = stack.value.length
    await new Promise<void>((resolve) => {
      onArrival = resolve
    })
    onArrival = undefined
  }
  const screens = stack.value.map(({ path, query }) => ({ path, query }))
  function write(method: 'pushState' | 'replaceState') {
    const state = { position, screens: screens.slice(0, position) }
    if (JSON.stringify(state) === JSON.stringify(history.state)) return // the entry is up to date
    history[method](state, '', `#${addressOf(screens[position - 1])}`)
  }
  if (position > 0) write('replaceState')
  while (position < screens.length) {
    position++
    write('pushState')
  }
}

/** Opens the screen in the address, or restores the stack after a reload. `exit` handles back on the last screen. */
export function start(exit = () => history.back()) {
  addEventListener('popstate', (event) => {
    if (onArrival) {
      event.stopImmediatePropagation() // open popups would take it for a back event and close
      return onArrival()
    }
    const oldPosition = position
    position = event.state?.position ?? oldPosition + 1
    const address = location.hash.slice(1)
    if (!event.state) whenUnlocked(() => openAddress(address))
    else if (position < oldPosition) {
      blurInput() // `back` does this too, but isn't called if only a popup closes
      if (isScreenLocked.value)
        event.stopImmediatePropagation() // keeps popups open, too
      else if (!isPopupOpen() && !back(oldPosition - position, 'backKey')) return exit()
    }
    syncHistory()
  })

  position = history.state?.position ?? 0
  if (!position) history.replaceState({ position }, '')
  initStack(position ? history.state.screens : location.hash.slice(1))
  watch(stack, () => void syncHistory(), { immediate: true, flush: 'sync' })
}
