export interface Crop {
  x: number
  y: number
  width: number
  height: number
}

/** The columns and rows into which a photo is cut, one grid after the other. */
const grids = [
  [2, 3],
  [3, 4],
]
/** How much larger a crop is than its cell: a code on the border of two cells lies whole in one of the crops. */
const overlap = 1.5

/** The parts of a photo in which to look for a code that could not be read in the whole; those in the middle first. */
export function cropsOf(width: number, height: number): Crop[] {
  return grids.flatMap(([columns, rows]) => {
    const wide = Math.round((width / columns) * overlap)
    const high = Math.round((height / rows) * overlap)
    const cells = Array.from({ length: columns * rows }, (_, i) => ({
      column: i % columns,
      row: Math.floor(i / columns),
    }))
    const fromMiddle = ({ column, row }: (typeof cells)[number]) =>
      (column - (columns - 1) / 2) ** 2 + (row - (rows - 1) / 2) ** 2
    return cells
      .sort((a, b) => fromMiddle(a) - fromMiddle(b))
      .map(({ column, row }) => {
        const x = Math.round(((width - wide) * column) / (columns - 1))
        const y = Math.round(((height - high) * row) / (rows - 1))
        return { x, y, width: Math.min(wide, width - x), height: Math.min(high, height - y) }
      })
  })
}
