import { type Component, defineAsyncComponent, defineComponent, h, type PropType, vShow, withDirectives } from 'vue'
import { isTab, sourcesOf } from './routes'
import { provideScreen } from './screen'
import { alive, type Screen, top } from './stack'
import TabBar from './TabBar.vue'
import Unbuilt from './Unbuilt.vue'

const files = import.meta.glob<Component>('/src/pages/**/*.vue', { import: 'default' })
const components = new Map<unknown, Component>()

const fileOf = (path: string) =>
  sourcesOf(path)
    .map((source) => files[`/src${source}.vue`])
    .find(Boolean)

/** Fetches a screen ahead of showing it. */
export const loadScreen = async (path: string) => void (await fileOf(path)?.())

function componentOf(path: string) {
  const file = fileOf(path)
  if (!file) return Unbuilt
  if (!components.has(file)) components.set(file, defineAsyncComponent(file))
  return components.get(file)!
}

const ScreenFrame = defineComponent({
  props: { screen: { type: Object as PropType<Screen>, required: true } },
  setup({ screen }) {
    provideScreen(screen)
    return () => h('div', { class: 'screen' }, [h(componentOf(screen.path)), isTab(screen.path) && h(TabBar)])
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
export const ScreenStack = () =>
  alive.value.map((screen) =>
    withDirectives(h(ScreenFrame, { key: screen.key, screen }), [[vShow, screen === top.value]]),
  )
