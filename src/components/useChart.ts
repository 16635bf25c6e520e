import { type EChartsCoreOption, type EChartsType, init, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { onBeforeUnmount, onMounted, useTemplateRef, watch } from 'vue'

use(CanvasRenderer)

/** Colours of the series, in this order. The first two are also in the theme, for `.curves`. */
const color = ['#6196ff', '#f0a04b', '#3bb39b', '#9a7be0', '#e8737c', '#9ba6b6', '#ecc443', '#56bfe4', '#b48a66']

/** Returns a colour of the theme. A canvas can't read CSS variables itself. */
export const colorOf = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

/** Common style of the tooltips. */
export const tooltip = {
  confine: true,
  borderWidth: 0,
  backgroundColor: 'rgba(16, 24, 36, 0.7)',
  textStyle: { color: '#fff' },
}

/**
 * Draws a chart into `<div ref="chart" class="chart">`, and redraws it when the data that `option` reads is replaced.
 * Each chart component registers the parts of echarts that it needs with `use`.
 */
export function useChart(option: () => EChartsCoreOption) {
  const box = useTemplateRef<HTMLElement>('chart')
  let chart: EChartsType | undefined
  const draw = () => chart?.setOption({ color, ...option() }, true)

  const observer = new ResizeObserver(([{ contentRect }]) => {
    if (!contentRect.width) return // another screen covers this one
    if (chart) return chart.resize()
    chart = init(box.value)
    draw()
  })
  onMounted(() => observer.observe(box.value!))
  onBeforeUnmount(() => {
    observer.disconnect()
    chart?.dispose()
  })
  watch(option, draw)
}
