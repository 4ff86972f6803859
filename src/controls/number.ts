import { grouped } from '@/services/numbers'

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

const toEven = (value: number) => (value % 2 <= 0.5 || (value % 2 >= 1 && value % 2 < 1.5) ? Math.floor(value) : Math.ceil(value))

const withoutMarks = (text: string) => text.replace(/[,a-z]/gi, '')

/** The number that a typed text stands for. */
export function readNumber(text: string, { decimals = 3, positive, optional }: NumberRule = {}): number | null {
  if (optional && !/\d/.test(text)) return null
  const typed = parseFloat(withoutMarks(text)) || 0
  const value = Number.isInteger(typed) ? typed : round[decimals](typed) || 0
  return positive ? Math.abs(value) : value
}

/** What the field shows for a typed text or a model's value: decimals stay as typed, up to the last place. */
export function showNumber(text: string, rule: NumberRule = {}): string {
  const { decimals = 3, integer } = rule
  if (text === '-') return rule.positive ? '' : '-'
  const value = readNumber(text, rule)
  if (value === null) return ''
  const [digits, rounded = ''] = String(value).split('.')
  const whole = rule.grouped ? grouped(Number(digits)) : digits
  const typed = /^\s*[+-]?\d*\.(\d*)/.exec(withoutMarks(text))?.[1]
  if (integer || typed === undefined) return rounded ? `${whole}.${rounded}` : whole
  return `${whole}.${typed.length > decimals ? rounded.padEnd(decimals, '0') : typed}`
}
