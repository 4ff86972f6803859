export interface NumberRule {
  /** How many decimals there are at the most. With 3 a half is rounded up, with 4 to the even neighbour. */
  decimals?: 3 | 4
  /** Writes commas between the thousands. */
  grouped?: boolean
  /** No decimals can be typed. If the model's value has some, they still show. */
  integer?: boolean
  positive?: boolean
  /** An empty field means null, not 0. */
  optional?: boolean
  /** The largest figure that can be meant here, for a field whose unit alone doesn't tell: see `ifThousands`. */
  most?: number
}

/** Added before rounding: a computer stores 1.0005 as slightly less, and it would be rounded down. */
const NUDGE = Number.EPSILON

const round = {
  3: (value: number) => Math.round((value + NUDGE) * 1000) / 1000,
  4: (value: number) => Math.sign(value) * shift(toEven(shift(Math.abs(value + NUDGE), 4)), -4),
}

/** Moves the decimal point. It does so in the text, since a multiplication could add an error. */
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
 * The number in a pasted text, with a point before its decimals and no other marks. In Vietnam thousands are often
 * marked with points or blanks, and decimals with a comma: "1.250.000 đ", "1 250,5". A single point is taken for a
 * decimal point, unless the field is for whole numbers.
 */
export function pastedNumber(text: string, { integer }: NumberRule): string {
  const [number = ''] = /[-+]?[.,]?\d+(?:[.,]\d+|\s\d{3}(?!\d))*/.exec(text) ?? []
  if (integer) return number.replace(/[.,\s](?=\d{3})/g, '').replace(/[.,].*/, '')
  const hasDecimalComma = /\..*[.,]|^[-+]?0*,|,\d{1,2}$/.test(number)
  return hasDecimalComma ? number.replace(/[.\s]/g, '').replace(',', '.') : number.replace(/[,\s]/g, '')
}

/**
 * The comma key writes a decimal point, but whoever types "11,500" may mean thousands, as the app writes them. Answers
 * that other figure, if it is possible too.
 */
export function ifThousands(text: string, { most = 0 }: NumberRule): number | undefined {
  const other = /^-?[1-9][\d,]*\.\d{3}$/.test(text) ? Number(text.replace(/[.,]/g, '')) : NaN
  return Math.abs(other) <= most ? other : undefined
}

/** The same figure in words: "1 triệu 250 nghìn 500". */
export function inWords(text: string): string {
  const groups = text.split(/[.,]/)
  const units = ['', 'nghìn', 'triệu', 'tỷ'].slice(0, groups.length).reverse()
  const parts = groups.flatMap((group, i) => (group === '000' ? [] : [group, units[i]]))
  return parts.filter(Boolean).join('\u00a0')
}

/** The number that a typed text stands for. */
export function readNumber(text: string, rule: NumberRule = {}): number | null {
  // A point may be the beginning of ".5".
  if (rule.optional && !/[\d.]/.test(text)) return null
  const value = rounded(parseFloat(withoutMarks(text)) || 0, rule)
  return rule.positive ? Math.abs(value) : value
}

/**
 * The text for the model's value. It is rounded, since a calculated one may be 0.30000000000000004 or 4e-16. A minus
 * shows also where none can be typed.
 */
export const showValue = (value: number | null | undefined, rule: NumberRule = {}) =>
  showNumber(value === null || value === undefined ? '' : String(rounded(value, rule)), { ...rule, positive: false })

/** The text for what was typed. Decimals stay as they were typed, unless there are too many. */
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
