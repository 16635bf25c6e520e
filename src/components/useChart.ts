import { type EChartsCoreOption, type EChartsType, init, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { onBeforeUnmount, onMounted, useTemplateRef, watch } from 'vue'

use(CanvasRenderer)

/** What the series of a chart take, in this order. */
const color = ['#6196ff', '#f0a04b', '#3bb39b', '#9a7be0', '#e8737c', '#9ba6b6', '#ecc443', '#56bfe4', '#b48a66']

/** A colour of the theme, which a canvas can't read by itself. */
export const colorOf = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

/** What a finger on a chart brings up. */
export const tooltip = {
  confine: true,
  borderWidth: 0,
  backgroundColor: 'rgba(16, 24, 36, 0.7)',
  textStyle: { color: '#fff' },
}

/**
 * Draws a chart into `<div ref="chart" class="chart">`, and again when the data that `option` reads are replaced.
 * Each kind of chart brings the parts of echarts that it needs by `use`.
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
