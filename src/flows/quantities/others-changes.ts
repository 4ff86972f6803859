import { grouped } from '@/services/numbers'
import { withEntries } from '@/services/values'
import type { QuantityColumn, QuantityForm } from './enter-quantities'

type Lines<Line extends object> = Pick<QuantityForm<Line>, 'lines' | 'loaded'>

/** How many changes are listed at the most. */
const MOST = 8

/** The goods' quantities in a line, whatever the server calls them. A record, such as `QuantityConfig`, is none. */
export const quantitiesOf = (line: object) =>
  Object.entries(line).filter(
    ([name, value]) => /^(Quantity|Volume)(?!.*ID$)/.test(name) && Object(value) !== value,
  ) as [string, unknown][]

/** For each line, the figures that no user has entered: they follow from others by the rules of the columns. */
const following = new WeakMap<object, object>()

/** Runs a rule of the column in which the user has entered something, and remembers what follows from it. */
export function follow<Line extends object, Answer>(
  columns: QuantityColumn<Line>[],
  line: Line,
  { edit: entered }: QuantityColumn<Line>,
  rule: () => Answer,
): Answer {
  const before = { ...line }
  const answer = rule()
  const fields = columns.flatMap(({ edit }) => (edit && edit !== entered && line[edit] !== before[edit] ? edit : []))
  const changed = Object.fromEntries(fields.map(field => [field, line[field]]))
  following.set(line, { ...following.get(line), ...changed })
  return answer
}

/** The columns whose figures the user has entered himself since these states of the line. */
function enteredIn<Line extends object>(columns: QuantityColumn<Line>[], line: Line, since: Line[]) {
  const followed = (following.get(line) ?? {}) as Partial<Line>
  return columns.filter(
    ({ edit }) =>
      edit && (edit in followed ? line[edit] !== followed[edit] : since.some(state => line[edit] !== state[edit])),
  )
}

/** The text of a line in a column, as the user sees it. */
function valueOf<Line extends object>({ edit, text }: QuantityColumn<Line>, line: Line): string {
  const value = edit && line[edit]
  return typeof value === 'number' ? grouped(value) : String((edit ? value : text?.(line)) ?? '')
}

/** The first texts of a line that tell it from all others: its order, and the goods if the order has several. */
function namesOf<Line extends object>(columns: QuantityColumn<Line>[], lines: Line[]) {
  const texts = columns.filter(({ edit, text }) => text && !edit)
  const nameOf = (line: Line, length: number) =>
    texts
      .slice(0, length)
      .map(({ text }) => text!(line))
      .filter(Boolean)
      .join(' · ')
  const length = texts.findIndex((_, i) => new Set(lines.map(line => nameOf(line, i + 1))).size === lines.length)
  return (line: Line) => nameOf(line, length < 0 ? texts.length : length + 1)
}

/**
 * What tells a line from the others. Some servers number orders, not lines, and some number nothing: lines that are alike
 * stand in their order.
 */
const names = ['ID', 'OrderID', 'OrderCode', 'ContainerNo', 'OpsGroupNote1', 'GroupOfProductCode', 'ProductCode']

/**
 * Copies the user's entries into lines that have been loaded again. Answers texts that name what others have changed in
 * the columns that he sees, and the first line with such a change. `mergedBy`: see `Merge`.
 */
export function takeOver<Line extends object>(
  form: QuantityForm<Line>,
  fresh: Lines<Line>,
  mergedBy: (keyof Line)[] = [],
) {
  const { columns } = form.view
  const changes: string[] = []
  let first: Line | undefined
  const nameOf = namesOf(columns, fresh.lines)
  const rest = new Set(form.lines)
  /** For each fresh line the one in the form. */
  const inForm = new Map<Line, Line>()
  function match(fields: (keyof Line)[], lines = fresh.lines) {
    for (const line of lines) {
      const found = !inForm.has(line) && [...rest].find(other => fields.every(field => other[field] === line[field]))
      if (found && rest.delete(found)) inForm.set(line, found)
    }
  }
  match(names as (keyof Line)[])
  // A line may have got another product, or stand now for the lines that were merged with it.
  for (const fields of [mergedBy, ['ID' as keyof Line]])
    if (fields.length)
      match(
        fields,
        fresh.lines.filter(line => fields.every(field => line[field] !== undefined)),
      )
  for (const line of fresh.lines) {
    const now = fresh.loaded.get(line)!
    const copy = inForm.get(line)
    const before = copy && form.loaded.get(copy)!
    const sent = copy && form.sent?.get(copy)
    const since = [before, sent].filter(state => !!state)
    const entered = copy ? enteredIn(columns, copy, since) : []
    for (const state of since) Object.assign(line, withEntries(line, copy!, state))
    const isAsIn = (state: Line) => quantitiesOf(now).every(([name, value]) => value === state[name as keyof Line])
    if (copy && since.some(isAsIn)) following.set(line, following.get(copy) ?? {})
    else {
      // What follows from the user's figures is worked out again, as if he entered them now.
      for (const { edit } of columns) if (edit) line[edit] = now[edit]
      for (const column of entered) {
        const { edit, edited, limit } = column
        const former = { ...line }
        line[edit!] = copy![edit!]
        follow(columns, line, column, () => (edited?.(line, now), limit?.(line, now, former)))
      }
    }
    const adjusted = entered.filter(({ edit }) => line[edit!] !== copy![edit!])
    const changed = columns
      .filter(column => !column.shown || column.shown(now))
      .filter(column => {
        const value = valueOf(column, now)
        const isKnown = [before, copy, sent].some(known => known && value === valueOf(column, known))
        return !before || adjusted.includes(column) || !isKnown
      })
    if (!changed.length) continue
    first ??= line
    const figureOf = (column: QuantityColumn<Line>) =>
      `${column.caption} ${valueOf(column, adjusted.includes(column) ? line : now)}`
    changes.push([nameOf(now), ...(before ? changed : []).map(figureOf)].join(' · '))
  }
  for (const line of rest) changes.push(`${nameOf(line)} · Đã xóa`)
  return { changes: changes.length > MOST ? [...changes.slice(0, MOST), '…'] : changes, first }
}
