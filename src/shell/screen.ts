/**
 * Composables that connect a screen, or a component on it, with the page stack. A screen loads its data in setup and
 * cleans up in onBeforeUnmount.
 */
import {
  hasInjectionContext,
  type InjectionKey,
  inject,
  nextTick,
  onMounted,
  onScopeDispose,
  provide,
  ref,
  triggerRef,
  watch,
} from 'vue'
import { blurNumberInput } from './keyboard'
import type { Page } from './routes'
import { alive, type BackBy, open, type Query, type Reloader, type Screen, stack, top } from './stack'

const screenKey: InjectionKey<Screen> = Symbol('screen')

export function provideScreen(screen: Screen) {
  provide(screenKey, screen)
  watch(
    () => isVisible(screen),
    async (visible) => {
      if (!visible || !screen.staleSince) return
      await nextTick() // the onShow handlers send their requests first: that data needs no second request
      void reloadScreen(screen)
    },
  )
}

const isAppVisible = ref(true)
document.addEventListener('visibilitychange', () => {
  blurNumberInput()
  isAppVisible.value = document.visibilityState === 'visible'
})

/** The screen that the calling component belongs to. */
export const useScreen = () => inject(screenKey)!
const isVisible = (screen: Screen) => screen === top.value && isAppVisible.value

/** The query parameters that the screen was opened with. */
export const useQuery = () => useScreen().query

/**
 * Returns a function that changes query parameters of this screen. The phone may reload the app while it is in the
 * background: the screen then opens with the new values.
 */
export function useSetQuery() {
  const { query } = useScreen()
  return (changes: Record<string, string>) => {
    Object.assign(query, changes)
    triggerRef(stack) // updates the address in the browser history
  }
}

/**
 * Runs `handler` every time the screen becomes visible: after it was opened, after a screen above it was closed, and
 * after the app was in the background.
 */
export function onShow(handler: () => void) {
  const screen = useScreen()
  onMounted(() =>
    watch(
      () => isVisible(screen),
      (visible) => visible && handler(),
      { immediate: true, flush: 'post' },
    ),
  )
}

/** Runs `handler` when another screen covers this one or the app goes to the background, but not on closing. */
export function onHide(handler: () => void) {
  const screen = useScreen()
  watch(
    () => isVisible(screen),
    (visible) => !visible && alive.value.includes(screen) && handler(),
    { flush: 'sync' },
  )
}

/**
 * Registers a reload of this screen's data, run after a write that may have changed it. Data requested after `since` is
 * fresh already. `uncertainSince`: a write got no response then, so that any older row could lead to a second one.
 */
export function onInvalidate(reload: Reloader) {
  const reloaders = hasInjectionContext() && inject(screenKey, undefined)?.reloaders
  if (!reloaders) return
  reloaders.add(reload)
  onScopeDispose(() => reloaders.delete(reload))
}

async function reloadScreen(screen: Screen) {
  const { staleSince = 0, uncertainSince } = screen
  screen.staleSince = undefined
  await Promise.all([...screen.reloaders].map((reload) => reload(staleSince, uncertainSince)))
}

/** After a lost response: repeats the reloads of lists that got no response either. Returns undefined if there are none. */
export function repeatLostReloads(screen: Screen) {
  const { uncertainSince } = screen
  if (!uncertainSince) return
  const reloads = [...screen.reloaders].map((reload) => reload(0, uncertainSince)).filter(Boolean)
  if (reloads.length) return Promise.all(reloads)
  screen.uncertainSince = undefined
}

/**
 * Marks the data of all screens as stale. The top screen reloads at once, with `reload` if given; the others reload
 * when they are shown again.
 */
export async function invalidateScreens(reload?: () => unknown) {
  const topScreen = top.value
  for (const screen of alive.value) screen.staleSince = performance.now()
  if (reload) topScreen.staleSince = undefined
  await (reload ? reload() : reloadScreen(topScreen))
}

/** Returns a function that opens another screen. Its promise resolves when this screen is shown again. */
export function useOpenAndWait() {
  let resolveVisit: (() => void) | undefined
  onShow(() => resolveVisit?.())
  return (page: Page, query?: Query) =>
    new Promise<void>((resolve) => {
      open(page, query)
      resolveVisit = resolve
    })
}

/**
 * Runs `handler` before the user goes back. If it returns true, it has handled the event and the screen stays open. Of
 * several handlers the last one runs first.
 */
export function onBack(handler: (by: BackBy) => boolean) {
  const screen = useScreen()
  const { onBack: earlier } = screen
  screen.onBack = (by) => handler(by) || !!earlier?.(by)
}
