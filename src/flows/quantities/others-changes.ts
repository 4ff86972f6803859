import { grouped } from '@/services/numbers'
import { withEntries } from '@/services/values'
import type { QuantityColumn, QuantityForm } from './enter-quantities'

type Lines<Line extends object> = Pick<QuantityForm<Line>, 'lines' | 'loaded'>

/** How many changes are listed at the most. */
const MOST = 8
const idOf = (line: object) => (line as { ID?: number }).ID

/** The text of a line in a column, as the user sees it. */
function valueOf<Line extends object>({ edit, text }: QuantityColumn<Line>, line: Line): string {
  const value = edit && line[edit]
  return typeof value === 'number' ? grouped(value) : String((edit ? value : text?.(line)) ?? '')
}

/**
 * Copies the user's entries into lines that have been loaded again. Answers texts that name what others have changed in
 * the columns that he sees, and the first line with such a change.
 */
export function takeOver<Line extends object>(form: QuantityForm<Line>, fresh: Lines<Line>) {
  const changes: string[] = []
  let first: Line | undefined
  const nameOf = (line: Line) => form.view.columns[0].text?.(line) ?? ''
  const found = new Set<Line>()
  for (const line of fresh.lines) {
    const now = fresh.loaded.get(line)!
    // Some servers number orders, not lines: then the order of the lines tells them apart.
    const copy = form.lines.find(other => idOf(other) === idOf(line) && !found.has(other))
    if (copy) found.add(copy)
    const before = copy && form.loaded.get(copy)!
    const typed = form.view.columns.filter(({ edit }) => edit && before && copy[edit] !== before[edit])
    if (before) Object.assign(line, withEntries(now, copy, before))
    // The figures of one line belong together: where the user has entered one, the others stay as he sees them.
    if (typed.length) for (const { edit } of form.view.columns) if (edit) line[edit] = copy![edit]
    const changed = form.view.columns
      .filter(column => !column.shown || column.shown(now))
      .filter(column => {
        const value = valueOf(column, now)
        return !before || (value !== valueOf(column, before) && value !== valueOf(column, copy))
      })
    if (!changed.length) continue
    first ??= line
    // The user's entries may determine other fields, which have to be adjusted to the new figures.
    for (const { edited } of typed) edited?.(line, now)
    changes.push(
      [nameOf(now), ...(before ? changed : []).map(column => `${column.caption} ${valueOf(column, now)}`)].join(' · '),
    )
  }
  for (const line of form.lines) if (!found.has(line)) changes.push(`${nameOf(line)} · Đã xóa`)
  return { changes: changes.length > MOST ? [...changes.slice(0, MOST), '…'] : changes, first }
}
