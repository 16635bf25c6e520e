import { Loading } from 'vant'
import {
  type Component,
  defineAsyncComponent,
  defineComponent,
  h,
  type PropType,
  Teleport,
  Transition,
  watch,
} from 'vue'
import './handScanner'
import { pendingResponses, stopWaiting, visibleOverlays } from './overlays'
import { isTab, paths, preloadFolders, sourcesOf } from './routes'
import { provideScreen } from './screen'
import { alive, type Screen, top } from './stack'
import TabBar from './TabBar.vue'

const importers = import.meta.glob<Component>('/src/pages/**/*.vue', { import: 'default' })
const loaded = new Map<unknown, Component>()

const importerOf = (path: string) =>
  sourcesOf(path)
    .map((source) => importers[`/src${source}.vue`])
    .find(Boolean)!

/** Loads the code of a screen. Also used to preload it. */
export async function loadScreen(path: string) {
  const importScreen = importerOf(path)
  if (!loaded.has(importScreen)) loaded.set(importScreen, await importScreen())
  return loaded.get(importScreen)!
}

/** Hides a closed screen at once. Removes its elements a moment later, because that would delay the next screen. */
function hideLayer(layer: Element, done: () => void) {
  layer.classList.add('covered')
  setTimeout(done, 50)
}

const ScreenFrame = defineComponent({
  props: { screen: { type: Object as PropType<Screen>, required: true } },
  setup({ screen }) {
    provideScreen(screen)
    const content = loaded.get(importerOf(screen.path)) ?? defineAsyncComponent(() => loadScreen(screen.path))
    const renderLayer = () =>
      h('div', { class: 'layer' }, [h('div', { class: 'screen' }, [h(content), isTab(screen.path) && h(TabBar)])])
    return () => h(Transition, { css: false, onLeave: hideLayer }, renderLayer)
  },
})

/**
 * Renders an overlay that blocks all taps. The spinner appears after a moment, because most work is finished by then.
 * After ten seconds the user can stop waiting.
 */
function renderOverlay() {
  const { message } = visibleOverlays.value.filter((overlay) => overlay.message).pop() ?? {}
  const stopButton = pendingResponses.size > 0 && h('button', { onClick: stopWaiting }, '不再等待')
  const isQuiet = visibleOverlays.value[visibleOverlays.value.length - 1].hasOwnSpinner
  const box = h('div', [h(Loading), message, stopButton])
  const overlay = h('div', { class: ['wait', { quiet: isQuiet }], role: 'status' }, box)
  return h(Teleport, { key: 'wait', to: 'body' }, overlay) // also covers the dialog that started the work
}

/** Renders all screens that are alive; only the top one is visible. */
export const ScreenStack = () => [
  ...alive.value.map((screen) => h(ScreenFrame, { key: screen.key, screen, class: { covered: screen !== top.value } })),
  visibleOverlays.value.length > 0 && renderOverlay(),
]

/** While the phone is idle, preloads the screens that can be opened next: those of the same folder and below. */
watch(top, async ({ path }) => {
  const folder = path.slice(0, path.lastIndexOf('/') + 1)
  const prefix = preloadFolders[folder] ?? folder
  for (const next of paths.filter((path) => path.startsWith(prefix) && !loaded.has(importerOf(path)))) {
    await new Promise((resolve) => (window.requestIdleCallback ?? setTimeout)(resolve))
    await loadScreen(next)
  }
})
