/** What a screen, or a widget on it, asks of the page stack. A screen loads in its setup and unloads in onBeforeUnmount. */
import { type InjectionKey, inject, onMounted, provide, ref, watch } from 'vue'
import type { Page } from './routes'
import { alive, type BackBy, open, type Query, type Screen, top } from './stack'

const current: InjectionKey<Screen> = Symbol('screen')
export const provideScreen = (screen: Screen) => provide(current, screen)

const inFront = ref(true)
document.addEventListener('visibilitychange', () => (inFront.value = document.visibilityState === 'visible'))

export const useScreen = () => inject(current)!
const isShown = (screen: Screen) => screen === top.value && inFront.value

/** The query parameters that the screen was opened with. */
export const useQuery = () => useScreen().query

/** Runs whenever the screen is shown: once loaded, when the screens above it are closed, when the app comes to the front. */
export function onShow(run: () => void) {
  const screen = useScreen()
  onMounted(() =>
    watch(
      () => isShown(screen),
      (shown) => shown && run(),
      { immediate: true, flush: 'post' },
    ),
  )
}

/** Runs when another screen covers this one or the app leaves the front, but not when the screen is closed. */
export function onHide(run: () => void) {
  const screen = useScreen()
  watch(
    () => isShown(screen),
    (shown) => !shown && alive.value.includes(screen) && run(),
    { flush: 'sync' },
  )
}

/** Gives a function that opens another screen and answers when this one is shown again. */
export function useVisit() {
  let answer: (() => void) | undefined
  onShow(() => answer?.())
  return (page: Page, query?: Query) =>
    new Promise<void>((resolve) => {
      open(page, query)
      answer = resolve
    })
}

/** Asked before going back from this screen: true takes over. Of several the last one is asked first. */
export function onBack(takesOver: (by: BackBy) => boolean) {
  const screen = useScreen()
  const { onBack: earlier } = screen
  screen.onBack = (by) => takesOver(by) || !!earlier?.(by)
}
