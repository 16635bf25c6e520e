import { type Component, defineAsyncComponent, defineComponent, h, type PropType, watch } from 'vue'
import { isTab, paths, sourcesOf } from './routes'
import { provideScreen } from './screen'
import { alive, type Screen, top } from './stack'
import TabBar from './TabBar.vue'
import Unbuilt from './Unbuilt.vue'

const files = import.meta.glob<Component>('/src/pages/**/*.vue', { import: 'default' })
const loaded = new Map<unknown, Component>([[undefined, Unbuilt]])

const fileOf = (path: string) =>
  sourcesOf(path)
    .map((source) => files[`/src${source}.vue`])
    .find(Boolean)

/** Fetches a screen, also ahead of showing it. */
export async function loadScreen(path: string) {
  const file = fileOf(path)
  if (file && !loaded.has(file)) loaded.set(file, await file())
  return loaded.get(file)!
}

const ScreenFrame = defineComponent({
  props: { screen: { type: Object as PropType<Screen>, required: true } },
  setup({ screen }) {
    provideScreen(screen)
    const content = loaded.get(fileOf(screen.path)) ?? defineAsyncComponent(() => loadScreen(screen.path))
    return () =>
      h('div', { class: 'layer' }, [h('div', { class: 'screen' }, [h(content), isTab(screen.path) && h(TabBar)])])
  },
})

/** Of two quick taps the second is not meant for the screen that came up under the finger. */
let last = { time: Number.NEGATIVE_INFINITY, x: 0, y: 0, screen: top.value }
function dropSecondTap(event: MouseEvent) {
  const { timeStamp: time, clientX: x, clientY: y } = event
  const isSecond = time - last.time <= 300 && Math.hypot(x - last.x, y - last.y) < 30 && last.screen !== top.value
  last = { time, x, y, screen: top.value }
  if (!isSecond || (event as PointerEvent).pointerType !== 'touch') return
  event.preventDefault()
  event.stopPropagation()
}
addEventListener('click', dropSecondTap, true)

/** Renders every living screen and shows the top one. */
export const ScreenStack = () => [
  ...alive.value.map((screen) => h(ScreenFrame, { key: screen.key, screen, class: { covered: screen !== top.value } })),
  h('div', { key: `shield ${top.value.key}`, class: 'shield' }),
]

/** While the phone idles, the screens are fetched that the shown one can lead to: those of its folder and below. */
watch(top, async ({ path }) => {
  const folder = path.slice(0, path.lastIndexOf('/') + 1)
  for (const next of paths.filter((one) => one.startsWith(folder) && !loaded.has(fileOf(one)))) {
    await new Promise((resolve) => (window.requestIdleCallback ?? setTimeout)(resolve))
    await loadScreen(next)
  }
})
