/** What a chart shows; `ChartView.vue` draws it. */
export interface Chart {
  form: 'columns' | 'pie' | 'donut'
  /** Undefined is still to come; other rows are another list. */
  rows?: ChartRow[]
  /** One for each row, or for each series where there are several; the last one serves all further rows. */
  colours: readonly string[]
  /** What the values of a row are, where it has more than one: their columns stand side by side. */
  series?: readonly string[]
}

export interface ChartRow {
  name: string
  values: number[]
}

export const colourOf = (colours: readonly string[], place: number) => colours[Math.min(place, colours.length - 1)]

/** What a chart of one series comes to. */
export const totalOf = (rows: ChartRow[]) => rows.reduce((total, { values: [value] }) => total + value, 0)

/** More columns would be too narrow on a phone, and more slices too thin. */
export const drawnAtMost = 24
