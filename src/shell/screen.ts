/** What a screen, or a widget on it, asks of the page stack. A screen loads in its setup and unloads in onBeforeUnmount. */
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
import { leaveNumber } from './keyboard'
import type { Page } from './routes'
import { alive, type BackBy, open, type Query, type Screen, stack, top } from './stack'

const current: InjectionKey<Screen> = Symbol('screen')
export function provideScreen(screen: Screen) {
  provide(current, screen)
  watch(
    () => isShown(screen),
    async (shown) => {
      if (!shown || !screen.outdated) return
      await nextTick() // some is read on every show: that is on its way by then
      void readAgain(screen)
    },
  )
}

const inFront = ref(true)
document.addEventListener('visibilitychange', () => {
  leaveNumber()
  inFront.value = document.visibilityState === 'visible'
})

export const useScreen = () => inject(current)!
const isShown = (screen: Screen) => screen === top.value && inFront.value

/** The query parameters that the screen was opened with. */
export const useQuery = () => useScreen().query

/** Gives a function that changes these once the screen shows something else: phones reload the app behind a long call. */
export function useAddress() {
  const { query } = useScreen()
  return (changes: Record<string, string>) => {
    Object.assign(query, changes)
    triggerRef(stack) // the history keeps the addresses
  }
}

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

/**
 * Tells how the screen reads again what it shows: it does when nobody knows any more whether that is still true. What has been
 * asked for `since` needs no second time.
 */
export function onOutdated(read: (since: number, form: unknown) => unknown) {
  const readers = hasInjectionContext() && inject(current, undefined)?.readers
  if (!readers) return
  readers.add(read)
  onScopeDispose(() => readers.delete(read))
}

async function readAgain(screen: Screen) {
  const { outdated = 0, form } = screen
  screen.outdated = undefined
  const filled = form?.()
  await Promise.all([...screen.readers].map((read) => read(outdated, filled)))
}

/** No answer came to a change. This screen reads again at once, perhaps in a way of its own, the others when they are shown. */
export async function outdate(reread?: () => unknown) {
  const here = top.value
  for (const screen of alive.value) screen.outdated = performance.now()
  if (reread) here.outdated = undefined
  await (reread ? reread() : readAgain(here))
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

/** Takes what a hand scanner types while no field is in use, character by character and then "Enter", whatever the user waits for. */
export function onKey(take: (key: string) => void) {
  useScreen().onKey = take
}
