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
import { awaited, giveUp, isHeld, waits } from './cover'
import { beyond, isTab, paths, sourcesOf } from './routes'
import { provideScreen } from './screen'
import { alive, type Screen, top } from './stack'
import TabBar from './TabBar.vue'

const files = import.meta.glob<Component>('/src/pages/**/*.vue', { import: 'default' })
const loaded = new Map<unknown, Component>()

const fileOf = (path: string) =>
  sourcesOf(path)
    .map((source) => files[`/src${source}.vue`])
    .find(Boolean)!

/** Fetches a screen, also ahead of showing it. */
export async function loadScreen(path: string) {
  const file = fileOf(path)
  if (!loaded.has(file)) loaded.set(file, await file())
  return loaded.get(file)!
}

/** A closed screen ends at once, but its elements leave the page after the next screen is drawn: that takes as long again. */
function leave(layer: Element, done: () => void) {
  layer.classList.add('covered')
  setTimeout(done, 50)
}

const ScreenFrame = defineComponent({
  props: { screen: { type: Object as PropType<Screen>, required: true } },
  setup({ screen }) {
    provideScreen(screen)
    const content = loaded.get(fileOf(screen.path)) ?? defineAsyncComponent(() => loadScreen(screen.path))
    const draw = () =>
      h('div', { class: 'layer' }, [h('div', { class: 'screen' }, [h(content), isTab(screen.path) && h(TabBar)])])
    return () => h(Transition, { css: false, onLeave: leave }, draw)
  },
})

/**
 * Hand scanners type, and end with Enter: keys are for the box in use. They neither press the button that was tapped last nor
 * answer a question, and while something is booked they do nothing. A screen that takes codes gets those that no box takes.
 */
function dropKey(event: KeyboardEvent) {
  const isTyped = event.target instanceof Element && event.target.matches('input, textarea')
  if (!isTyped && event.type === 'keydown') top.value.onKey?.(event.key)
  if (isHeld.value || (!isTyped && (event.key === 'Enter' || event.key === ' '))) {
    event.preventDefault()
    event.stopPropagation()
  }
}
addEventListener('keydown', dropKey, true)
addEventListener('keyup', dropKey, true)

/**
 * Takes all taps while the user waits. What he waits for shows after a moment: most of it is done by then. After ten seconds he
 * may go on without it.
 */
function drawWait() {
  const { message } = waits.value.filter((wait) => wait.message).pop() ?? {}
  const end = awaited.size > 0 && h('button', { onClick: giveUp }, '不再等待')
  const isShown = waits.value[waits.value.length - 1].isShown
  const cover = h('div', { class: ['wait', { quiet: isShown }], role: 'status' }, h('div', [h(Loading), message, end]))
  return h(Teleport, { key: 'wait', to: 'body' }, cover) // also above the question that has led to it
}

/** Renders every living screen and shows the top one. */
export const ScreenStack = () => [
  ...alive.value.map((screen) => h(ScreenFrame, { key: screen.key, screen, class: { covered: screen !== top.value } })),
  waits.value.length > 0 && drawWait(),
]

/** While the phone idles, the screens are fetched that the shown one can lead to: mostly those of its folder and below. */
watch(top, async ({ path }) => {
  const folder = path.slice(0, path.lastIndexOf('/') + 1)
  for (const next of paths.filter((one) => one.startsWith(beyond[folder] ?? folder) && !loaded.has(fileOf(one)))) {
    await new Promise((resolve) => (window.requestIdleCallback ?? setTimeout)(resolve))
    await loadScreen(next)
  }
})
