type Value = string | number

export const isFigure = (value: Value) => typeof value === 'number' || /^-?\d[\d.,]*$/.test(value)

/**
 * The classes of a table cell, see `tables.css`. From 16 letters on, a word may break, to leave the other columns room.
 */
export const cellClass = (value: Value, number = isFigure(value)) => ({
  number,
  long: !number && /[^\s-]{16}/.test(String(value)),
})
