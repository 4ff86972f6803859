import { toRaw } from 'vue'

/** Rows to choose from. Their marks live here: the host's records stay as they came. */
export interface PickList<Row extends object = object> {
  rows: Row[]
  /** What the rows are, above them. */
  heading?: string
  /** One to three lines of text; the first is the row's name. */
  lines: (row: Row) => (string | null | undefined)[]
  /** Tells rows apart; 5 and "5" are the same. */
  key: (row: Row) => unknown
  chosen: Row[]
  /** How many may be chosen. "one" stays chosen when it is tapped again. */
  pick: 'one' | 'oneOrNone' | 'many'
  /** The colour of a small square before the text. */
  swatch?: (row: Row) => string
  /** Its name stands in red. */
  red?: (row: Row) => boolean
  /** A tap does not choose it. */
  locked?: (row: Row) => boolean
  /** Its place in what is shown stands before each row. */
  numbered?: boolean
  /** The hint of the search field; without it there is none. */
  search?: string
  /** Said when the search finds none. */
  notFound?: string
  /** Takes a tap that chooses as the answer, false keeps the popup; without it the popup's buttons answer. */
  answer?: (chosen: Row[]) => unknown
}

const markOf = (value: unknown) => (typeof value === 'object' ? toRaw(value) : String(value))

/** The marks of the chosen rows, to look one up at once. */
export function marksOf<Row extends object>({ chosen, key }: Pick<PickList<Row>, 'chosen' | 'key'>) {
  const marks = new Set(chosen.map(row => markOf(key(row))))
  return { has: (row: Row) => marks.has(markOf(key(row))) }
}

/** What is chosen after a tap on a row. */
export function tapped<Row extends object>(
  { chosen, key, pick }: Pick<PickList<Row>, 'chosen' | 'key' | 'pick'>,
  row: Row,
): Row[] {
  if (!marksOf({ chosen, key }).has(row)) return pick === 'many' ? [...chosen, row] : [row]
  if (pick === 'one') return chosen
  const its = marksOf({ chosen: [row], key })
  return chosen.filter(other => !its.has(other))
}
