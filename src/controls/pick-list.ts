import { toRaw } from 'vue'

/** A list to choose from. The choice is kept here, not in the rows, which stay unchanged. */
export interface PickList<Row extends object = object> {
  rows: Row[]
  /** The rows are on their way. */
  isLoading?: boolean
  /** A heading above the rows. */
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
  /** Whether a row's name is red. */
  red?: (row: Row) => boolean
  /** Whether a row can't be chosen. */
  locked?: (row: Row) => boolean
  /** Numbers the rows that show, from 1. */
  numbered?: boolean
  /** The placeholder of the search field. If absent, there is no search. */
  search?: string
  /** The text when the search finds nothing. */
  notFound?: string
  /**
   * Called when a tap chooses a row: its result closes the popup, but false keeps it open. If absent, buttons answer.
   */
  answer?: (chosen: Row[]) => unknown
}

const markOf = (value: unknown) => (typeof value === 'object' ? toRaw(value) : String(value))

/** Tells quickly whether a row is among the chosen ones. */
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
  const tappedRow = marksOf({ chosen: [row], key })
  return chosen.filter(other => !tappedRow.has(other))
}
