/** The data of a chart, for `ChartView.vue`. */
export interface Chart {
  form: 'columns' | 'pie' | 'donut'
  /** Undefined while the figures are loading. To change the rows, set a new list. */
  rows?: ChartRow[]
  /** A colour for each row, or for each series if there are several. The last one serves all further ones. */
  colours: readonly string[]
  /** Captions for the values of a row, if it has several: their columns stand side by side. */
  series?: readonly string[]
}

export interface ChartRow {
  name: string
  values: number[]
}

export const colourOf = (colours: readonly string[], place: number) => colours[Math.min(place, colours.length - 1)]

/** The sum of the values, for a chart with one series. */
export const totalOf = (rows: ChartRow[]) => rows.reduce((total, { values: [value] }) => total + value, 0)

/** How many columns or slices a chart has at the most: more would be too thin on a phone. */
export const drawnAtMost = 24
