import { BarChart, PieChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { inkOn } from '@/look/ink'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import { colourOf, drawnAtMost, totalOf, type Chart } from './chart'
import { measureLetters, type Letters } from './letters'

use([BarChart, PieChart, GridComponent, SVGRenderer])

/** The height of the highest column and the width of a pie, in pixels. */
const height = 160
/** Switches off the effects for a mouse pointer. */
const noEffects = { emphasis: { disabled: true }, legendHoverLink: false }

interface Drawn {
  option: EChartsCoreOption
  height: number
  /** The names below the columns have to stand upright, because the columns are too narrow for them. */
  upright?: boolean
}

function columns({ rows = [], colours, series = [''] }: Chart, width: number, letters: Letters): Drawn {
  const widest = (texts: string[]) => Math.max(0, ...texts.map(letters.widthOf))
  const numbers = widest(rows.flatMap(({ values }) => values.map(value => grouped(value))))
  const room = width / rows.length
  const gap = series.length > 1 ? 20 : 5
  const upright = numbers + 4 > (room * (1 - gap / 100)) / series.length
  const top = (upright ? numbers : letters.height) + 8
  const option = {
    grid: { top, right: 0, bottom: 0, left: 0, outerBoundsMode: 'none' },
    xAxis: { type: 'category', show: false, data: rows.map(({ name }) => name) },
    yAxis: { type: 'value', show: false, max: 'dataMax' },
    series: series.map((_, i) => ({
      type: 'bar',
      ...noEffects,
      silent: true,
      barCategoryGap: `${gap}%`,
      barGap: '4%',
      label: {
        show: true,
        position: 'top',
        fontSize: letters.size,
        formatter: ({ value }: { value: number }) => grouped(value),
        ...(upright
          ? { rotate: 90, align: 'left', verticalAlign: 'middle' }
          : { rotate: 0, align: 'center', verticalAlign: 'bottom' }),
      },
      data: rows.map(({ values }, place) => ({
        value: values[i],
        itemStyle: { color: colourOf(colours, series.length > 1 ? i : place) },
      })),
    })),
  }
  return { option, height: height + top, upright: widest(rows.flatMap(({ name }) => name.split(/\s/))) > room - 4 }
}

function pie({ form, rows = [], colours }: Chart, letters: Letters): Drawn {
  const total = totalOf(rows)
  const rest = { name: '', values: [totalOf(rows.slice(drawnAtMost))] }
  const series = {
    type: 'pie',
    ...noEffects,
    radius: [form === 'donut' ? '40%' : 0, '100%'],
    stillShowZeroSum: false,
    itemStyle: { borderColor: '#fff', borderWidth: 2 },
    labelLine: { show: false },
    data: [...rows.slice(0, drawnAtMost), ...when(rows.length > drawnAtMost, rest)].map(
      ({ name, values: [value] }, place) => {
        const color = colourOf(colours, place)
        const share = value / total
        // A narrow slice has no room for its label.
        const label = { show: share >= 0.1, formatter: `${Math.round(100 * share)}%`, color: inkOn(color) }
        return { name, value, itemStyle: { color }, label: { ...label, position: 'inside', fontSize: letters.size } }
      },
    ),
  }
  return { option: { series }, height }
}

/** Drawn, but not shown, while the figures are loading: after that the real chart appears faster. */
const sample = [{ name: '', values: [1, 1] }]

/** `tapped` is called with the index of a tapped slice. Taps on columns are handled by `ChartView.vue`. */
export function openChart(ground: HTMLElement, chart: Chart, tapped: (place: number) => void) {
  const { color, fontFamily } = getComputedStyle(ground)
  const letters = measureLetters(ground.parentElement!)
  const drawing = init(ground, null, { renderer: 'svg', width: ground.clientWidth || 320, height })
  drawing.setOption({ animation: false, textStyle: { color, fontFamily } })
  drawing.on('click', { seriesType: 'pie' }, ({ dataIndex }) => tapped(dataIndex))

  /** Answers whether the names below the columns have to stand upright. */
  function draw(chart: Chart, width: number) {
    const {
      option,
      height,
      upright = false,
    } = chart.form === 'columns' ? columns(chart, width, letters) : pie(chart, letters)
    ground.style.height = `${height}px`
    // `lazyUpdate`: the chart is drawn once, by `resize`.
    drawing.setOption(option, { lazyUpdate: true })
    drawing.resize({ width, height })
    return upright
  }
  if (!chart.rows) draw({ ...chart, rows: sample }, ground.clientWidth || 320)
  return { draw, close: () => drawing.dispose() }
}
