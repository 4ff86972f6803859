type Value = string | number

export const isFigure = (value: Value) => typeof value === 'number' || /^-?\d[\d.,]*$/.test(value)

/** How a value stands in its cell: see `tables.css`. A word of this length would leave the other columns no room. */
export const cellClass = (value: Value, number = isFigure(value)) => ({
  number,
  long: !number && /[^\s-]{16}/.test(String(value)),
})
