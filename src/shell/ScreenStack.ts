import { type Component, defineAsyncComponent, defineComponent, h, type PropType, vShow, withDirectives } from 'vue'
import { isTab, sourcesOf } from './routes'
import { provideScreen } from './screen'
import { alive, type Screen, top } from './stack'
import TabBar from './TabBar.vue'
import Unbuilt from './Unbuilt.vue'

const files = import.meta.glob<Component>('/src/pages/**/*.vue', { import: 'default' })
const components = new Map<string, Component>()

function componentOf(path: string) {
  const source = sourcesOf(path).find((name) => files[`/src${name}.vue`])
  if (!source) return Unbuilt
  if (!components.has(source)) components.set(source, defineAsyncComponent(files[`/src${source}.vue`]))
  return components.get(source)!
}

const ScreenFrame = defineComponent({
  props: { screen: { type: Object as PropType<Screen>, required: true } },
  setup({ screen }) {
    provideScreen(screen)
    return () => h('div', { class: 'screen' }, [h(componentOf(screen.path)), isTab(screen.path) && h(TabBar)])
  },
})

/** Renders every living screen and shows the top one. */
export const ScreenStack = () =>
  alive.value.map((screen) =>
    withDirectives(h(ScreenFrame, { key: screen.key, screen }), [[vShow, screen === top.value]]),
  )
