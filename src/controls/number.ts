export interface NumberRule {
  /** Most places after the point: 3 rounds halves up, 4 to the even neighbour. */
  decimals?: 3 | 4
  /** Thousands apart. */
  grouped?: boolean
  /** No point can be typed; decimals that come from elsewhere still show. */
  integer?: boolean
  positive?: boolean
  /** An emptied field is null, not 0. */
  optional?: boolean
}

/** Added before rounding, so that 1.0005, stored a little below, counts as the half that was typed. */
const NUDGE = Number.EPSILON

const round = {
  3: (value: number) => Math.round((value + NUDGE) * 1000) / 1000,
  4: (value: number) => Math.sign(value) * shift(toEven(shift(Math.abs(value + NUDGE), 4)), -4),
}

/** Moves the point in the decimal text, where a multiplication would add an error of its own. */
function shift(value: number, places: number): number {
  const [digits, exponent = '0'] = String(value).split('e')
  return Number(`${digits}e${Number(exponent) + places}`)
}

const toEven = (value: number) =>
  value % 2 <= 0.5 || (value % 2 >= 1 && value % 2 < 1.5) ? Math.floor(value) : Math.ceil(value)

const withoutMarks = (text: string) => text.replace(/[,a-z]/gi, '')

const rounded = (value: number, { decimals = 3 }: NumberRule) =>
  Number.isInteger(value) ? value : round[decimals](value) || 0

/**
 * A pasted text without its thousands marks, which here are points and blanks as often as commas: "1.250.000", "1 250".
 * A single point may be a decimal one, but not in a whole number.
 */
export function withoutGroups(text: string, { integer }: NumberRule): string {
  if (text.includes(',')) return text
  const marks = integer || text.split('.').length > 2 ? /(\d)[.\s](?=\d{3}(?!\d))/g : /(\d)\s(?=\d{3}(?!\d))/g
  return text.replace(marks, '$1')
}

/** The number that a typed text stands for. */
export function readNumber(text: string, rule: NumberRule = {}): number | null {
  if (rule.optional && !/\d/.test(text)) return null
  const value = rounded(parseFloat(withoutMarks(text)) || 0, rule)
  return rule.positive ? Math.abs(value) : value
}

/** What the field shows for its model's value. What a sum leaves behind, 0.30000000000000004 or 4e-16, was never typed. */
export const showValue = (value: number | null | undefined, rule: NumberRule = {}) =>
  showNumber(value === null || value === undefined ? '' : String(rounded(value, rule)), rule)

/** What the field shows for a typed text: decimals stay as typed, up to the last place. */
export function showNumber(text: string, rule: NumberRule = {}): string {
  const { decimals = 3, integer } = rule
  if (text === '-') return rule.positive ? '' : '-'
  const value = readNumber(text, rule)
  if (value === null) return ''
  const [digits, places = ''] = String(value).split('.')
  const whole = rule.grouped ? digits.replace(/\B(?=(\d{3})+$)/g, ',') : digits
  const typed = /^\s*[+-]?\d*\.(\d*)/.exec(withoutMarks(text))?.[1]
  if (integer || typed === undefined) return places ? `${whole}.${places}` : whole
  return `${whole}.${typed.length > decimals ? places.padEnd(decimals, '0') : typed}`
}
