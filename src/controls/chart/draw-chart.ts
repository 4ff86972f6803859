import { BarChart, PieChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { inkOn } from '@/look/ink'
import { grouped } from '@/services/numbers'
import { colourOf, totalOf, type Chart } from './chart'

use([BarChart, PieChart, GridComponent, SVGRenderer])

/** Pixels that the highest column gets, and the width of a pie. */
const height = 160
const letters = 14

/** How wide the phone shows a text of the page, and how large letters must be for a drawing to show it alike: its own don't grow with the phone's type. */
function measure(ground: HTMLElement, text: string) {
  const probe = document.createElement('div')
  probe.style.cssText = `position: absolute; visibility: hidden; white-space: nowrap; font-size: ${letters}px`
  probe.innerHTML = '<span></span><svg><text></text></svg>'
  const [shown, drawn] = [...probe.querySelectorAll('span, text')].map(element => {
    element.textContent = text
    return element
  })
  ground.parentElement!.append(probe)
  const { width, height } = shown.getBoundingClientRect()
  const fontSize = (letters * width) / drawn.getBoundingClientRect().width || letters
  probe.remove()
  return { width, height, fontSize }
}

/** Draws on the ground, and answers how high it wants it. */
function columns({ rows, colours, series = [''] }: Chart, ground: HTMLElement) {
  const numbers = rows.flatMap(({ values }) => values.map(value => grouped(value)))
  const longest = numbers.reduce((one, other) => (other.length > one.length ? other : one), '0')
  const type = measure(ground, longest)
  // A number that is wider than its column stands upright.
  const upright = type.width > ground.clientWidth / Math.max(numbers.length, 1)
  const top = (upright ? type.width : type.height) + 8
  const option: EChartsCoreOption = {
    grid: { top, right: 0, bottom: 1, left: 0, outerBoundsMode: 'none' },
    xAxis: {
      type: 'category',
      data: rows.map(({ name }) => name),
      axisLabel: { show: false },
      axisTick: { show: false },
    },
    yAxis: { type: 'value', show: false, max: 'dataMax' },
    series: series.map((name, i) => ({
      type: 'bar',
      name,
      barCategoryGap: series.length > 1 ? '20%' : '5%',
      barGap: '4%',
      itemStyle: { borderRadius: [3, 3, 0, 0] },
      label: {
        show: true,
        position: 'top',
        fontSize: type.fontSize,
        formatter: ({ value }: { value: number }) => grouped(value),
        ...(upright && { rotate: 90, align: 'left', verticalAlign: 'middle' }),
      },
      data: rows.map(({ values }, place) => ({
        value: values[i],
        itemStyle: { color: colourOf(colours, series.length > 1 ? i : place) },
      })),
    })),
  }
  return { option, height: height + top }
}

function pie({ form, rows, colours }: Chart, ground: HTMLElement) {
  const { fontSize } = measure(ground, '100%')
  const total = totalOf(rows)
  const option: EChartsCoreOption = {
    series: {
      type: 'pie',
      radius: [form === 'donut' ? '40%' : 0, '100%'],
      stillShowZeroSum: false,
      itemStyle: { borderColor: '#fff', borderWidth: 2 },
      emphasis: { scale: false },
      labelLine: { show: false },
      data: rows.map(({ name, values: [value] }, place) => {
        const color = colourOf(colours, place)
        const share = value / total
        // A narrow slice has no room for it.
        const label = { show: share >= 0.1, formatter: `${Math.round(100 * share)}%`, color: inkOn(color), fontSize }
        return { name, value, itemStyle: { color }, label: { ...label, position: 'inside' } }
      }),
    },
  }
  return { option, height }
}

/** `tapped` is told which slice of a pie was; of columns their place says it. */
export function openChart(ground: HTMLElement, tapped: (place: number) => void) {
  const { color, fontFamily } = getComputedStyle(ground)
  const drawing = init(ground, null, { renderer: 'svg', width: ground.clientWidth || 320, height })
  drawing.on('click', { seriesType: 'pie' }, ({ dataIndex }) => tapped(dataIndex))
  return {
    draw(chart: Chart) {
      const { option, height } = chart.form === 'columns' ? columns(chart, ground) : pie(chart, ground)
      ground.style.height = `${height}px`
      drawing.resize({ width: ground.clientWidth || 320, height })
      drawing.setOption({ animation: false, textStyle: { color, fontFamily }, ...option }, true)
    },
    close: () => drawing.dispose(),
  }
}
